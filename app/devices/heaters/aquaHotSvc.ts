import type { AquaHotDevice } from '../../../classes/Devices/AquaHotDevice'
import { type HeaterFault, noFaults } from '../../../classes/Heaters/aquaHotFaults'
import type { AquaHotCommand } from '../../config/CoachConfig'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import { aquaHotFaults } from './aquaHotFaults'
import { aquaHotPages } from './aquaHotPages'
import { aquaHotStatuses } from './aquaHotStatuses'

/** What a heater has said last, under the names by which pages and configurations know it. */
export interface HeaterStatus {
  /** "No Communication", "OK" or "FAULT"; both are the same. */
  status: string
  aquahotStatus: string
  [reading: string]: string | boolean | undefined
}

const operations = [aquaHotFaults, aquaHotPages, aquaHotStatuses] as const
export interface AquaHotSvc extends Joined<typeof operations> {}

class CoachState {
  /** The heater's entry in the device list, once it was seen. */
  aquaHotReporter: AquaHotDevice | undefined
  /** What the tests and the diagnostics of the heater send, by the name of the test. */
  getAqhCommands: Record<string, AquaHotCommand> = {}
  /** By "waterHeater" and the number of the heater, of which there is only the first. */
  waterHeaterStatus: Record<string, HeaterStatus> = unheard()
  /** Every fault that it can have. */
  waterHeaterFaults: { waterHeater1: Record<string, HeaterFault> } = { waterHeater1: noFaults() }
  /** The keys of those that it has now, in the order in which they came. */
  waterheaterStatusArr: string[] = []
  /** The lists that it gives when it is asked for them: the last faults, and seven places for those of now. */
  historicFaults: string[] = []
  currentFaults: string[] = []
  /** The keys of the faults in the last list of those of now. */
  listedFaults: string[] = []
}

/** The hydronic heater: its burner and its electric elements warm a coolant for the rooms, the engine and the water. */
export class AquaHotSvc extends serviceWith(CoachState) {
  /** Which of its thermostats it reports, for the expressions of configurations. It has never been another one. */
  readonly thermTemp = 'control'
  /** Runs out when the heater has fallen silent. */
  readonly silence = this.services.coachTimers.create()
  /** The list of faults shows "current" or "historic" ones. */
  currentFaultPage: 'current' | 'historic' = 'current'
  /** Runs while the outputs can be tested. */
  readonly aquaHotTestTmr = this.services.timers.create()
}

function unheard(): Record<string, HeaterStatus> {
  return { waterHeater1: { status: 'No Communication', aquahotStatus: 'No Communication' } }
}

addOperations(AquaHotSvc, operations)
