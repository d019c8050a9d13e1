import type { Awning } from '../../classes/Awning/Awning'
import { DeviceList } from '../../classes/Devices/DeviceList'
import type { Slide } from '../../classes/Slide/Slide'
import type { CommandList } from '../../common/can'
import type { Circuit, CircuitTable, Condition, ConfigRecord } from '../../common/circuit'
import { registry } from '../../common/records'
import type { ActionModes } from '../config/CoachConfig'
import { addOperations, type Joined, serviceWith } from '../core/Service'
import type { BedLift, DoorLock, Lift, Machine, SlideLock } from '../devices/exterior/Machinery'
import { Begun } from './Begun'
import { canTrace } from './canTrace'
import { circuitCommands, type DelayedCommand } from './circuitCommands'
import { clock } from './clock'
import { eepromClear } from './eepromClear'
import { hardwareConditions } from './hardwareConditions'
import { mailRelay } from './mailRelay'
import { repeatedErrors } from './repeatedErrors'

const operations = [
  canTrace,
  circuitCommands,
  clock,
  eepromClear,
  hardwareConditions,
  mailRelay,
  repeatedErrors,
] as const
export interface DgnSvc extends Joined<typeof operations> {}

class CoachState {
  /** DGN name to the key by which frames are routed: four hex digits, or two for a PDU1 group. */
  status: Record<string, string> = {}
  /** DGN name to CAN identifier. */
  command: Record<string, string> = {}
  /** Section of the configuration to its circuits by number. */
  circuits: Record<string, CircuitTable> = registry()

  // The circuits of a kind, by name
  awnings: Awning[] = []
  slides: Slide[] = []
  awningControls: Record<string, Circuit> = registry()
  slideLocks: Record<string, SlideLock> = registry()
  doorLocks: Record<string, DoorLock> = registry()
  lifts: Record<string, Lift> = registry()
  bedLift: Record<string, BedLift> = registry()
  /** What the bed lift over a slide is sent, if there is one. */
  bedSlide: Record<string, CommandList> | undefined
  machines: Record<string, Machine> = registry()
  /** The title of the page of the machines. */
  machineName = 'Machines'
  action: ActionModes = {}
  lightUtilities: Record<string, Circuit> = registry()
  homeScreenUtilities: Record<string, Circuit> = registry()
  hvacUtilities: Record<string, Circuit> = registry()
  /** A machine is shown. */
  machinesNotEmpty = true
  /** A vent fan is shown. */
  hasFans = false
  /**
   * The circuits that can be disabled. `state` says whether `disable` holds: that hides lights and fans, while floor heat and
   * the bed lift are shown only then.
   */
  disableOptions: Record<string, { refName: string; disable: Condition; state: boolean }> = registry()
  /** What the coach has: `homeScreenUtilities`, `hasTvLift` ... */
  systems: Record<string, boolean> = {}
  /** The devices on the bus; none before a configuration was applied. */
  deviceList: DeviceList | undefined
}

/** The tables of the configured circuits, and the commands that drive them. */
export class DgnSvc extends serviceWith(CoachState) {
  /** The vent fans have no screen. */
  fansHidden = false

  readonly begun = new Begun(this.services)
  /** The parts of commands that still wait for their delay, in the order in which they are due. */
  readonly delayedCommands: DelayedCommand[] = []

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
  /** The DGNs to trace, as they are being typed. */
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

  /** The circuit that has a number in a section of the configuration: `circuitAt('dcDim', 3)`. */
  circuitAt(section: string, number: number): Circuit | undefined {
    return this.services.RootState.circuits[this.refNameAt(section, number) ?? '']
  }

  /** Begins a new device list, with the names that a configuration has for the devices. */
  initializeDeviceList(systemInfo?: ConfigRecord): void {
    this.deviceList = new DeviceList(systemInfo)
  }
}

addOperations(DgnSvc, operations)
