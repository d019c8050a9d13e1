import { markNavigation, type ReroCommands, type ReroControls } from '../../../classes/Radios/ReroRadio'
import type { CanData } from '../../../common/can'
import type { CircuitSection } from '../../../common/circuit'
import { serviceWith } from '../../core/Service'

/** In ms: how long the system may take to report another input. */
const ANSWER_TIME = 1000

class CoachState {
  /** What the configuration says of it. */
  reroCommands: ReroCommands | undefined
  /** The names of the inputs, by the numbers under which the system reports them. */
  reroStatuses: CircuitSection | undefined
  powerControls: ReroControls = {}
  volumeControls: ReroControls = {}
  numPadControls: ReroControls = {}
  /** The arrows. */
  dPadCommands: ReroControls = {}
  /** The keys that play and stop. */
  dPadControls: ReroControls = {}
  inputControls: ReroControls = {}
  mediaControls: ReroControls = {}
}

/** The remote of a Rero AV system, and its inputs. */
export class ReroSvc extends serviceWith(CoachState) {
  currentReroPage: 'remote' | 'inputs' = 'remote'

  /** Takes the keys from the configuration, unless that has only one group of them. */
  populateReroData(): void {
    const { reroCommands = {} } = this
    if (Object.keys(reroCommands).length > 1) this.#takeControls(reroCommands)
  }

  #takeControls(commands: ReroCommands): void {
    this.powerControls = commands.powerControls ?? {}
    this.volumeControls = commands.volumeControls ?? {}
    this.numPadControls = commands.numPad ?? {}
    this.dPadCommands = commands.dPadCommands ?? {}
    this.dPadControls = commands.dPadControls ?? {}
    this.inputControls = commands.inputControls ?? {}
    this.mediaControls = commands.mediaControls ?? {}
  }

  /** An input was touched. One that was left for navigation may be chosen again, which is not reported anew. */
  buttonPressed(title: string): void {
    const { coachTimers, socketCanSvc } = this.services
    markNavigation(this.inputControls, title)
    coachTimers.after(ANSWER_TIME, () => socketCanSvc.readAgain())
  }

  RERO_STATUS(data: CanData): void {
    const { inputControls, reroStatuses, services } = this
    // What was reported before navigation was chosen is out of date until that is left.
    if (!reroStatuses || (inputControls.navi?.state && services.socketCanSvc.isReadingAgain)) return
    const active = reroStatuses.circuits[data[4]]?.refName
    for (const input of Object.values(inputControls)) {
      if (input) input.state = String(input.title).toLowerCase() === String(active).toLowerCase()
    }
  }

  changePage(page: ReroSvc['currentReroPage']): void {
    this.currentReroPage = page
  }
}
