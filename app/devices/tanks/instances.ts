/**
 * The tanks by the instance of their messages, sixteen to a row.
 *
 * Of those on both sides of a "/", the first that the coach has is meant; "bc2 bc3" are two tanks that share a message.
 */
const instances = [
  'fresh, black, grey, lpg, fuel, livewell, oil, gas, diesel, lng, hydraulic, raw, , lpg2',
  'fresh2, b2, g2, lpg2, fresh3/fuel2, b3/livewell2, g3/oil2, gas2, diesel2, lng2, hydraulic2, raw2',
  'bc1/fresh3, bc2 bc3, g3, lpg3, b2c1/fuel3, b2c2/livewell3, oil3, gas3, diesel3, lng3, hydraulic3, raw3',
  'fresh4, bc4, g4, lpg4, fuel4, livewell4, oil4, gas4, diesel4, lng4, hydraulic4, raw4',
  'fresh3, b3, g3',
].map(row => row.split(', '))

/** The tanks of a coach whose message has this instance. */
export function tanksAt<Tank>(tanks: Record<string, Tank>, instance: number): Tank[] {
  const names = instances[instance >> 4]?.[instance & 15] ?? ''
  return names.split(' ').flatMap(either => {
    const name = either.split('/').find(name => Object.hasOwn(tanks, name))
    return name ? [tanks[name]] : []
  })
}
