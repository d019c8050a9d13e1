import { Service } from '../core/Service'
import { type ListedCoach, listCoaches } from './coachList'

/** What is chosen, one after the other. */
const steps = ['make', 'model', 'version', 'floorPlan'] as const
type Step = (typeof steps)[number]

/**
 * Lets the owner say which coach this is, where it does not say so itself.
 *
 * Its controllers are told, so that they say so from then on, and its configuration is loaded.
 */
export class ManualFloorplanSelectionCtrl extends Service {
  /** The access code of the maker, as it is being typed. */
  manufacturerCode = ''
  isCodeUnknown = false
  /** The place of the maker in the table. */
  manufacturerNumber: number | undefined
  /** What has been chosen so far, the name of the maker first. */
  choice: Partial<Pick<ListedCoach, Step>> = {}
  /** What the warning page asks: whether to choose at all, to take what was chosen, or to take it back. */
  warning: 'enter' | 'confirm' | 'reset' = 'enter'
  /** The coaches that are still to be tested. */
  #untested: ListedCoach[] = []
  readonly #nextTest = this.services.timers.create()

  /** What is to be chosen next, nothing once a floor plan is. */
  get step(): Step | undefined {
    return steps.find(step => this.choice[step] === undefined)
  }

  /** The names from which it is chosen. */
  get options(): string[] {
    const { step } = this
    return step ? [...new Set(chosenCoaches(this).map(coach => coach[step]))] : []
  }

  /** Finds the maker by its code. */
  validateManufacturer(): void {
    const { configLoaderSvc } = this.services
    const { floorPlanObj, makeID } = configLoaderSvc
    configLoaderSvc.testAllConfigs = false
    const code = Number.parseInt(this.manufacturerCode, 10)
    const [, maker] = Object.entries(makeID).find(([key]) => Number(key) === code) ?? []
    const make = maker && floorPlanObj[maker.index]?.make
    this.isCodeUnknown = !make
    if (!make) return
    this.manufacturerNumber = maker.index
    this.choice = { make }
  }

  choose(name: string): void {
    if (this.step) this.choice[this.step] = name
  }

  /** Takes the last choice back. */
  back(): void {
    const last = steps.findLast(step => this.choice[step] !== undefined)
    if (last) delete this.choice[last]
  }

  resetData(): void {
    this.manufacturerCode = ''
    this.isCodeUnknown = false
    this.choice = {}
  }

  /** Takes what was chosen for good, or only to look for faults in its configuration. */
  finalizeData(purpose: 'setCV' | 'test'): void {
    const { RootState, configLoaderSvc, configTesterSvc, platform } = this.services
    const [coach] = chosenCoaches(this)
    this.resetData()
    if (purpose === 'setCV') {
      configLoaderSvc.configTestMode = false
      configLoaderSvc.tellCoach(coach)
      RootState.changeScreen('settings', 'footer')
    } else {
      platform.storage.remove('hasCustomID')
      configLoaderSvc.loadCoach(coach)
      configTesterSvc.checkFloorplan(false)
      RootState.changeScreen('configTester', 'footer')
    }
  }

  /** Lets the coach say itself again which one it is. Until it does, it counts as unknown. */
  revertToOriginalFloorplanID(): void {
    const { RootState, configLoaderSvc } = this.services
    this.resetData()
    configLoaderSvc.tellCoach()
    RootState.changeScreen('advSettings', 'footer')
  }

  /** Looks for faults in the configurations of all coaches, one after the other. */
  testAll(): void {
    const { RootState, configLoaderSvc, configTesterSvc } = this.services
    configTesterSvc.stopTesting = false
    configTesterSvc.testAllResults = []
    configLoaderSvc.testAllConfigs = true
    this.#untested = listCoaches(configLoaderSvc.floorPlanObj)
    this.#testNext()
    RootState.changeScreen('configTester', 'footer')
  }

  #testNext(): void {
    const { configLoaderSvc, configTesterSvc } = this.services
    if (configTesterSvc.stopTesting) return
    if (!configTesterSvc.waiting) {
      const coach = this.#untested.shift()
      if (!coach) return
      configLoaderSvc.config = undefined
      configLoaderSvc.loadCoach(coach)
      configTesterSvc.checkFloorplan(true)
    }
    this.#nextTest.after(2000, () => this.#testNext())
  }
}

/** The coaches that fit what was chosen. */
function chosenCoaches({ choice, manufacturerNumber, services }: ManualFloorplanSelectionCtrl): ListedCoach[] {
  const coaches = listCoaches(services.configLoaderSvc.floorPlanObj)
  return coaches.filter(
    coach =>
      coach.variables[0] === manufacturerNumber && steps.every(step => [undefined, coach[step]].includes(choice[step])),
  )
}
