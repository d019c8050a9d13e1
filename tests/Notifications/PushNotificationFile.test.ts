/*
 * Checks the binary file of push rules that PushNotificationFile builds for the module. Most tests
 * call convertJsonToBin on handmade rules and compare bytes; one gathers the rules from a group of
 * notifications first and then asks for the file. The file has a head of 4 bytes, then each rule
 * with 10 bytes of its own followed by its conditions, which take 12 bytes each in version 1 and
 * 17 in version 2.
 */
import { expect, test } from 'vitest'
import { NotificationGroup } from '../../classes/Notifications/NotificationGroup'
import {
  type PushCondition,
  PushNotificationFile,
  type PushRule,
} from '../../classes/Notifications/PushNotificationFile'

/**
 * Takes pairs of hex digits wherever they stand, so spaces, bars and line breaks can group the
 * expected bytes.
 */
const bytes = (hex: string) => Array.from(hex.matchAll(/[\dA-F]{2}/g), ([byte]) => Number.parseInt(byte, 16))

const uint8 = (ByteOffset: number, ComparisonType: string, ComparisonValue: number): PushCondition => ({
  DataType: 'uint8',
  ByteOffset,
  ComparisonType,
  ComparisonValue,
})

const shorePower: PushRule = {
  ID: 1000020001,
  Severity: 'Warning',
  DGN: '0x1FFB7',
  NotificationIntervalMinutes: 200,
  Conditions: [uint8(0, 'EqualTo', 1), uint8(2, 'GreaterThanOrEqualTo', 85), uint8(3, 'EqualTo', 100)],
}

/**
 * Conditions are emptied unless given, which leaves a rule of exactly 10 bytes.
 */
const rule = (changes: Partial<PushRule>): PushRule => ({ ...shorePower, Conditions: [], ...changes })
const file = (version: number | undefined, ...rules: PushRule[]) =>
  Array.from(PushNotificationFile.convertJsonToBin({ FaultConditions: rules }, version))

// Numbers are written low byte first: 200 minutes are C8 00, and the compared 85 and 100 are 55
// and 64. Version 1 puts the DGN (B7 FF 01) before the interval, version 2 after it.
test.each([
  [
    1,
    `01 00 01 00 | 21 18 9B 3B B7 FF 01 03 C8 00 | 00 02 00 00 FF FF FF FF 01 00 00 00
     00 04 02 00 FF FF FF FF 55 00 00 00 | 00 02 03 00 FF FF FF FF 64 00 00 00`,
  ],
  [
    2,
    `B7 02 01 00 | 21 18 9B 3B C8 00 B7 FF 01 03 | 00 02 00 FF FF FF FF 01 00 00 00 00 00 00 00 00 00
     00 04 02 FF FF FF FF 55 00 00 00 00 00 00 00 00 00 | 00 02 03 FF FF FF FF 64 00 00 00 00 00 00 00 00 00`,
  ],
])('a rule in version %i', (version, expected) => {
  expect(file(version, shorePower)).toEqual(bytes(expected))
})

test('a difference of two values is compared', () => {
  const condition: PushCondition = {
    ConditionType: 'OperationAndComparison',
    DataType: 'int32',
    OperationType: 'Subtraction',
    Operand1: { FixedValue: 1000 },
    Operand2: { ByteOffset: 2, ValueShiftRight: 4, ValueMask: '0xFF' },
    ComparisonType: 'LessThan',
    ComparisonValue: -1,
  }
  // The first condition starts at 14, after the file head of 4 bytes and the rule's own 10. The
  // operand 1000 is E8 03 00 00, and the -1 to compare with is FF FF FF FF.
  const slot = file(2, rule({ Conditions: [condition] })).slice(14)
  expect(slot).toEqual(bytes('01 E1 00 | E8 03 00 00 00 | 22 FF 00 00 00 | FF FF FF FF'))
})

// Only a mask in text is used. The number 255 counts as no mask and gives four FF, where the text
// 0x0F gives 0F 00 00 00.
test.each<[mask: unknown, expected: string]>([
  ['0x0F', '0F 00 00 00'],
  ['', 'FF FF FF FF'],
  [255, 'FF FF FF FF'],
])('the mask %j', (mask, expected) => {
  const condition = { ...uint8(0, 'EqualTo', 1), ValueMask: mask as string }
  const slot = file(1, rule({ Conditions: [condition] })).slice(14)
  expect(slot.slice(4, 8)).toEqual(bytes(expected))
})

test('rules are sorted by DGN, warnings first', () => {
  const rules = [
    rule({ ID: 3, Severity: 'Caution' }),
    rule({ ID: 2, Severity: 'Warning' }),
    rule({ ID: 1, Severity: 'Caution', DGN: '0x1AAFD' }),
  ]
  const content = file(1, ...rules)
  // Rules without conditions are 10 bytes apart, and each starts with the low byte of its ID.
  // 1AAFD comes before 1FFB7, where the warning goes before the caution.
  expect([4, 14, 24].map(place => content[place])).toEqual([1, 2, 3])
})

test('the rules of all notifications are gathered anew each time', () => {
  const tanks = new NotificationGroup('tanks', {})
  const rules = [rule({ ID: 1 }), rule({ ID: 2 })]
  for (const pushRule of rules) tanks.createAndAddNotification(`${pushRule.ID}`, { pushNotifications: [pushRule] })
  const file = new PushNotificationFile()
  file.createNotificationList({ tanks })
  // The second call has to start from an empty list, or each rule would be there twice. Two bare
  // rules then make 4 + 2 * 10 = 24 bytes.
  file.createNotificationList({ tanks })
  expect(file.pushNotificationsList).toEqual(rules)
  expect(file.getNotificationBin(1)).toHaveLength(24)
})

test('what a version cannot hold leaves an empty place, and an unknown version is refused', () => {
  const conditions = [{ ...uint8(0, 'EqualTo', 1), ConditionType: 'OperationAndComparison' }, uint8(0, 'Like', 1)]
  // Version 1 has no operations, and Like is no known comparison. Both conditions keep their 12
  // bytes as zeros, so what follows would not move.
  expect(file(1, rule({ Conditions: conditions })).slice(14)).toEqual(new Array(24).fill(0))
  expect(() => file(undefined, shorePower)).toThrow('Invalid version')
})
