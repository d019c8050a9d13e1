import { isRecord } from '../../../common/records'
import type { ExteriorSvc } from './exteriorSvc'

/** What a configuration says of one kind of machinery: what must hold before it moves, and how the owner is told. */
export interface WarningMessageEntry {
  type?: string
  /** The key of its text. */
  message?: string
  /** What must hold: "ignitionSwitchStatus", "batteryVoltage" or the name of a circuit, to the value that it must have. */
  condition?: Record<string, unknown>
  /** The text shows even while the condition holds. */
  alwaysShow?: boolean
  /** The text while the plug of a truck is in. */
  truckPlugMessage?: string
}

export const TRUCK_PLUG_MESSAGE =
  'Slide/Awning Controls are locked by Truck Plug.</br> Press unlock from touchscreen to operate.'

/** The batteries whose voltage can be a condition. */
const batteries: Record<string, string> = { batteryVoltage: 'chassis', houseBatteryVoltage: 'house' }
/** What the chassis tells, and whether it has told it since the link came up. */
const chassis = {
  ignitionSwitchStatus: 'dummyIgnitionRan',
  parkBrakeStatus: 'dummyParkBrakeRan',
} as const

export const interlocks = {
  /** Whether machinery of a kind may move. An entry with a text but without a condition keeps it locked. */
  conditionMet(this: ExteriorSvc, entry: WarningMessageEntry | undefined): boolean {
    const condition = entry?.condition
    if (!isRecord(condition)) return !entry?.message
    // Each is asked, also after one has failed: the truck plug has a text of its own.
    const failed = Object.entries(condition).filter(([name, expected]) => !isMet(this, name, expected))
    if (failed.some(([name]) => name === 'truckPlugStatus')) {
      this.truckPlugMessage = entry?.truckPlugMessage ?? TRUCK_PLUG_MESSAGE
    }
    return failed.length === 0
  },
}

function isMet({ services }: ExteriorSvc, name: string, expected: unknown): boolean {
  const { RootState, powerSvc } = services
  if (name === 'ignitionSwitchStatus' || name === 'parkBrakeStatus') {
    const isKnown = RootState[chassis[name]] || !RootState.waitForStatus
    return isKnown && Number(expected) === Number(RootState[name])
  }
  const battery = batteries[name]
  if (battery) {
    // A voltage that is not known yet is no reason to lock.
    const volts = Number.parseFloat(String(powerSvc.batteries[battery]?.outVoltage))
    return !(volts < Number.parseFloat(String(expected)))
  }
  const circuit = RootState.circuits[name === 'genericMonitor' ? 'dmGenericMonitor' : name]
  if (name === 'genericMonitor' || name.includes('LockoutStatus'))
    return circuit !== undefined && circuit.state === expected
  if (!circuit) return true
  if (name === 'truckPlugStatus') {
    const isPluggedIn = circuit.state === true && circuit.currentCan?.[2] !== 255
    return isPluggedIn === expected || circuit.state === expected
  }
  return circuit.state === expected || RootState.named[name] === expected
}
