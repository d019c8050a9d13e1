/*
 * Checks how CAN frames travel over the relay server in both directions. Outgoing commands and
 * indicators wait in line and leave at a fixed pace, unless the link is about to be left, when all
 * that waits goes out at once. Incoming frames are examined one by one before they reach
 * processCANImpl, which is watched as a spy. The first data byte serves as a serial number, so
 * that the order of departure can be read from what the relay server heard.
 */
import { expect, test, vi } from 'vitest'
import { settle } from '../settle'
import { aRemotePanel } from './aRelay'

/**
 * The id comes first, followed by eight data bytes. Numbers are fine here; they become two-digit
 * hex strings on their way out, so 5 leaves as 0x05.
 */
const command = (byte: number) => ['0x19FEDB00', byte, 0xff, 0xc8, 5, 0xff, 0, 0xff, 0xff]
const indicator = (byte: number) => ({
  canID: '0x19FED900',
  byte0: byte,
  byte1: 0,
  byte2: 0,
  byte3: 0,
  byte4: 0,
  byte5: 0,
  byte6: 0,
  byte7: 0,
})

/** Whose relay server has let it in, and has had a while to rest. */
async function aConnectedPanel() {
  const panel = await aRemotePanel()
  const { relay } = panel
  await relay.accepts()
  await vi.advanceTimersByTimeAsync(5000)
  // Throws away what was said during pairing, so that the tests see their own traffic alone.
  relay.heard()
  /** The first bytes of the frames that have left since the last call. */
  const left = () =>
    relay.heard().flatMap(([event, { data }]) => (event === 'canMessage' ? Number((data as string[])[0]) : []))
  return Object.assign(panel, { left })
}

test('commands leave one by one, and the owner waits while there are many', async () => {
  const { RootState, SocketSvc, relay, left } = await aConnectedPanel()
  for (let i = 0; i < 25; i++) SocketSvc.sendCAN(command(i))
  // The first command leaves after 50 ms and not at once, and the others follow 50 ms apart, so
  // the remaining 24 take 1200 ms.
  await vi.advanceTimersByTimeAsync(49)
  expect(left()).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(relay.heard()).toEqual([
    ['canMessage', { id: '0x19FEDB00', data: ['0x00', '0xff', '0xc8', '0x05', '0xff', '0x00', '0xff', '0xff'] }],
  ])
  // One command has left and 24 are waiting, which is enough to cover the screen.
  expect(RootState.fullScreenLoadingPage).toBe(true)
  await vi.advanceTimersByTimeAsync(24 * 50)
  expect(left()).toEqual(Array.from({ length: 24 }, (_, i) => i + 1))
  await vi.advanceTimersByTimeAsync(1000)
  expect(RootState.fullScreenLoadingPage).toBe(false)
})

test('what is no frame is dropped, and costs the frames beside it nothing', async () => {
  const { SocketSvc, link, relay } = await aConnectedPanel()
  // It sends whole frames.
  link.stmVersion = '0.36'
  const frame = { DGN: '1FEDA', SA: 0x80, data: [3, 255, 200, 252, 0, 0, 0, 0] }
  // Each entry breaks one thing: no object at all, a DGN that is no text, a source address that is
  // no number, a data entry that is no number, and a value above 255.
  const strays = [
    null,
    { ...frame, DGN: 7 },
    { ...frame, SA: '80,0x01' },
    { ...frame, data: ['__proto__', 255] },
    { ...frame, data: [3, 256] },
  ]
  vi.mocked(SocketSvc.processCANImpl).mockClear()
  relay.says('canMessage', [...strays, frame])
  expect(SocketSvc.processCANImpl).toHaveBeenCalledExactlyOnceWith([frame])
})

test('a byte that the module has left out says nothing, and support sees it so', async () => {
  const { SocketSvc, link, relay, remoteHelp } = await aConnectedPanel()
  link.stmVersion = '0.36'
  remoteHelp.remoteHelpOn = true
  vi.mocked(SocketSvc.processCANImpl).mockClear()
  const after = { DGN: '1FEDA', SA: 0x80, data: [3, 255, 200, 252, 0, 0, 0, 0] }
  relay.says('canMessage', [{ DGN: '1FFFD', SA: null, data: [1, null, 40, 1, null, null, null, null] }, after])
  // A missing byte becomes 255, which the log shows as FF, and a missing source address becomes
  // undefined. The numbers are decimal but the log is hex, so 40 appears as 28.
  const whole = { DGN: '1FFFD', SA: undefined, data: [1, 255, 40, 1, 255, 255, 255, 255] }
  expect(SocketSvc.processCANImpl).toHaveBeenCalledExactlyOnceWith([whole, after])
  expect(console.debug).toHaveBeenCalledWith('1FFFD::01 FF 28 01 FF FF FF FF')
})

test('indicators leave more slowly', async () => {
  const { SocketSvc, left } = await aConnectedPanel()
  for (const byte of [1, 2, 3]) SocketSvc.delayedCAN(indicator(byte))
  const seen: number[][] = []
  // The first indicator leaves at 50 ms and the next ones 100 ms apart: nothing has come by 149
  // ms, the second comes at 150 and the third at 250.
  for (const ms of [50, 99, 1, 100]) {
    await vi.advanceTimersByTimeAsync(ms)
    seen.push(left())
  }
  expect(seen).toEqual([[1], [], [2], [3]])
})

test('a question leaves after the commands before it', async () => {
  const { SocketSvc, left } = await aConnectedPanel()
  for (const byte of [1, 2, 3]) SocketSvc.sendCAN(command(byte))
  // The indicator joins the same line as the commands, so it cannot overtake them and ask about a
  // state that they are yet to change.
  SocketSvc.delayedCAN(indicator(4))
  await vi.advanceTimersByTimeAsync(300)
  expect(left()).toEqual([1, 2, 3, 4])
})

test.each<[string, (panel: Awaited<ReturnType<typeof aConnectedPanel>>) => void]>([
  ['the local link is chosen', ({ SocketSvc }) => SocketSvc.setActiveSocket('local')],
  ['the app goes to the background', ({ platform }) => platform.raise('pause')],
])('what waits leaves first when %s, and so does the stop of a held key', async (_, happens) => {
  const panel = await aConnectedPanel()
  const { SocketSvc, gestures } = panel
  // The stop of the held key is sent while the link is being left, so it has to be accepted at
  // that moment and still go out behind the two commands that wait.
  vi.spyOn(gestures, 'endHold').mockImplementationOnce(() => SocketSvc.sendCAN(command(3), 'end'))
  SocketSvc.sendCAN(command(1))
  SocketSvc.sendCAN(command(2))
  happens(panel)
  // No time has passed since the commands were given, so all three must have left without waiting
  // for their turn.
  expect(panel.left()).toEqual([1, 2, 3])
})

test('a command that finds no relay server never leaves; only the end of a hold goes out when it is back', async () => {
  const panel = await aConnectedPanel()
  const { SocketSvc, relay, left } = panel
  // Command 1 is still waiting when the connection breaks, command 2 is given without one, and
  // both are lost. The 'end' mark is what lets command 3 wait for the next connection.
  SocketSvc.sendCAN(command(1))
  relay.says('disconnect')
  SocketSvc.sendCAN(command(2))
  SocketSvc.sendCAN(command(3), 'end')
  await settle()
  await relay.accepts()
  await vi.advanceTimersByTimeAsync(5000)
  expect(left()).toEqual([3])
})
