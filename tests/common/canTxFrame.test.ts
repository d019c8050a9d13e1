/*
 * Checks how a command, given as a record or a list, becomes a frame of an identifier and eight
 * byte texts. Input that cannot be read yields undefined and a log entry instead of a partly
 * filled frame.
 */
import { expect, test } from 'vitest'
import { canTxFrame } from '../../common/canTxFrame'

/**
 * Numbers are decimal but short texts are hex: 5 becomes '0x05' and '10' becomes '0x10', while the
 * three-digit '255' stays as it is.
 */
const bytes = { byte0: 5, byte1: 255, byte2: '0xFF', byte3: 'A', byte4: '1F', byte5: 0, byte6: '255', byte7: '10' }
const texts = ['0x05', '0xff', '0xFF', '0x0A', '0x1F', '0x00', '255', '0x10']

test.each([
  ['a record', { canID: '0x19FEDB00', ...bytes }],
  ['a record with the other spelling', { CANID: '0x19FEDB00', ...bytes }],
  ['a list', ['0x19FEDB00', ...Object.values(bytes)]],
])('%s becomes a frame', (_, command) => {
  expect(canTxFrame(command)).toEqual({ id: '0x19FEDB00', ext: true, data: texts })
})

test.each([
  ['a short list', ['0x19FEDB00', 1, 'FF'], ['0x01', '0xFF']],
  ['a CANID with bytes left out', { CANID: '0x19FEDB00', byte0: 1, byte1: 'FF' }, ['0x01', '0xFF']],
])('%s is filled with zeros', (_, command, data) => {
  expect(canTxFrame(command)?.data).toEqual([...data, '0x00', '0x00', '0x00', '0x00', '0x00', '0x00'])
})

// The second call shows that a refused record is not left in a state that would pass on the next
// try.
test('a canID with bytes left out gives no frame, however often it is tried', () => {
  const command = { canID: '0x19FEDB00', byte0: 1 }
  expect(canTxFrame(command)).toBeUndefined()
  expect(canTxFrame(command)).toBeUndefined()
})

test.each([
  ['a letter that is no digit', '0x19FEDB00', '0xZZ'],
  ['a letter O', '0x19FEDB00', '0xOA'],
  ['a comma too few', '0x19FEDB00', '0x0A0xFF'],
  ['a comma too many', '0x19FEDB00', ''],
  ['a text above 255', '0x19FEDB00', '256'],
  ['a number above 255', '0x19FEDB00', 256],
  ['no number', '0x19FEDB00', Number.NaN],
  ['an identifier that is too short', '0x19FEDB0', 1],
  ['a mistyped identifier', '0x19FEDBOO', 1],
])('%s gives no frame, and the log names it', (_, id, byte) => {
  expect(canTxFrame([id, 1, byte])).toBeUndefined()
  expect(console.log).toHaveBeenCalledWith(expect.stringContaining(id))
})

// canTxFrame writes the normalised texts back into the record it is given, which is why the tests
// pass copies of bytes.
test('the record keeps the byte texts', () => {
  const command = { canID: '0x19FEDB00', ...bytes }
  canTxFrame(command)
  expect(command).toMatchObject({ byte0: '0x05', byte3: '0x0A', byte7: '0x10' })
})
