import { aCoach } from '../coach'

/** The keys of messages that the default configuration lacks. */
const status = {
  DC_DIMMER_STATUS_1: 'FEBB',
  DC_LOAD_STATUS_2: 'FFB9',
  P8_DC_LOAD_STATUS: '6392',
  P8_DC_LOAD_STATUS_2: '6F92',
}

/** A coach with the circuits of one section by number. Where nothing else is said, 3 is the relay "circuit3". */
export function withLoads(section: string, circuits: Record<string, object>) {
  const named = Object.entries(circuits).map(([key, fields]) => [
    key,
    { refName: `circuit${key}`, type: 'relay', ...fields },
  ])
  return aCoach({ DGN: { status }, circuits: { [section]: { circuits: Object.fromEntries(named) } } })
}
