import type { NotificationGroup } from './NotificationGroup'

/** What the module watches for on the bus by itself, to notify the owner's phone. */
export interface PushRules {
  FaultConditions: PushRule[]
}

export interface PushRule {
  /** Names the notification. */
  ID: number
  Severity: string
  /** "0x1FFB7" */
  DGN: string
  NotificationIntervalMinutes: number
  /** All must hold. */
  Conditions: PushCondition[]
}

/** A value of the frame, or of an operation on two operands, is compared with a number. */
export interface PushCondition extends PushOperand {
  /** "Comparison" unless it says "OperationAndComparison". */
  ConditionType?: string
  DataType: string
  ComparisonType: string
  ComparisonValue: number
  OperationType?: string
  Operand1?: PushOperand
  Operand2?: PushOperand
}

/** A number, or a value of the frame. */
interface PushOperand {
  FixedValue?: number
  ByteOffset?: number
  ValueShiftRight?: number
  /** "0xFF"; what is no text means all bits. */
  ValueMask?: string
}

const codes = {
  DataType: ['uint8', 'uint16', 'uint32', 'int32'],
  ComparisonType: ['LessThan', 'GreaterThan', 'EqualTo', 'LessThanOrEqualTo', 'GreaterThanOrEqualTo', 'NotEqualTo'],
  OperationType: ['Addition', 'Subtraction', 'Multiplication', 'Division'],
}

/** A number and how many bytes it takes, low byte first. */
type Field = [value: number, width: number]

interface Layout {
  header(rules: number): Field[]
  rule(rule: PushRule): Field[]
  conditionSize: number
  /** Nothing for a condition that the file cannot hold: its place stays empty. */
  condition(condition: PushCondition): Field[]
}

const dgnOf = ({ DGN }: PushRule) => Number.parseInt(DGN, 16)
const maskOf = ({ ValueMask }: PushOperand) =>
  typeof ValueMask === 'string' && ValueMask ? Number.parseInt(ValueMask, 16) : 0xffffffff

/** The two versions of the file. */
const layouts: Record<number, Layout> = {
  1: {
    header: rules => [
      [1, 2],
      [rules, 2],
    ],
    rule: rule => [
      [rule.ID, 4],
      [dgnOf(rule), 3],
      [rule.Conditions.length, 1],
      [rule.NotificationIntervalMinutes, 2],
    ],
    conditionSize: 12,
    condition(condition) {
      const { ConditionType = 'Comparison', ByteOffset = 0, ComparisonValue } = condition
      if (ConditionType !== 'Comparison') {
        console.warn(`Ingoring Condition of ConditionType: ${ConditionType}`)
        return []
      }
      const [data, comparison] = codesOf(condition, 'DataType', 'ComparisonType')
      if (data < 0 || comparison < 0) return []
      return [
        [data, 1],
        [comparison, 1],
        [ByteOffset, 2],
        [maskOf(condition), 4],
        [ComparisonValue, 4],
      ]
    },
  },
  2: {
    header: rules => [
      [0xb7, 1],
      [2, 1],
      [rules, 2],
    ],
    rule: rule => [
      [rule.ID, 4],
      [rule.NotificationIntervalMinutes, 2],
      [dgnOf(rule), 3],
      [rule.Conditions.length, 1],
    ],
    conditionSize: 17,
    condition(condition) {
      const { ConditionType = 'Comparison' } = condition
      if (ConditionType === 'Comparison') return [[0, 1], ...comparison(condition)]
      if (ConditionType === 'OperationAndComparison') return [[1, 1], ...operationAndComparison(condition)]
      return []
    },
  },
}

function comparison(condition: PushCondition): Field[] {
  const [data, comparison] = codesOf(condition, 'DataType', 'ComparisonType')
  if (data < 0 || comparison < 0) return []
  return [[(data << 3) | comparison, 1], ...operand(condition), [condition.ComparisonValue, 4]]
}

function operationAndComparison(condition: PushCondition): Field[] {
  const { Operand1 = {}, Operand2 = {}, ComparisonValue } = condition
  const [data, comparison, operation] = codesOf(condition, 'DataType', 'ComparisonType', 'OperationType')
  if (data < 0 || comparison < 0 || operation < 0) return []
  return [
    [(isFixed(Operand1) << 7) | (data << 5) | (comparison << 2) | operation, 1],
    [isFixed(Operand2), 1],
    ...operand(Operand1),
    ...operand(Operand2),
    [ComparisonValue, 4],
  ]
}

const isFixed = ({ FixedValue }: PushOperand) => Number(Boolean(FixedValue))

function operand(operand: PushOperand): Field[] {
  const { FixedValue, ByteOffset = 0, ValueShiftRight = 0 } = operand
  if (FixedValue) return [[FixedValue, 5]]
  return [
    [(ValueShiftRight << 3) | ByteOffset, 1],
    [maskOf(operand), 4],
  ]
}

/** The codes of some of a condition's words; -1 for a word that has none. */
function codesOf(condition: PushCondition, ...fields: (keyof typeof codes)[]): number[] {
  return fields.map(field => {
    const word = condition[field]
    const code = codes[field].indexOf(word ?? '')
    if (code < 0) console.warn(`Unknown ${field}: ${word}`)
    return code
  })
}

function bytesOf(fields: Field[]): number[] {
  return fields.flatMap(([value, width]) =>
    Array.from({ length: width }, (_, byte) => (byte < 4 ? (value >>> (8 * byte)) & 0xff : 0)),
  )
}

/** By DGN, and of one DGN the warnings first. */
function inOrder(a: PushRule, b: PushRule): number {
  return dgnOf(a) - dgnOf(b) || Number(b.Severity === 'Warning') - Number(a.Severity === 'Warning')
}

/** The file by which the module knows what to notify the owner's phone of. */
export class PushNotificationFile {
  pushNotificationsList: PushRule[] = []

  /** Takes the rules of every notification, whatever the owner has switched off. */
  createNotificationList(groups: Record<string, NotificationGroup>): void {
    const notifications = Object.values(groups).flatMap(group => Object.values(group.notifications))
    this.pushNotificationsList = notifications.flatMap(({ pushNotifications }) => pushNotifications)
  }

  /** The file of the rules that were taken last. */
  getNotificationBin(version: number | undefined): Uint8Array {
    return PushNotificationFile.convertJsonToBin({ FaultConditions: this.pushNotificationsList }, version)
  }

  /** Brings the given rules into the order of the file. Which of the two versions it takes depends on the module. */
  static convertJsonToBin({ FaultConditions: rules }: PushRules, version: number | undefined): Uint8Array {
    const layout = layouts[version ?? 0]
    if (!layout) throw new Error(`Invalid version ${version}`)
    rules.sort(inOrder)
    const slot = (condition: PushCondition) => {
      const bytes = bytesOf(layout.condition(condition))
      return [...bytes, ...new Array(layout.conditionSize - bytes.length).fill(0)]
    }
    return Uint8Array.from([
      ...bytesOf(layout.header(rules.length)),
      ...rules.flatMap(rule => [...bytesOf(layout.rule(rule)), ...rule.Conditions.flatMap(slot)]),
    ])
  }
}
