/*
 * Builds a coach with a hydronic heater for tests, with functions that read the heater's state
 * afresh at each call and one that plays its identification frames.
 */
import { aCoach, type ConfigPart } from '../../coach'

const status = {
  WATERHEATER_STATUS_2: 'FE9F',
  WATERHEATER_STATUS_3: 'FE9D',
  AQUAHOT_HISTORIC_FAULT_STATUS: 'FE9B',
  AQUAHOT_CURRENT_FAULT_STATUS: 'FE9A',
}

/** A coach with a hydronic heater and these circuits, each by its refName. */
export function anAquaHot(circuits: Record<string, object> = {}, document: ConfigPart = {}) {
  const section = Object.entries(circuits).map(([refName, circuit], i) => [
    i + 1,
    { refName, type: 'load', ...circuit },
  ])
  // document is spread last, so circuits given there replace the whole section built above.
  const coach = aCoach({
    DGN: { status },
    views: { diagnosticsPage: true },
    circuits: { dcLoad: { circuits: Object.fromEntries(section) } },
    ...document,
  })
  const { aquaHotSvc } = coach
  return Object.assign(coach, {
    heater: () => aquaHotSvc.waterHeaterStatus.waterHeater1,
    faults: () => aquaHotSvc.waterheaterStatusArr,
    /** The heater presents itself on the bus. */
    present(model: string, firmware: number) {
      // Two packets carry 7 characters each, so the text is padded to 14. A model of more than 6
      // characters would lose its end.
      const text = `*${model}-12345*`.padEnd(14)
      coach.receive('1FED8', [0x25, 0x01, 129, firmware << 4, 0, 0, 0, 0])
      for (const packet of [1, 2]) {
        coach.receive('0EBFF', [packet, ...Buffer.from(text.slice(7 * packet - 7, 7 * packet))])
      }
    },
  })
}
