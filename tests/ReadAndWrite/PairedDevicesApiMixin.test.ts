/*
 * Reads and changes the module's list of paired phones, with nicknames kept in the platform's
 * storage under the GUID of the phone. The first read asks for the ten slots one by one, and its
 * result is then kept and shared by later calls. The tests cover when that kept list may be used,
 * when it must be refreshed and what a removal may touch.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { BleConnection } from '../../classes/BLE/BleConnection'
import type { MemoryPlatform } from '../../platform/memory'
import { anOpenLink } from '../BLE/aLink'
import type { ScriptedModule } from '../BLE/ScriptedModule'

let connection: BleConnection
let module: ScriptedModule
let platform: MemoryPlatform

beforeEach(async () => {
  ;({ connection, module, platform } = await anOpenLink())
})

/** The module's ten slots, of which it knows those given: the name and the GUID of a phone in bytes, behind their lengths. */
function slots(phones: Record<number, string>): Record<string, string> {
  // A slot without a phone answers 00 00, two lengths of zero. For slot 2 the reply ends in 01 02
  // 41 47 32: one byte of name, "A", and two bytes of GUID, "G2".
  return Object.fromEntries(
    Array.from({ length: 10 }, (_, slot) => [`02: 01 00 8${slot} 00`, `21 20 8${slot} 00 ${phones[slot] ?? '00 00'}`]),
  )
}
const phones = { 2: '01 02 41 47 32', 5: '01 02 42 47 35', 8: '01 02 43 47 38' }

const list = () => connection.takeTicket(ticket => connection.getPairedDevices(ticket))

test('lists the phones that the module knows, once', async () => {
  module.answer(slots(phones))
  platform.storage.set('G5', 'Mine')
  const paired = await list()
  expect(paired).toStrictEqual([
    { index: 2, status: 'filled', friendlyName: 'A', guid: 'G2' },
    { index: 5, status: 'filled', friendlyName: 'B', guid: 'G5', customName: 'Mine' },
    { index: 8, status: 'filled', friendlyName: 'C', guid: 'G8' },
  ])
  // The same array comes back and the count stays at ten requests, one for each slot.
  expect(await list()).toBe(paired)
  expect(module.received).toHaveLength(10)
})

test('an answer that comes late is none to the next question', async () => {
  const answers = slots(phones)
  // The question for slot 3 first gets the reply for slot 2, then its own. Taking the first one
  // would list G2 twice.
  module.answer({ ...answers, '02: 01 00 83 00': [answers['02: 01 00 82 00'], answers['02: 01 00 83 00']] })
  expect((await list()).map(({ guid }) => guid)).toEqual(['G2', 'G5', 'G8'])
})

test('keeps no part of a list', async () => {
  // Slot 7 stays silent after G2 and G5 have been read. Those two must not be kept as if they were
  // the whole list.
  module.answer({ ...slots(phones), '02: 01 00 87 00': [] })
  const failed = expect(list()).rejects.toBe('Timeout')
  await vi.advanceTimersByTimeAsync(4000)
  await failed
  module.answer(slots(phones))
  expect(await list()).toHaveLength(3)
})

test('removes a phone from its slot, with its nickname', async () => {
  // A slot is emptied by writing two lengths of zero to it.
  module.answer({ ...slots(phones), '02: 00 00 85 00 00 00': '09 00 85 00' })
  platform.storage.set('G5', 'Mine')
  const paired = await connection.takeTicket(ticket => connection.removePairedDevice(ticket, 'G5'))
  // The removal returns the kept list itself, so no new read is needed.
  expect(await list()).toBe(paired)
  expect(paired.map(({ guid }) => guid)).toEqual(['G2', 'G8'])
  expect(platform.storage.get('G5')).toBeNull()
})

test('a phone cannot reach what the panel stores for itself', async () => {
  // The six bytes behind the name spell "avData", the very key that the panel uses in storage.
  // Such a GUID must neither show the stored value as a nickname nor delete it on removal.
  module.answer({ ...slots({ 0: '01 06 41 61 76 44 61 74 61' }), '02: 00 00 80 00 00 00': '09 00 80 00' })
  platform.storage.set('avData', '{}')
  expect(await list()).toStrictEqual([{ index: 0, status: 'filled', friendlyName: 'A', guid: 'avData' }])
  await connection.takeTicket(ticket => connection.removePairedDevice(ticket, 'avData'))
  expect(platform.storage.get('avData')).toBe('{}')
})

test('a phone that has got the slot of another one since is not removed in its place', async () => {
  module.answer(slots(phones))
  await list()
  // Slot 5 now belongs to G6, while the kept list still says G5. Removing by the remembered slot
  // would throw out the wrong phone.
  module.answer(slots({ ...phones, 5: '01 02 44 47 36' }))
  module.received = []
  const paired = await connection.takeTicket(ticket => connection.removePairedDevice(ticket, 'G5'))
  expect(paired.map(({ guid }) => guid)).toEqual(['G2', 'G6', 'G8'])
  // Messages that begin with "02: 00" are writes, and none may have gone out.
  expect(module.received.filter(message => message.startsWith('02: 00'))).toEqual([])
})
