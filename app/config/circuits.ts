import { ACLoadClass } from '../../classes/Power/ACLoadClass'
import type { Circuit, CircuitSection, OptionByte } from '../../common/circuit'
import { messageOf } from '../../common/errors'
import { isName, isRecord, registry } from '../../common/records'
import type { CoachConfig } from './CoachConfig'
import { circuitKinds } from './circuitKinds'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { severities } from './findings'
import { directionOf, without, withoutSwitchingWord } from './refNames'

/** The sections in the order in which they are read, who reads them, and the table by number that each becomes. */
const sectionsInOrder = [
  ['dcLoad', 'processCircuit', 'dcLoad'],
  ['dcLoad2', 'processCircuit', 'dcLoad2'],
  ['AABB', 'processCircuit', 'AABB'],
  ['waterheaterStatus2', 'processCircuit', 'waterheaterStatus2'],
  ['E210', 'processOptions', 'E210'],
  ['dcDim', 'processCircuit', 'dcDim'],
  ['dcDim1', 'processCircuit', 'dcDim1'],
  ['P8DcLoad', 'processCircuit', 'P8DcLoad'],
  ['acLoad', 'processLoads', 'acLoad'],
  ['dummyPGN', 'processCircuit', 'dmPGN'],
  ['locks', 'processCircuit', 'doorLock'],
  ['agsStatus', 'processCircuit', 'cvCircuits'],
  ['awningStatus', 'processCircuit', 'awningStatus'],
  ['moduleOptionStatus', 'processCircuit', 'moduleOptionStatus'],
  ['tovrikOptions', 'processTovrik', 'cvCircuitsTovrik'],
] as const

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

/** One button of something that has several. */
interface Direction {
  /** What it belongs to. */
  refName: string
  name: string | undefined
  direction: string
  displayName: unknown
}

/**
 * Makes the coach's circuits from a configuration.
 *
 * The registry by name, the tables by number and those of the device services all hold the configuration's own records:
 * a state written into one is seen in all.
 */
export const circuits = {
  assigningCircuits(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { RootState, dgnSvc, lightSvc } = this.services
    const sections = { ...config.circuits }
    sections.agsStatus ??= sections.cvCircuits
    dgnSvc.machineName = config.machineName || 'Machines'

    for (const [section, read, table] of sectionsInOrder) this[read](sections[section], table)

    if (lightSvc.lightCircuits.length === 0) console.warn('Coach has no lights.')
    this.waits.conditionTargets.after(5000, () => {
      for (const circuit of Object.values(RootState.circuits)) this.setupConditionTargets(circuit)
    })
  },

  processCircuit(this: ConfigLoaderSvc, section: CircuitSection | undefined, table: string): void {
    if (!section) return
    this.forEachCircuit(section, table, (circuit, key) => {
      if (circuit.disable) this.addDisableOption(circuit, withoutSwitchingWord(circuit.refName))
      if (this.numberCircuit(section, key, circuit, table)) {
        if (measuredTables.includes(table)) circuit.overCurrent = false
        this.parseObject(circuit, table)
      }
      if (table === 'dmPGN') this.addExteriorFaults(circuit)
    })
    this.services.dgnSvc.circuits[table] = section.circuits
  },

  /** Options that come several in a frame: each number has a record of circuits by the byte that tells their state. */
  processTovrik(this: ConfigLoaderSvc, section: CircuitSection | undefined, table: string): void {
    if (!section) return
    this.forEachCircuit(section, table, (entry, key) => {
      const bytes = { circuits: entry as unknown as CircuitSection['circuits'] }
      this.forEachCircuit(bytes, table, (option, name) => {
        if (option.disable) this.addDisableOption(option, withoutSwitchingWord(option.refName))
        if (!option.conditional || this.coachHas(option, table)) {
          option.circuit = Number.parseInt(key, 10)
          this.parseObject(option, table)
        } else {
          delete bytes.circuits[name]
        }
      })
    })
    this.services.dgnSvc.circuits[table] = section.circuits
  },

  /** Option frames, whose bytes and bits are options of their own. */
  processOptions(this: ConfigLoaderSvc, section: CircuitSection | undefined, table: string): void {
    if (!section) return
    this.services.backendSvc.resetOptFilter()
    this.forEachCircuit(section, table, (circuit, key) => {
      if (circuit.disable) this.addDisableOption(circuit, circuit.refName)
      if (circuit.type === 'options') this.addOptionBytes(circuit, Number.parseInt(key, 10))
      if (this.numberCircuit(section, key, circuit, table)) this.parseObject(circuit, table)
    })
  },

  /** "byte3" is an option, and so is each record in it that has a bit mask. The first of a name counts. */
  addOptionBytes(this: ConfigLoaderSvc, circuit: Circuit, number: number): void {
    const { options = {} } = this.services.RootState
    for (const [name, member] of Object.entries(circuit)) {
      if (member === null) this.reportCircuit(circuit, 'E210', `${name} not defined`, 2)
      if (typeof member !== 'object' || member === null) continue
      for (const [part, bits] of Object.entries(member)) {
        if (isRecord(bits) && bits.bitmask !== undefined) circuit[`${name}_${part}`] = bits
      }
    }
    for (const [name, option] of Object.entries(circuit)) {
      if (!isRecord(option) || !isName(option.refName)) continue
      const byte = Number.parseInt(without(name, 'byte'), 10)
      options[option.refName] ??= { byte, circuits: number, ...option } as OptionByte
    }
  },

  /** The loads that the energy management may shed. */
  processLoads(this: ConfigLoaderSvc, section: CircuitSection | undefined, table: string): void {
    if (!section) {
      this.reportCircuit('acLoad', table, 'The section is missing', 2)
      return
    }
    this.forEachCircuit(section, table, (record, key) => {
      const load = new ACLoadClass(record)
      if (!this.numberCircuit(section, key, load, table)) return
      this.addEmsLoad(load)
      this.parseObject(load, table)
    })
  },

  /** Files a circuit in its section under its number, or takes out one that the coach does not have. */
  numberCircuit(
    this: ConfigLoaderSvc,
    { circuits }: CircuitSection,
    key: string,
    circuit: Circuit,
    table: string,
  ): boolean {
    if (!this.coachHas(circuit, table)) {
      delete circuits[key]
      return false
    }
    // "12a" is another circuit on output 12. Whichever comes last stands for the output.
    circuit.circuit = Number.parseInt(key, 10)
    circuits[circuit.circuit] = circuit
    return true
  },

  /** Lists a load on the page of the energy management, unless it has a place of its own there. */
  addEmsLoad(this: ConfigLoaderSvc, load: ACLoadClass): void {
    const { backendSvc, powerSvc } = this.services
    if (!powerSvc.getEmsStatuses(load)) return
    if (load.dynamicName) backendSvc.dynamicEmsLoadNames = true
    if (load.name.toLowerCase() === 'inactive') {
      this.reportCircuit(load, String(load.type), 'There are inactive circuits', 2, severities.slight)
    } else {
      powerSvc.emsLoads.push(load)
    }
  },

  /** Some loads hang on one dimmer output, which then tells of them all. */
  addDimmedLoads(this: ConfigLoaderSvc, circuit: Circuit): void {
    const loads = circuit.emsLoads as Record<string, Circuit>
    for (const [key, record] of Object.entries(loads)) {
      const load = new ACLoadClass(record)
      if (this.coachHas(load, 'dcDim')) {
        loads[key] = load
        this.addEmsLoad(load)
      } else {
        delete loads[key]
      }
    }
  },

  /** Registers a circuit under its name, and with the service that its type concerns. */
  parseObject(this: ConfigLoaderSvc, circuit: Circuit, table: string): void {
    const { RootState, configFixerSvc, dgnSvc } = this.services
    if (!isName(circuit.refName)) {
      this.reportCircuit(circuit, table, 'refName not defined', 2)
      return
    }
    circuit.type ||= configFixerSvc.determineType(circuit)
    if (!this.coachHas(circuit, table)) return
    if (/tvlift/i.test(circuit.refName)) {
      if (RootState.moduleType === 'vardane') circuit.type = 'lift'
      else this.buildingTvLift(circuit)
    }
    const { type } = circuit
    if (Array.isArray(type)) {
      for (const one of type) {
        circuit.type = one
        this.parseObject(circuit, table)
      }
      circuit.type = type
    }
    RootState.circuits[circuit.refName] = circuit
    if (tablesOfNames.includes(table)) {
      dgnSvc.circuits[table] ??= registry()
      Object.assign(dgnSvc.circuits[table], { [Number(circuit.circuit)]: circuit.refName })
    }
    if (typeof type === 'string' && Object.hasOwn(circuitKinds, type)) circuitKinds[type](this, circuit)
  },

  /** Which button of what a circuit is; nothing if its refName tells no direction. */
  getDirection(this: ConfigLoaderSvc, circuit: Circuit): Direction | undefined {
    const { refName, name, buttonName } = circuit
    const direction = directionOf(refName)
    if (!direction) {
      this.reportCircuit(circuit, undefined, 'No direction found', 10)
      return undefined
    }
    return {
      refName: without(refName, direction),
      name: name && without(name, direction),
      direction,
      displayName: buttonName,
    }
  },

  /** Whether the coach has a circuit at all. One whose condition cannot be read is left out. */
  coachHas(this: ConfigLoaderSvc, circuit: Circuit, table: string): boolean {
    const { conditional } = circuit
    if (conditional === undefined || conditional === null || conditional === '') return true
    try {
      return Boolean(this.services.dgnSvc.eval(conditional))
    } catch (error) {
      this.reportCircuit(circuit, table, `Its condition cannot be read: ${messageOf(error)}`, 10)
      return false
    }
  },

  addDisableOption(this: ConfigLoaderSvc, { disable = false }: Circuit, refName: string): void {
    const { disableOptions } = this.services.dgnSvc
    if (isName(refName)) disableOptions[refName] ??= { refName, disable, state: false }
  },

  addExteriorFaults(this: ConfigLoaderSvc, circuit: Circuit): void {
    for (const [text, targets, faults] of exteriorFaults) {
      if (!circuit[text]) continue
      for (const target of [circuit[targets]].flat()) this.services.exteriorSvc[faults][String(target)] = circuit
    }
  },

  /** Goes through a section as the configuration wrote it. A circuit that cannot be read costs the others nothing. */
  forEachCircuit(
    this: ConfigLoaderSvc,
    { circuits }: Pick<CircuitSection, 'circuits'>,
    table: string,
    read: (circuit: Circuit, key: string) => void,
  ): void {
    for (const [key, circuit] of Object.entries(circuits)) {
      try {
        if (isRecord(circuit)) read(circuit, key)
        else this.reportCircuit(circuit, table, 'refName not defined', 2)
      } catch (error) {
        console.error(error)
        this.reportCircuit(circuit, table, `The circuit cannot be read: ${messageOf(error)}`, 10)
      }
    }
  },
}
