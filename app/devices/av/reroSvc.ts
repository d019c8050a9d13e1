import { markNavigation, type ReroCommands, type ReroControls } from '../../../classes/Radios/ReroRadio'
import type { CanData } from '../../../common/can'
import type { CircuitSection } from '../../../common/circuit'
import { serviceWith } from '../../core/Service'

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

  /** An input was touched. */
  buttonPressed(title: string): void {
    markNavigation(this.inputControls, title)
    // What was reported before is out of date.
    this.services.choices.choose(this.inputControls, {})
  }

  RERO_STATUS(data: CanData): void {
    const { inputControls, reroStatuses, services } = this
    if (!reroStatuses || services.choices.isOutdated(inputControls)) return
    const active = reroStatuses.circuits[data[4]]?.refName
    for (const input of Object.values(inputControls)) {
      if (input) input.state = String(input.title).toLowerCase() === String(active).toLowerCase()
    }
  }

  changePage(page: ReroSvc['currentReroPage']): void {
    this.currentReroPage = page
  }
}
