import type { ConfiguredCircuits } from '../../common/circuit'
import { isRecord } from '../../common/records'

/** The sections that the older modules' filter knows. */
const sectionNames = [
  'dcDim',
  'dcLoad',
  'acLoad',
  'other',
  'locks',
  'aircon',
  'dummyPGN',
  'rgbStatus',
  'aquaHotModel',
  'AABB',
  'agsStatus',
  'thermostat',
  'ambientTemp',
  'dcMotor',
  'aquaHotModule',
  'dmrv',
  'tanks',
  'dieselStatus',
  'genStat',
  'E210',
  'tovrikDcPower',
  'chargerConfig',
  'charger',
  'inverter',
  'chargerConfig2',
  'chargerAC',
  'inverterAC',
  'dcSource',
  'dcSource2',
  'dcPower',
  'inverterConfig',
  'chargerACfault',
  'atsStat',
  'atsStat1',
  'atsStat3',
  'atsStat4',
  'customization',
  'powerStatus',
  'equipmentStat',
  'waterheaterStatus2',
  'waterheaterStatus3',
  'reroStatus',
  'windowShadeControlStatus',
  'chassis',
  'levelingControlStatus',
]

/** The filter of modules that forward whole frames only: a text of status messages and circuit numbers. */
export class deprecatedFilterFile {
  /** "1FEDA,1,1FEDA,2,1FFB7,-1": every status message with each of its circuits, once. */
  processNodeList({ circuits: sections }: ConfiguredCircuits): string {
    const pairs = new Set<string>()
    for (const section of sectionNames.map(name => sections[name])) {
      for (const [key, circuit] of Object.entries(section?.circuits ?? {})) {
        if (!isRecord(circuit)) continue
        const statusPGN = 'statusPGN' in circuit ? circuit.statusPGN : section.statusPGN
        const number = Number.parseInt(String(circuit.statusCircuit ?? key), 10)
        if (typeof statusPGN !== 'string' || Number.isNaN(number)) continue
        pairs.add(`${statusPGN.charAt(2)}${statusPGN.slice(4, 8)},${number}`)
      }
    }
    return [...pairs].join(',')
  }
}
