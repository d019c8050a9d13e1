import type { Purpose } from '../../common/can'
import type { Circuit, Condition, ConfigRecord } from '../../common/circuit'
import { closedNames, isRecord } from '../../common/records'
import { Service } from '../core/Service'
import type { Services } from '../services'
import { conditional, expression } from './expression'

declare module '../../common/circuit' {
  interface Circuit {
    /** The last condition that holds chooses the colour of its key; the first colour is that of none. */
    colorCondition?: { conditional: Condition | Condition[]; colors: string[] }
  }
}

/** The services that an expression may name, beside `$rootScope`. */
const namedServices = [
  'tankSvc',
  'lightSvc',
  'shadeSvc',
  'hvacSvc',
  'backendSvc',
  'SocketSvc',
  'powerSvc',
  'avSvc',
  'messageCenterSvc',
  'exteriorSvc',
  'ventFanSvc',
  'aquaHotSvc',
  'seatingSvc',
  'dgnSvc',
]

/** Evaluates the expressions of a configuration over the live state. */
export class EvalSvc extends Service {
  /** What the names in an expression stand for. */
  readonly #names: object
  /** The names for `eval`, which also knows the hydronic heater by its older one. */
  readonly #namesOfEval: object

  constructor(services: Services) {
    super(services)
    const service = (name: string) => ({ get: () => services[name as keyof Services] })
    this.#names = Object.create(null, {
      $rootScope: service('RootState'),
      service: { value: this },
      undefined: { value: undefined },
      ...Object.fromEntries(namedServices.map(name => [name, service(name)])),
    })
    this.#namesOfEval = Object.create(this.#names, { diagnosticSvc: service('aquaHotSvc') })
  }

  /**
   * The value of an expression. An empty text, or what is no text, is its own value; nothing counts as false.
   *
   * The expressions of a device may name only its own fields: they are given as `names`.
   */
  eval(value: unknown, names = this.#namesOfEval): unknown {
    return typeof value === 'string' && value ? expression(value)(names) : (value ?? false)
  }

  /** Sends the branch that a yes-or-no expression chooses. */
  processConditional(record: unknown, state?: unknown, purpose?: Purpose): unknown {
    if (record == null) return logMissing('error in processConditional')
    return this.#send(this.#yesOrNo(record, state), purpose, branch => this.processConditional(branch, state, purpose))
  }

  /** Sends the branch that an expression chooses by whatever value it has, or only returns it. */
  processCanConditional(record: unknown, state?: unknown, returnBranch = false, purpose?: Purpose): unknown {
    if (record == null) return logMissing('error in processCanConditional obj undefined')
    const branch = this.getConditionalResult(record)
    if (returnBranch) return branch
    return this.#send(branch, purpose, inner => this.processCanConditional(inner, state, false, purpose))
  }

  /** The branch that a yes-or-no expression chooses, or an empty text. */
  processLocationConditional(record: unknown, state?: unknown): unknown {
    if (record == null) return logMissing('error in processConditional')
    return this.#yesOrNo(record, state) || ''
  }

  /** The branch that an expression chooses by whatever value it has; a key without a branch stands for itself. */
  getConditionalResult(record: unknown, fallback?: unknown): unknown {
    if (!isConditional(record)) return record
    const { value, keys } = this.#evaluate(record)
    const result = recordInText(value)
    const chosen = typeof result === 'object' ? result : branchOrKey(record, keyFor(result, keys))
    return chosen === undefined ? fallback : chosen
  }

  /** Lets the `condition` rules of a record, or of each record in a list, write their results into its fields. */
  circuitStateConditional(value: unknown): unknown {
    if (value == null) return logMissing('error in processCircuitStateConditional obj undefined')
    if (Array.isArray(value)) return value.filter(item => item != null).map(item => this.circuitStateConditional(item))
    if (isRecord(value) && value.condition) {
      for (const rule of [value.condition].flat()) if (isConditional(rule)) this.#applyRule(rule, value)
    }
    return value
  }

  /** Applies the `condition` rules, and leaves out a record whose own `conditional` is false. */
  applyConditional(value: unknown): unknown {
    if (Array.isArray(value)) return value.map(item => this.applyConditional(item)).filter(item => item != null)
    if (!isRecord(value)) return value
    if (isConditional(value) && !this.#evaluate(value).value) return undefined
    return this.circuitStateConditional(value)
  }

  /** The value of a yes-or-no expression, and the text that it chooses. */
  processHvacConditional(record: ConfigRecord): { result: unknown; condition: string | undefined } {
    const { value, keys } = this.#evaluate(record)
    return { result: value, condition: yesOrNoKey(value, keys) }
  }

  /** The first colour is for no true expression, the others for one expression each; the last true one wins. */
  processColorConditional(record: Pick<Circuit, 'colorCondition'>): string | undefined {
    if (!record.colorCondition) return undefined
    const { conditional, colors } = record.colorCondition
    const names = this.#namesFor(record)
    return colors[[conditional].flat().findLastIndex(condition => expression(String(condition))(names)) + 1]
  }

  /** In an expression that belongs to a record, `obj` is that record. */
  #namesFor(obj: unknown, state?: unknown): object {
    return { __proto__: this.#names, obj, state }
  }

  #evaluate(record: { conditional?: unknown }, state?: unknown): { value: unknown; keys: string[] } {
    const { value, keys } = conditional(String(record.conditional))
    return { value: value(this.#namesFor(record, state)), keys }
  }

  #yesOrNo(record: object, state: unknown): unknown {
    const { value, keys } = this.#evaluate(record, state)
    const key = yesOrNoKey(value, keys) ?? ''
    return Object.hasOwn(record, key) ? (record as ConfigRecord)[key] : undefined
  }

  /** Sends a list of commands; a branch that is a choice itself is chosen from, and any other sends nothing. */
  #send(branch: unknown, purpose: Purpose | undefined, choose: (branch: unknown) => unknown): unknown {
    if (branch == null || isConditional(branch)) return choose(branch)
    if (Array.isArray(branch)) this.services.dgnSvc.canHandler(branch, purpose)
    return undefined
  }

  /** A rule that cannot be evaluated costs the record's other rules nothing. */
  #applyRule(rule: ConfigRecord, record: ConfigRecord): void {
    try {
      this.#writeResult(rule, record)
    } catch (error) {
      this.services.dgnSvc.throwError(`${record.refName}: ${error}`)
    }
  }

  #writeResult(rule: ConfigRecord, record: ConfigRecord): void {
    const result = this.getConditionalResult(rule)
    const target = String(rule._key || rule._target || '')
    if (closedNames.has(target)) {
      console.error(`A condition cannot write the field ${target}`)
    } else if (target) {
      record[target] = branchOrKey(rule, result)
    } else {
      record.conditionState = result
      console.warn(
        `No target condition for circuitStateConditional, obj.conditionState set instead: ${JSON.stringify(record)}`,
      )
    }
  }
}

function logMissing(line: string): 0 {
  console.error(line)
  return 0
}

function isConditional(value: unknown): value is ConfigRecord {
  return isRecord(value) && (value.conditional ?? '') !== ''
}

function yesOrNoKey(value: unknown, [yes, no = '']: string[]): string | undefined {
  return value ? yes : no
}

/** Yes and no choose the first and the second key, a number counts from 0. Between only two keys, 1 is yes and 0 is no. */
function keyFor(value: unknown, keys: string[]): string | undefined {
  const answer = typeof value === 'string' ? value.toLowerCase() : value
  const hasTwo = keys.length < 3
  if (answer === true || answer === 'true' || (hasTwo && answer === 1)) return keys[0]
  if (answer === false || answer === 'false' || (hasTwo && answer === 0)) return keys[1]
  return keys.find((_, position) => String(position) === String(answer))
}

/** The branch of a record under a key, or the key itself where the record has none. */
function branchOrKey(record: ConfigRecord, key: unknown): unknown {
  return typeof key !== 'object' && Object.hasOwn(record, String(key)) ? record[String(key)] : key
}

/** A text that holds a list or record in JSON stands for that. */
function recordInText(value: unknown): unknown {
  if (typeof value !== 'string' || !/^[[{]/.test(value)) return value
  try {
    return JSON.parse(value)
  } catch {
    return value
  }
}
