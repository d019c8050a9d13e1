import { expect, test } from 'vitest'
import { canTxFrame } from '../../common/canTxFrame'

const bytes = { byte0: 5, byte1: 255, byte2: '0xFF', byte3: 'A', byte4: '1F', byte5: 0, byte6: 256, byte7: '10' }
const texts = ['0x05', '0xff', '0xFF', '0x0A', '0x1F', '0x00', '100', '0x10']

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

test('a canID with bytes left out gives no frame, however often it is tried', () => {
  const command = { canID: '0x19FEDB00', byte0: 1 }
  expect(canTxFrame(command)).toBeUndefined()
  expect(canTxFrame(command)).toBeUndefined()
})

test('the record keeps the byte texts', () => {
  const command = { canID: '0x19FEDB00', ...bytes }
  canTxFrame(command)
  expect(command).toMatchObject({ byte0: '0x05', byte3: '0x0A', byte7: '0x10' })
})
