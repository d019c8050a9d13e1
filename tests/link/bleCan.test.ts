/*
 * Follows CAN frames over a ready Bluetooth link in both directions. Outgoing ones, sent singly or
 * repeated by the module while a key is held, are checked in module.asked, which logs each request
 * as text with its arguments. Incoming ones start as a canRx event, pass link.canPrep where the
 * module shortens frames, and end in SocketSvc.processCANImpl. Locks are played by setting
 * writeLocked on the connection and telling the event, since the two have different effects.
 */
import { expect, test, vi } from 'vitest'
import { prepCanIn } from '../../classes/Filter/prepCanIn'
import type { Purpose } from '../../common/can'
import { settle } from '../settle'
import { aReadyPanel } from './aModule'

/**
 * ext marks the 29-bit identifiers of extended CAN frames.
 */
const frame = (id: string, ...data: string[]) => ({ id, ext: true as const, data })
const ceilingOn = frame('0x19FEDB00', '0x01', '0xFF', '0xC8', '0x05', '0xFF', '0x00', '0xFF', '0xFF')
const ceilingOff = frame('0x19FEDB00', '0x01', '0xFF', '0x00', '0x03', '0xFF', '0x00', '0xFF', '0xFF')

test('frames go out in their order, whatever the module is being asked', async () => {
  const { link, module } = await aReadyPanel()
  // Occupies the link's queue for 1000 ms. The frames must overtake this job and still keep their
  // own order.
  link.inTurn(() => new Promise(done => setTimeout(done, 1000)))
  link.sendCAN(ceilingOn)
  link.sendCAN(ceilingOff)
  await settle()
  expect(module.asked).toEqual([ceilingOn, ceilingOff].map(frame => `sendCAN ${JSON.stringify(frame)}`))
})

test('bytes of a command are numbers or hex', async () => {
  const { link, module } = await aReadyPanel()
  // Numbers turn into two hex digits, so 15 becomes 0x0f. Texts are already hex: they are filled
  // up to two digits and keep their case, so 'A' becomes 0x0A and not 0x0a.
  link.delayedCAN({
    canID: '0x19FED900',
    byte0: 255,
    byte1: 129,
    byte2: 21,
    byte3: 15,
    byte4: 3,
    byte5: 'ff',
    byte6: 'A',
    byte7: 234,
  })
  await settle()
  const sent = frame('0x19FED900', '0xff', '0x81', '0x15', '0x0f', '0x03', '0xff', '0x0A', '0xea')
  expect(module.asked).toEqual([`sendCAN ${JSON.stringify({ id: sent.id, ext: true, data: sent.data })}`])
})

test.each<[string, string, (panel: Awaited<ReturnType<typeof aReadyPanel>>) => void]>([
  ['before the link is ready', 'No connection to VARDANE', ({ link }) => Object.assign(link, { isSynced: false })],
  [
    'while a phone writes to the module',
    'Cannot send CAN while write locked',
    ({ module }) => Object.assign(module.connection, { writeLocked: true }),
  ],
  ['once the link is closed', 'No connection to VARDANE', ({ link }) => link.setActive(false)],
])('a frame %s is dropped for good', async (_, reason, given) => {
  const panel = await aReadyPanel()
  given(panel)
  await expect(panel.link.sendCAN(ceilingOn)).rejects.toBe(reason)
  // Lifts the obstacles and waits 10 s, in which a frame that had been queued instead of dropped
  // would show up.
  panel.link.isSynced = true
  panel.module.connection.writeLocked = false
  await vi.advanceTimersByTimeAsync(10_000)
  expect(panel.module.asked.join()).not.toContain('sendCAN')
})

test('a lock stops what a finger keeps moving, and nothing moves until it is released', async () => {
  const { SocketSvc, module, gestures } = await aReadyPanel()
  const send = ({ id, data }: typeof ceilingOn, purpose?: Purpose) => SocketSvc.sendCAN([id, ...data], purpose)
  // Stands in for the real end of a hold. It shows both that the lock calls it and that a frame
  // with the purpose 'end' still gets out.
  vi.spyOn(gestures, 'endHold').mockImplementation(() => send(ceilingOff, 'end'))
  // The flag makes the link refuse ordinary frames; the event makes the panel end the hold. That
  // is why ceilingOn is missing from the log below, while ceilingOff is there.
  module.connection.writeLocked = true
  module.connection.tell('writeLocked', { lockType: null })
  send(ceilingOn)
  await settle()
  expect(module.asked).toEqual([`sendCAN ${JSON.stringify(ceilingOff)}`])
})

test('a lock neither keeps back nor hurries the delayed end of a command', async () => {
  const { module, dgnSvc } = await aReadyPanel()
  // Due at 5000 ms. The lock set right afterwards must neither bring the frame forward nor stop
  // it: nothing at 4999 ms, the frame 1 ms later.
  dgnSvc.canDelay([`can,${[ceilingOff.id, ...ceilingOff.data].join()}`], 5000)
  module.connection.writeLocked = true
  module.connection.tell('writeLocked', { lockType: null })
  const sent = () => module.asked.filter(request => request.startsWith('sendCAN'))
  await vi.advanceTimersByTimeAsync(4999)
  expect(sent()).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(sent()).toEqual([`sendCAN ${JSON.stringify(ceilingOff)}`])
})

// What the module repeats while a finger holds a key

const slideOut = 'can,0x19FFBC00,0x01,0x02,0x03,0x04,0x05,0x06,0x07,0x08'.split(',')
/**
 * The identifier 0x19FFBC00 travels without its last byte and with the lowest byte first: bc, ff,
 * 19. The eight data bytes follow.
 */
const identifierAndData = [0xbc, 0xff, 0x19, 1, 2, 3, 4, 5, 6, 7, 8]

test('a held key starts, continues and stops a frame', async () => {
  const { link, module } = await aReadyPanel()
  module.answers.startIntervalMessage = () => Uint8Array.of(1)
  await expect(link.bleStartHoldMessage(slideOut, 0x180, 0, 100)).resolves.toEqual(Uint8Array.of(1))
  await link.bleContinueHoldMessage(0x180, 0)
  await link.bleStopHoldMessage(slideOut, 0x180, 0)
  await link.bleStopHoldMessageArray([slideOut, slideOut], 0x181, 1)
  // 384 and 385 are 0x180 and 0x181. The second byte tells the operation: 1 starts, 2 continues, 5
  // stops. The interval 100 goes as two bytes, low one first, and so does 2000, as d0 07.
  expect(module.asked).toEqual([
    'getParamater 384',
    `startIntervalMessage 384 ${JSON.stringify([1, 1, 100, 0, 0xd0, 7, ...identifierAndData])}`,
    'continueIntervalMessage 384 [1,2]',
    `stopIntervalMessage 384 ${JSON.stringify([1, 5, 1, ...identifierAndData])}`,
    `stopIntervalMessage 385 ${JSON.stringify([2, 5, 2, ...identifierAndData, ...identifierAndData])}`,
  ])
})

test('a module that cannot repeat frames is not even asked', async () => {
  const { link, module } = await aReadyPanel({ type: 'connectionTypeLegacy' })
  await expect(link.bleStartHoldMessage(slideOut, 0x180, 0, 100)).rejects.toBe('The module cannot repeat frames')
  // Not even the getParamater request that otherwise precedes a start.
  expect(module.asked).toEqual([])
})

test('a key whose frame cannot be repeated learns why', async () => {
  const { link, module } = await aReadyPanel()
  module.refuse('getParamater', 'Timeout')
  await expect(link.bleStartHoldMessage(slideOut, 0x180, 0, 100)).rejects.toBe('Timeout')
  // The failed first request ends the attempt: its reason reaches the caller, and
  // startIntervalMessage is never sent.
  expect(module.asked).toEqual(['getParamater 384'])
  module.connection.drop()
  await expect(link.bleContinueHoldMessage(0x180, 0)).rejects.toBe('Disconnected')
})

// What comes from the bus

const masked = () => [{ DGN: '1FEDA', SA: 0x80, data: [0x12, 0x34] }]
/**
 * Mask 0x05 has bits 0 and 2 set, so the two bytes that travelled belong in places 0 and 2. The
 * six that were left out come back as 0xff.
 */
const whole = [{ DGN: '1FEDA', SA: 0x80, data: [0x12, 0xff, 0x34, 0xff, 0xff, 0xff, 0xff, 0xff] }]

test.each([
  ['get back the bytes that were left out', true, true, [whole]],
  ['cannot be read before the filter is known', true, false, []],
  ['come whole from an older module', false, false, [masked()]],
])('frames %s', async (_, masks, known, received) => {
  const { link, module, SocketSvc } = await aReadyPanel()
  module.connection.isFilterCanMasksSupported = masks
  // Without canPrep nobody knows where the bytes of a shortened frame belong, so it is dropped. A
  // module that does not shorten needs no filter, and its frames pass unchanged.
  link.canPrep = known ? new prepCanIn({ '1FEDA': 0x05 }) : undefined
  module.connection.tell('canRx', masked())
  expect(vi.mocked(SocketSvc.processCANImpl).mock.calls).toEqual(received.map(frames => [frames]))
})
