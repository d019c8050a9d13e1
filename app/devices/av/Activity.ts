import { messageOf } from '../../../common/errors'
import { ActivityCommand, type Callback, commandTypeEnum, type Mapping } from './ActivityCommand'

export class ActivityGatherInfo extends ActivityCommand {
  constructor(func: Callback, args?: unknown, scope?: unknown, argNames?: string[]) {
    super('GatherInfo', func, args, scope, argNames)
  }
}

export class ActivityCondition extends ActivityCommand {
  constructor(func: Callback, args?: unknown, scope?: unknown, argNames?: string[]) {
    super('Condition', func, args, scope, argNames)
  }
}

export class ActivityAction extends ActivityCommand {
  constructor(func: Callback, args?: unknown, scope?: unknown, argNames?: string[]) {
    super('Action', func, args, scope, argNames)
  }
}

/** An action for one outcome of an activity, which a test recognises. */
export class ActivityRespond {
  constructor(
    readonly activityGatherInfo: ActivityGatherInfo,
    readonly activityAction: ActivityAction,
  ) {
    activityAction.type = commandTypeEnum.Respond
  }

  /** True when it has acted. */
  run(mappings?: readonly Mapping[]): true | undefined {
    if (this.activityGatherInfo.run(mappings) !== true) return undefined
    this.activityAction.run(mappings)
    return true
  }
}

/** What one run leaves to the next, unless it is cleared. Callbacks add what they like. */
interface ActivityState {
  errorState?: boolean
  /** What has gone wrong so far. */
  error?: string
  /** Every response that fits acts, not only the first. */
  continueProcessing?: boolean
  [name: string]: unknown
}

interface ActivityStore {
  name?: string
  /** Whether a run clears the state, where it isn't told. */
  clearState?: boolean
  activityState?: ActivityState
  [name: string]: unknown
}

/**
 * A task in four steps: gather information, check conditions, act, and respond to the outcome. The panel has none yet.
 *
 * The callbacks share a store. One with a parameter `activityStore` or `activityState` gets that.
 */
export class Activity {
  /** Nothing is run. */
  hide?: boolean
  readonly gatherInfoCommands: ActivityGatherInfo[]
  readonly conditionCommands: ActivityCondition[]
  readonly actionCommands: ActivityAction[]
  readonly responseCommands: ActivityRespond[]
  #name = ''

  constructor(
    name: string,
    readonly store: ActivityStore = {},
    gatherInfo: ActivityGatherInfo | ActivityGatherInfo[] = [],
    conditions: ActivityCondition | ActivityCondition[] = [],
    actions: ActivityAction | ActivityAction[] = [],
    responses: ActivityRespond | ActivityRespond[] = [],
  ) {
    this.gatherInfoCommands = [gatherInfo].flat()
    this.conditionCommands = [conditions].flat()
    this.actionCommands = [actions].flat()
    this.responseCommands = [responses].flat()
    this.name = name
    this.clearState()
  }

  get name(): string {
    return this.#name
  }

  /** The store follows, unless it has a name of its own. */
  set name(name: string) {
    if (!this.store.name || this.store.name === this.#name) this.store.name = name
    this.#name = name
  }

  addGatherInfo(...command: ConstructorParameters<typeof ActivityGatherInfo>): void {
    this.gatherInfoCommands.push(new ActivityGatherInfo(...command))
  }

  addCondition(...command: ConstructorParameters<typeof ActivityCondition>): void {
    this.conditionCommands.push(new ActivityCondition(...command))
  }

  addAction(...command: ConstructorParameters<typeof ActivityAction>): void {
    this.actionCommands.push(new ActivityAction(...command))
  }

  addResponse(
    isTrueCallback: Callback,
    isTrueArgs: unknown,
    isTrueScope: unknown,
    actionCallback: Callback,
    args?: unknown,
    scope?: unknown,
  ): void {
    const test = new ActivityGatherInfo(isTrueCallback, isTrueArgs, isTrueScope)
    this.responseCommands.push(new ActivityRespond(test, new ActivityAction(actionCallback, args, scope)))
  }

  clearState(): void {
    this.store.activityState = {}
  }

  /** True when a response has acted; nothing when the activity is hidden. */
  run(mappings: readonly Mapping[] = [], clearState = this.store.clearState ?? false): boolean | undefined {
    if (this.hide) return undefined
    const all = [...mappings, { activityStore: this.store, activityState: this.#state }]

    for (const command of this.gatherInfoCommands) command.run(all)
    try {
      // All of them run, whatever the first ones say.
      const answers = this.conditionCommands.map(command => command.run(all))
      if (!answers.every(Boolean)) return false
    } catch (error) {
      this.#fail('gather info', error)
      return false
    }
    for (const command of this.actionCommands) {
      try {
        command.run(all)
      } catch (error) {
        this.#fail('perform action', error)
      }
    }
    const hasResponded = this.#respond(all)
    if (clearState) this.clearState()
    return hasResponded
  }

  get #state(): ActivityState {
    this.store.activityState ??= {}
    return this.store.activityState
  }

  #respond(mappings: readonly Mapping[]): boolean {
    let hasResponded = false
    for (const response of this.responseCommands) {
      try {
        if (response.run(mappings)) hasResponded = true
      } catch (error) {
        this.#fail('respond', error)
      }
      if (hasResponded && this.#state.continueProcessing !== true) break
    }
    return hasResponded
  }

  #fail(step: string, error: unknown): void {
    const state = this.#state
    // The state has the texts before this one.
    const store = JSON.stringify({ ...this.store, activityState: undefined })
    state.errorState = true
    state.error = `${state.error ?? ''} ${step} activity error: ${store} ${messageOf(error)}`.trim()
  }
}
