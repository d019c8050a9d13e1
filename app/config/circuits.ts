import { ACLoadClass } from '../../classes/Power/ACLoadClass'
import type { Circuit, CircuitSection, OptionByte } from '../../common/circuit'
import { messageOf } from '../../common/errors'
import { fieldOf, isName, isRecord, registry } from '../../common/records'
import type { CoachConfig } from './CoachConfig'
import { circuitKinds } from './circuitKinds'
import { coachHas } from './coachHas'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { addEmsLoad } from './loads'
import { buildingTvLift } from './machinery'
import { without, withoutSwitchingWord } from './refNames'

type ReadSection = (loader: ConfigLoaderSvc, section: CircuitSection | undefined, table: string) => void

/** The sections in the order in which they are read, who reads them, and the table by number that each becomes. */
const sectionsInOrder: [string, ReadSection, string][] = [
  ['dcLoad', processCircuit, 'dcLoad'],
  ['dcLoad2', processCircuit, 'dcLoad2'],
  ['AABB', processCircuit, 'AABB'],
  ['waterheaterStatus2', processCircuit, 'waterheaterStatus2'],
  ['E210', processOptions, 'E210'],
  ['dcDim', processCircuit, 'dcDim'],
  ['dcDim1', processCircuit, 'dcDim1'],
  ['P8DcLoad', processCircuit, 'P8DcLoad'],
  ['acLoad', processLoads, 'acLoad'],
  ['dummyPGN', processCircuit, 'dmPGN'],
  ['locks', processCircuit, 'doorLock'],
  ['agsStatus', processCircuit, 'cvCircuits'],
  ['awningStatus', processCircuit, 'awningStatus'],
  ['moduleOptionStatus', processCircuit, 'moduleOptionStatus'],
  ['tovrikOptions', processTovrik, 'cvCircuitsTovrik'],
]

/** The tables that hold refNames; all others hold the circuits themselves. */
const tablesOfNames = ['E210', 'acLoad']
/** The tables of outputs that tell of an over-current. */
const measuredTables = ['dcDim', 'P8DcLoad']

/** The field with the text of a fault, the one that lists what it concerns, and the table of such faults. */
const exteriorFaults = [
  ['exteriorPageSlideFault', 'slideFaultTarget', 'exteriorSlideFaults'],
  ['exteriorPageAwningFault', 'awningFaultTarget', 'exteriorAwningFaults'],
  ['exteriorPageLiftFault', 'liftFaultTarget', 'exteriorLiftFaults'],
] as const

/**
 * Makes the coach's circuits from a configuration.
 *
 * The registry by name, the tables by number and those of the device services all hold the configuration's own records:
 * a state written into one is seen in all.
 */
export function assigningCircuits(loader: ConfigLoaderSvc, config: CoachConfig): void {
  const { dgnSvc, lightSvc } = loader.services
  for (const [name, section] of Object.entries(config.circuits)) takeOutStrays(loader, section, name)
  const sections = { ...config.circuits }
  sections.agsStatus ??= sections.cvCircuits
  dgnSvc.machineName = config.machineName || 'Machines'

  for (const [section, read, table] of sectionsInOrder) read(loader, sections[section], table)

  if (lightSvc.lightCircuits.length === 0) console.warn('Coach has no lights.')
}

/** From here on, whatever a section holds is a circuit, and a name is a text. */
function takeOutStrays(loader: ConfigLoaderSvc, { circuits }: CircuitSection, section: string): void {
  for (const [key, circuit] of Object.entries<unknown>(circuits)) {
    if (!isRecord(circuit)) {
      loader.reportCircuit({ circuit: key }, section, 'refName not defined', 2)
      delete circuits[key]
    } else if (circuit.name !== undefined) {
      circuit.name = String(circuit.name ?? '')
    }
  }
}

function processCircuit(loader: ConfigLoaderSvc, section: CircuitSection | undefined, table: string): void {
  if (!section) return
  forEachCircuit(loader, section, table, (circuit, key) => {
    if (circuit.disable) addDisableOption(loader, circuit)
    if (numberCircuit(loader, section, key, circuit, table)) {
      if (measuredTables.includes(table)) circuit.overCurrent = false
      parseObject(loader, circuit, table)
    }
    if (table === 'dmPGN') addExteriorFaults(loader, circuit)
  })
  loader.services.dgnSvc.circuits[table] = section.circuits
}

/** Options that come several in a frame: each number has a record of circuits by the byte that tells their state. */
function processTovrik(loader: ConfigLoaderSvc, section: CircuitSection | undefined, table: string): void {
  if (!section) return
  forEachCircuit(loader, section, table, (entry, key) => {
    const bytes = { circuits: entry as unknown as CircuitSection['circuits'] }
    forEachCircuit(loader, bytes, table, (option, name) => {
      if (option.disable) addDisableOption(loader, option)
      if (!option.conditional || coachHas(loader, option, table)) {
        option.circuit = Number.parseInt(key, 10)
        parseObject(loader, option, table)
      } else {
        delete bytes.circuits[name]
      }
    })
  })
  loader.services.dgnSvc.circuits[table] = section.circuits
}

/** Option frames, whose bytes and bits are options of their own. */
function processOptions(loader: ConfigLoaderSvc, section: CircuitSection | undefined, table: string): void {
  if (!section) return
  forEachCircuit(loader, section, table, (circuit, key) => {
    if (circuit.disable) addDisableOption(loader, circuit, name => name)
    if (circuit.type === 'options') addOptionBytes(loader, circuit, Number.parseInt(key, 10))
    if (numberCircuit(loader, section, key, circuit, table)) parseObject(loader, circuit, table)
  })
}

/** "byte3" is an option, and so is each record in it that has a bit mask. The first of a name counts. */
function addOptionBytes(loader: ConfigLoaderSvc, circuit: Circuit, number: number): void {
  const { options = {} } = loader.services.RootState
  for (const [name, member] of Object.entries(circuit)) {
    if (member === null) loader.reportCircuit(circuit, 'E210', `${name} not defined`, 2)
    if (typeof member !== 'object' || member === null) continue
    for (const [part, bits] of Object.entries(member)) {
      if (isRecord(bits) && bits.bitmask !== undefined) Object.assign(circuit, { [`${name}_${part}`]: bits })
    }
  }
  for (const [name, option] of Object.entries(circuit)) {
    if (!isRecord(option) || !isName(option.refName)) continue
    const byte = Number.parseInt(without(name, 'byte'), 10)
    const cv = isRecord(option.cv) ? option.cv : undefined
    options[option.refName] ??= { byte, circuits: number, ...option, cv } as OptionByte
  }
}

/** The loads that the energy management may shed. */
function processLoads(loader: ConfigLoaderSvc, section: CircuitSection | undefined, table: string): void {
  if (!section) {
    loader.reportCircuit('acLoad', table, 'The section is missing', 2)
    return
  }
  forEachCircuit(loader, section, table, (record, key) => {
    const load = new ACLoadClass(record)
    if (!numberCircuit(loader, section, key, load, table)) return
    addEmsLoad(loader, load)
    parseObject(loader, load, table)
  })
}

/** Files a circuit in its section under its number, or takes out one that has no name or that the coach does not have. */
function numberCircuit(
  loader: ConfigLoaderSvc,
  { circuits }: CircuitSection,
  key: string,
  circuit: Circuit,
  table: string,
): boolean {
  // "12a" is another circuit on output 12.
  circuit.circuit = Number.parseInt(key, 10)
  if (!isNamed(loader, circuit, table) || !coachHas(loader, circuit, table)) {
    delete circuits[key]
    return false
  }
  // Whichever comes last stands for the output.
  circuits[circuit.circuit] = circuit
  return true
}

/** Registers a circuit under its name, and with the service that its type concerns. */
function parseObject(loader: ConfigLoaderSvc, circuit: Circuit, table: string): void {
  const { RootState, configFixerSvc, dgnSvc } = loader.services
  if (!isNamed(loader, circuit, table)) return
  circuit.type ||= configFixerSvc.determineType(circuit)
  if (!coachHas(loader, circuit, table)) return
  if (/tvlift/i.test(circuit.refName)) {
    if (RootState.moduleType === 'vardane') circuit.type = 'lift'
    else buildingTvLift(loader, circuit)
  }
  const { type } = circuit
  if (Array.isArray(type)) {
    for (const one of type) {
      circuit.type = one
      parseObject(loader, circuit, table)
    }
    circuit.type = type
  }
  RootState.circuits[circuit.refName] = circuit
  if (tablesOfNames.includes(table)) {
    dgnSvc.circuits[table] ??= registry()
    Object.assign(dgnSvc.circuits[table], { [Number(circuit.circuit)]: circuit.refName })
  }
  if (typeof type === 'string' && Object.hasOwn(circuitKinds, type)) circuitKinds[type](loader, circuit)
}

function isNamed(loader: ConfigLoaderSvc, circuit: Circuit, table: string): boolean {
  if (isName(circuit.refName)) return true
  loader.reportCircuit(circuit, table, 'refName not defined', 2)
  return false
}

function addDisableOption(loader: ConfigLoaderSvc, circuit: Circuit, nameOf = withoutSwitchingWord): void {
  if (!isName(circuit.refName)) return
  const { disableOptions } = loader.services.dgnSvc
  const refName = nameOf(circuit.refName)
  if (isName(refName)) disableOptions[refName] ??= { refName, disable: circuit.disable ?? false, state: false }
}

function addExteriorFaults(loader: ConfigLoaderSvc, circuit: Circuit): void {
  for (const [text, targets, faults] of exteriorFaults) {
    if (!fieldOf(circuit, text)) continue
    for (const target of [fieldOf(circuit, targets)].flat())
      loader.services.exteriorSvc[faults][String(target)] = circuit
  }
}

/** Goes through a section as the configuration wrote it. A circuit that cannot be read costs the others nothing. */
function forEachCircuit(
  loader: ConfigLoaderSvc,
  { circuits }: Pick<CircuitSection, 'circuits'>,
  table: string,
  read: (circuit: Circuit, key: string) => void,
): void {
  for (const [key, circuit] of Object.entries(circuits)) {
    try {
      if (isRecord(circuit)) read(circuit, key)
      else loader.reportCircuit({ circuit: key }, table, 'refName not defined', 2)
    } catch (error) {
      console.error(error)
      loader.reportCircuit(circuit, table, `The circuit cannot be read: ${messageOf(error)}`, 10)
    }
  }
}
