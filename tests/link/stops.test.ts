/*
 * Drives a whole panel against a simulated coach and checks which CAN frames reach the module,
 * above all that whatever a finger has set moving gets its stop. `aReadyCoach` waits until the
 * panel has gone quiet and returns `sent`, which reads the frames that have arrived since then.
 * `press` begins a touch, `lift` ends it and `pass` moves the clock. Losses are staged through the
 * module's reach and its links. The tests with OUT and HALT concern movements that the module
 * repeats by itself, where a lost stop would leave a slide moving.
 */
import { expect, test, vi } from 'vitest'
import { press } from '../finger'
import { aSimulatedCoach, eventually } from '../simulator/aSimulatedCoach'

type ReadyCoach = Awaited<ReturnType<typeof aReadyCoach>>

/** What a finger that rests on the key of the front ceiling light does to it, once a second and when it leaves. */
const DIMS = '1FEDB 01 FF C8 15 FF 00 FF FF'
/**
 * Differs from DIMS in the fourth data byte alone, 04 in place of 15.
 */
const STOPS = '1FEDB 01 FF C8 04 FF 00 FF FF'

/** A panel that has put everything on the coach's bus that it wanted after connecting, as `sent` shows since then. */
async function aReadyCoach() {
  const simulated = aSimulatedCoach()
  const { panel, module } = simulated
  await eventually(() => expect(panel.SocketSvc.configDataReady).toBe(true))
  // The panel still sends after its configuration is ready. Without these ten seconds that traffic
  // would turn up in `sent` and upset the exact lists below.
  await pass(10)
  const before = module.commands.length
  return { ...simulated, sent: () => module.commands.slice(before) }
}

/**
 * The async variant also lets promises run between the timers, which a chain of write, answer and
 * next write needs.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(1000 * seconds)

test.each<[string, (coach: ReadyCoach) => void]>([
  ['the list of the phones', ({ panel }) => panel.SocketSvc.emit('getPairedDevices')],
  ['the state of the coach', ({ panel }) => panel.SocketSvc.requestCurrentState()],
  ['a file', ({ panel }) => panel.SocketSvc.requestConfig(vi.fn(), vi.fn())],
])('a key stops what it moves while the module does not answer a request for %s', async (_, ask) => {
  const coach = await aReadyCoach()
  // The module has to fall silent before the request goes out, so that the request is still open
  // when the key is pressed.
  coach.module.ignore()
  ask(coach)
  const finger = press(coach.panel, 'frontCeilingLight')
  // One dim frame leaves within 1.5 s. The stop then gets just 10 ms, so it cannot be queued
  // behind the open request.
  await pass(1.5)
  finger.lift()
  await pass(0.01)
  expect(coach.sent()).toEqual([DIMS, STOPS])
})

test('a touch goes out at once while the panel asks for the hundred variables of a coach, and for more', async () => {
  const { panel, sent } = await aReadyCoach()
  const { ble } = panel.platform
  const write = ble.write
  // Each write starts 30 ms late, so that the frames pile up in the panel.
  ble.write = (...question) => void setTimeout(() => write(...question), 30)
  panel.configLoaderSvc.variables = Object.fromEntries(
    Array.from({ length: 100 }, (_, i) => [i, { refName: `variable${i}` }]),
  )
  panel.configLoaderSvc.requestCvs()
  const more = Array.from({ length: 10 }, () => ['0x18EAFF00', 0, 0, 0, 0, 0, 0, 0, 0])
  for (let i = 0; i < 3; i++) panel.SocketSvc.sendOneByOne(more)
  // Half a second is enough for about 16 writes in a row (500 / 30), so most of the frames still
  // wait when the key is touched.
  await pass(0.5)
  const before = sent().length
  panel.dgnSvc.configCan('frontCeilingLight', 'pressRelease')
  await pass(5)
  // At most one frame may go ahead of the touch: the one that was already on its way.
  expect(sent().findIndex(command => command.startsWith('1FEDB')) - before).toBeLessThan(2)
  // The exact total shows that letting the touch go first neither drops nor doubles a frame.
  expect(sent()).toHaveLength(133)
})

test('unpairing stops what a finger moves and finishes a command, and only then lets the module go', async () => {
  const { panel, module, sent } = await aReadyCoach()
  // Due after 5 s, but expected about 2.5 s from here: unpairing sends a waiting command early.
  panel.dgnSvc.canDelay(['can,0x19FEDB00,0x02,0xFF,0x00,0x03,0xFF,0x00,0xFF,0xFF'], 5000)
  press(panel, 'frontCeilingLight')
  await pass(1.5)
  panel.SocketSvc.unPair()
  await pass(1)
  // The module notes the id 0x19FEDB00 as 1FEDB: without its last byte, and of the rest the low 17
  // bits.
  expect(sent()).toEqual([DIMS, STOPS, '1FEDB 02 FF 00 03 FF 00 FF FF'])
  expect([...module.openLinks()]).toEqual([])
})

test('an iPhone that is put away leaves the module as soon as the last stop and pulse have left', async () => {
  const { panel, platform, module, sent } = await aReadyCoach()
  Object.assign(platform.device, { platform: 'ios' })
  panel.dgnSvc.canDelay(['can,0x19FEDB00,0x02,0xFF,0x00,0x03,0xFF,0x00,0xFF,0xFF'], 4000)
  press(panel, 'frontCeilingLight')
  await pass(1.5)
  platform.raise('pause')
  await pass(2)
  // At 3.5 s the stop is out, though no finger was lifted, and the link stays open for the pulse
  // that is due at 4 s.
  expect([sent(), [...module.openLinks()].length]).toEqual([[DIMS, STOPS], 1])
  await pass(2)
  // At 5.5 s the pulse has left too, and nothing holds the link any longer.
  expect([sent().slice(2), [...module.openLinks()].length]).toEqual([['1FEDB 02 FF 00 03 FF 00 FF FF'], 0])
})

test('an iPhone that is put away while its link is lost waits for the next one to send a stop', async () => {
  const { panel, platform, module, sent } = await aReadyCoach()
  Object.assign(platform.device, { platform: 'ios' })
  press(panel, 'frontCeilingLight')
  await pass(1.5)
  // The reach goes before the 'pause', so the stop has no link to leave by and has to be kept for
  // the next one.
  module.setReach(false)
  platform.raise('pause')
  await pass(2)
  module.setReach(true)
  await eventually(() => expect(sent().filter(command => command.startsWith('1FEDB'))).toEqual([DIMS, STOPS]))
  await pass(2)
  expect([...module.openLinks()]).toEqual([])
})

const lost = ({ module }: ReadyCoach) => module.setReach(false)
/** The phone takes some seconds to notice. */
const silentlyLost = ({ module }: ReadyCoach) => {
  // Only the flag changes, so the phone still believes in its link and writes the stop to a module
  // that no longer hears it.
  module.isInReach = false
}

// The number is how many seconds the module stays away, the last list what it gets of 1FEDB on its
// return. 121 s lies just beyond the two minutes after which a stop is dropped.
test.each<[string, string, (coach: ReadyCoach) => void, number, string[]]>([
  ['the stop of a held key goes out first', 'frontCeilingLight', lost, 20, [STOPS]],
  ['a stop on its way when the link died goes out first', 'frontCeilingLight', silentlyLost, 20, [STOPS]],
  ['a stop that is two minutes old is forgotten', 'frontCeilingLight', lost, 121, []],
  ['what a finger would have switched on leaving stays as it is', 'waterPump', lost, 20, []],
])('when the module is back, %s', async (_, key, lose, seconds, expected) => {
  const coach = await aReadyCoach()
  const { panel, module, sent } = coach
  const finger = press(panel, key)
  await pass(1.5)
  const before = sent().length
  lose(coach)
  finger.lift()
  await pass(seconds)
  expect(sent()).toHaveLength(before)
  module.setReach(true)
  // An old phone takes a while until it tries again.
  await pass(30)
  expect(panel.SocketSvc.isReady()).toBe(true)
  const after = sent().slice(before)
  expect(after.filter(command => command.startsWith('1FEDB'))).toEqual(expected)
  // `indexOf` gives 0 where the stop is expected, so no other frame may precede it, and -1 on both
  // sides where it is not.
  expect(after.indexOf(STOPS)).toBe(expected.indexOf(STOPS))
})

test('a stop on its way when the link is lost goes out over the next one, which comes at once', async () => {
  const { panel, module, sent } = await aReadyCoach()
  const finger = press(panel, 'frontCeilingLight')
  await pass(1.5)
  module.isInReach = false
  // The module is deaf just while the finger leaves. By the time `dropLink` ends the link it is in
  // reach again, so the panel can reconnect without a long wait.
  finger.lift()
  module.isInReach = true
  module.dropLink()
  await pass(5)
  expect(sent().filter(command => command.startsWith('1FEDB'))).toEqual([DIMS, STOPS])
})

test('a bolt whose pulse is cut off by a lost link gets no power late, and is left without any', async () => {
  const { panel, module, sent } = await aReadyCoach()
  const [off, on] = ['0x00,0x03', '0xC8,0x01'].map(state => `can,0x19FEDB00,0x02,0xFF,${state},0xFF,0x00,0xFF,0xFF`)
  panel.dgnSvc.canDelay([off, on, off], 400)
  // The first `off` leaves after 400 ms, and the link is lost before `on` has its turn.
  await pass(0.5)
  module.setReach(false)
  await pass(10)
  module.setReach(true)
  await pass(30)
  const arrived = sent().filter(command => command.startsWith('1FEDB'))
  // `on` is dropped once its moment has passed, while the last `off` is kept for the next link.
  expect(arrived).toEqual(Array(2).fill('1FEDB 02 FF 00 03 FF 00 FF FF'))
})

// What the module repeats by itself while a finger holds a key

const command = (data: string) => ['can', '0x19FFBC00', ...data.split(' ').map(byte => `0x${byte}`)]
const [OUT, HALT] = ['01 FF C8 15 FF 00 FF FF', '01 FF 00 04 FF 00 FF FF']

test('a slide that is let go before the module has begun does not move', async () => {
  const { panel, sent } = await aReadyCoach()
  // Not awaited, because the stop has to arrive while the start is still under way. The start then
  // rejects and OUT never leaves.
  const started = panel.bleSocketSvc.bleStartHoldMessage(command(OUT), 0x180, 0, 100)
  panel.bleSocketSvc.bleStopHoldMessage(command(HALT), 0x180, 0)
  await expect(started).rejects.toBe('Stopped')
  await pass(5)
  expect(sent()).toEqual([`1FFBC ${HALT}`])
})

test('a module that has missed the stop of a slide is told again', async () => {
  const { panel, module, sent } = await aReadyCoach()
  await panel.bleSocketSvc.bleStartHoldMessage(command(OUT), 0x180, 0, 1000)
  await pass(0.5)
  // The first stop meets a deaf module, so the HALT in the list comes from a later try. A single
  // OUT shows that the slide was not moved again in between.
  module.ignore()
  panel.bleSocketSvc.bleStopHoldMessage(command(HALT), 0x180, 0)
  await pass(5)
  expect(sent().filter(frame => frame.startsWith('1FFBC'))).toEqual([`1FFBC ${OUT}`, `1FFBC ${HALT}`])
})

test.each([
  ['through the relay server', 'remote'],
  ['over the link that has come back meanwhile', 'local'],
] as const)('a slide that the module goes on moving gets its stop %s', async (_, link) => {
  const { panel, module, sent } = await aReadyCoach()
  await panel.bleSocketSvc.bleStartHoldMessage(command(OUT), 0x180, 0, 500)
  await pass(0.5)
  module.setReach(false)
  // Asked for while the module is out of reach, so the stop has to be held until one of the two
  // ways is open.
  panel.bleSocketSvc.bleStopHoldMessage(command(HALT), 0x180, 0)
  panel.SocketSvc.setActiveSocket('remote')
  await pass(1)
  module.setReach(true)
  panel.SocketSvc.setActiveSocket(link)
  await pass(10)
  // The module may have repeated OUT by itself meanwhile, so only the last frame counts.
  expect(sent().findLast(frame => frame.startsWith('1FFBC'))).toBe(`1FFBC ${HALT}`)
})

test('a slide whose phone was lost gets its stop when that is back', async () => {
  const { panel, module, sent } = await aReadyCoach()
  await panel.bleSocketSvc.bleStartHoldMessage(command(OUT), 0x180, 0, 1000)
  await pass(0.5)
  module.dropLink()
  panel.bleSocketSvc.bleStopHoldMessage(command(HALT), 0x180, 0)
  await pass(10)
  expect(panel.SocketSvc.isReady()).toBe(true)
  // Newest first: HALT has to be the last frame and to occur once. The set leaves open how often
  // OUT was repeated before it.
  const [first, ...others] = sent()
    .filter(frame => frame.startsWith('1FFBC'))
    .reverse()
  expect(first).toBe(`1FFBC ${HALT}`)
  expect(new Set(others)).toEqual(new Set([`1FFBC ${OUT}`]))
})

test('a phone that locks the module is heard of over the relay server too, and forgotten with the connection', async () => {
  const { panel, module, relay } = await aReadyCoach()
  panel.SocketSvc.setActiveSocket('remote')
  await pass(5)
  const taken = [panel.SocketSvc.takesCommands]
  module.files.takeLock(1)
  await pass(1)
  taken.push(panel.SocketSvc.takesCommands)
  relay.setReach(false)
  // The lock is released while the relay is away, so the panel cannot hear of it and has to forget
  // the lock along with the connection.
  module.files.releaseLock()
  relay.setReach(true)
  await pass(20)
  expect([...taken, panel.SocketSvc.takesCommands]).toEqual([true, false, true])
})
