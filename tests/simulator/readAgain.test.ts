/*
 * Lets a whole simulated coach run, writes down all that the panel knows as a flat list of paths
 * and values, has the panel read its frames again, and compares with a second list taken ten
 * milliseconds later. No path may differ and the module may have received no further command. In
 * the second case all but the main controller have fallen silent.
 */
import { expect, test, vi } from 'vitest'
import type { Services } from '../../app/services'
import { hex } from '../../simulator/bytes'
import { aSimulatedCoach } from './aSimulatedCoach'

const MAIN_CONTROLLER = 0x81

/** What no page shows, large files of the app, and digits that the panel takes from the texts of all devices. */
const passedOver = new Set([
  ...['services', 'platform', 'currentCan', 'isReadingAgain'],
  ...['sodium', 'defaultFilter', 'inForce'],
  '_bridgeFirmware',
])

/** All that a panel knows, by where it stands: "powerSvc.power.acPower.active". */
function knowledgeOf(panel: Services): Map<string, string> {
  const known = new Map<string, string>()
  const seen = new Set<unknown>()
  const places: [path: string, value: unknown][] = [['', panel]]
  // The list grows while it is walked: for...of also visits what is pushed meanwhile, so this
  // needs no recursion.
  for (const [path, value] of places) {
    if (typeof value !== 'object' || value === null || value instanceof Date) known.set(path, String(value))
    else if (!seen.has(value)) {
      const fields = value instanceof Map ? [...value] : Object.entries(value)
      for (const [name, field] of fields) if (!passedOver.has(name)) places.push([`${path}.${name}`, field])
    }
    // Objects that refer to each other would keep the walk going for ever; each is opened only
    // under the first path that leads to it.
    seen.add(value)
  }
  return known
}

test.each([
  ['everything works', false],
  ['only the main controller still speaks', true],
])('where %s, reading all frames again tells the panel nothing and sends nothing', async (_, isSilent) => {
  const { coach, module, panel } = aSimulatedCoach({ coach: 'everything' })
  await vi.advanceTimersByTimeAsync(100_000)
  const others = coach.families.filter(({ address }) => address !== MAIN_CONTROLLER)
  if (isSilent) for (const { address } of others) coach.faults.silence(hex(address))
  // Between two moments at which the coach speaks.
  await vi.advanceTimersByTimeAsync(400_050)
  const before = knowledgeOf(panel)
  const commands = module.commands.length
  panel.socketCanSvc.readAgain(0)
  await vi.advanceTimersByTimeAsync(10)
  const after = knowledgeOf(panel)
  // The keys of both lists are joined, so that a path that appeared or vanished counts as a change
  // too.
  const changed = [...new Set([...before.keys(), ...after.keys()])].filter(path => before.get(path) !== after.get(path))
  expect([changed, module.commands.slice(commands)]).toEqual([[], []])
})
