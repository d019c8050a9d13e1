import type { Awning } from '../../classes/Awning/Awning'
import { DeviceList } from '../../classes/Devices/DeviceList'
import type { Slide } from '../../classes/Slide/Slide'
import type { Circuit, CircuitTable, Condition, ConfigRecord } from '../../common/circuit'
import type { ActionModes } from '../config/CoachConfig'
import { addOperations, Service } from '../core/Service'
import { canTrace } from './canTrace'
import { circuitCommands, type DelayedCommand } from './circuitCommands'
import { clock } from './clock'
import { conditions } from './conditions'
import { eepromClear } from './eepromClear'
import { hardwareConditions } from './hardwareConditions'
import { mailRelay } from './mailRelay'
import { repeatedErrors } from './repeatedErrors'

type Operations = typeof canTrace &
  typeof circuitCommands &
  typeof clock &
  typeof conditions &
  typeof eepromClear &
  typeof hardwareConditions &
  typeof mailRelay &
  typeof repeatedErrors

export interface DgnSvc extends Operations {}

/** The tables of the configured circuits, and the commands that drive them. */
export class DgnSvc extends Service {
  /** DGN name to the key by which frames are routed: four hex digits, or two for a PDU1 group. */
  status: Record<string, string> = {}
  /** DGN name to CAN identifier. */
  command: Record<string, string> = {}
  /** Section of the configuration to its circuits by number. */
  circuits: Record<string, CircuitTable> = {}

  // The circuits of a kind, by name. A configuration that is applied replaces them.
  awnings: Awning[] = []
  slides: Slide[] = []
  awningControls: Record<string, Circuit> = {}
  slideLocks: Record<string, Circuit> = {}
  doorLocks: Record<string, Circuit> = {}
  lifts: Record<string, Circuit> = {}
  bedLift: Record<string, Circuit> = {}
  machines: Record<string, Circuit> = {}
  /** The title of their page. */
  machineName = 'Machines'
  action: ActionModes = {}
  lightUtilities: Record<string, Circuit> = {}
  homeScreenUtilities: Record<string, Circuit> = {}
  hvacUtilities: Record<string, Circuit> = {}
  /** A machine is shown. */
  machinesNotEmpty = true
  /** A vent fan is shown. */
  hasFans = false
  /** The circuits that can be disabled, with what disables them. */
  disableOptions: Record<string, { refName: string; disable: Condition; state: boolean }> = {}
  /** What the coach has: `homeScreenUtilities`, `hasTvLift` ... */
  systems: Record<string, boolean> = {}

  /** The parts of commands that still wait for their delay, in the order in which they are due. */
  readonly delayedCommands: DelayedCommand[] = []

  /** The devices on the bus; none before a configuration was applied. */
  deviceList: DeviceList | undefined
  /** The names of all devices that were ever seen on the bus. */
  hardwareList: (string | undefined)[] = []
  /** The circuits that the coach has only while their condition holds. */
  hardwareConditionalList: Circuit[] = []

  /** The CAN trace runs. */
  canTrace = false
  canTraceMax = 100
  /** The lines of the trace, the newest first. */
  canMessages: string[] = []
  /** The DGNs to trace, in one text; all while it is empty. */
  canFilter = ''
  /** The same as it is being typed. */
  holdFilter = ''
  /** Lines are captured instead of shown. */
  canFiltersRunning = false
  /** What was captured, and is not shown any more. */
  canHashedFilters = new Set<string>()
  /** The line captured last, or "Filtered" if it had been before. */
  canFiltersLastMessage = ''

  /** The instance whose EEPROM a technician wants to clear, as it is being typed. */
  epromClearInt = ''
  /** How often each error stays silent until it is logged again. */
  errorMessageObj = new Map<string, number>()

  /** The refName of the circuit that has a number in a section of the configuration: `refNameAt('dcDim', 3)`. */
  refNameAt(section: string, number: number): string | undefined {
    const entry: Circuit | string | undefined = this.circuits[section]?.[number]
    return typeof entry === 'object' ? entry.refName : entry
  }

  /** The same for the circuit itself: `circuitAt('dcDim', 3)`. */
  circuitAt(section: string, number: number): Circuit | undefined {
    return this.services.RootState.circuits[this.refNameAt(section, number) ?? '']
  }

  /** Begins a new device list, with the names that a configuration has for the devices. */
  initializeDeviceList(systemInfo?: ConfigRecord): void {
    this.deviceList = new DeviceList(systemInfo)
  }
}

addOperations(
  DgnSvc,
  canTrace,
  circuitCommands,
  clock,
  conditions,
  eepromClear,
  hardwareConditions,
  mailRelay,
  repeatedErrors,
)
