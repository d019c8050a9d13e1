/*
 * Touches sources in the zones of an installation and checks which commands go out, in which order
 * and when. A source reaches its television through other devices, which are turned on first and
 * switched to the right input once they have had their time. The texts of the matrix name the
 * route: the letter is the source (A for dvd, C for sat) and the number the room (1 living, 2
 * bedroom). heard moves the time on and returns what was sent since it was last called, so the
 * order of calls within a test is part of the test.
 */
import { expect, test, vi } from 'vitest'
import type { AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import { aCoach } from '../../coach'
import { anInstallation } from './anInstallation'

test('a source is watched through all devices on its way, each as soon as it is on', async () => {
  const { ctrl, heard, touch, RootState } = anInstallation()
  const configCan = vi.spyOn(ctrl.services.dgnSvc, 'configCan')
  touch('living', 'sat')
  expect(await heard()).toEqual(['tv powerOn', 'matrix powerOn', 'receiver powerOn', 'sat powerOn', 'sat initCommands'])
  expect([RootState.loadMsg, RootState.displayProgressBar]).toEqual(['Power On', true])
  expect(configCan.mock.calls).toEqual([['amplifier', 'on']])
  expect(await heard(100)).toEqual(['tv hdmi1', 'matrix C1'])
  // The receiver needs about six seconds before it takes an input, while the television and the
  // matrix are ready much sooner.
  expect(await heard(5800)).toEqual([])
  expect(await heard(100)).toEqual(['receiver B1'])
  expect(ctrl.remote.living).toMatchObject({ key: 'sat', remoteIR: { 'row4-1': { command: 'sat row4-1' } } })
  touch('living', 'sat')
  // With the devices on, a second touch sends no powerOn and waits for nobody: inputs and
  // initCommands go out together, under another message.
  expect(await heard(1000)).toEqual(['tv hdmi1', 'matrix C1', 'receiver B1', 'sat initCommands'])
  expect(RootState.loadMsg).toBe('Switching Ports')
})

test('what only the source before has used is turned off', async () => {
  const { ctrl, heard, touch } = anInstallation()
  touch('living', 'sat')
  await heard(7000)
  touch('living', 'dvd')
  expect(await heard(499)).toEqual(['tv hdmi1', 'matrix A1', 'receiver B1', 'dvd powerOn', 'dvd initCommands'])
  // The source that was left goes off 500 ms after the touch, hence 499 ms of waiting and then 1.
  // The television, matrix and receiver are shared with dvd and stay on.
  expect(await heard(1)).toEqual(['sat powerOff'])

  touch('bedroom', 'dvd')
  // dvd already runs for the living room, so it gets no powerOn, only its initCommands.
  expect(await heard(7000)).toEqual(['bedTv powerOn', 'matrix A2', 'dvd initCommands', 'bedTv hdmi1'])
  touch('bedroom', 'sat')
  expect(await heard(7000)).toEqual(['bedTv hdmi1', 'matrix C2', 'sat powerOn', 'sat initCommands'])
  // No 'dvd powerOff' was heard as the bedroom left it, because the living room still watches it;
  // just the bedroom is taken from its rooms.
  expect(ctrl.activities.dvd).toMatchObject({ state: true, rooms: ['living'] })
})

test('the television itself stays on as a source comes after it', async () => {
  const { heard, touch } = anInstallation()
  touch('living', 'TV')
  // As a source, the television shows its own reception: it is set to 'TV', the receiver takes its
  // sound from it, and the matrix is not needed.
  expect(await heard(7000)).toEqual(['tv powerOn', 'receiver powerOn', 'tv initCommands', 'tv TV', 'receiver TV'])
  touch('living', 'box')
  // The box is connected to the television directly, by hdmi2. Though the television was the
  // source before, it gets no powerOff, since it is also the screen of the new one.
  expect(await heard(7000)).toEqual(['tv hdmi2', 'receiver TV', 'box powerOn', 'box initCommands'])
})

// The last column is all that may be sent. For example, doNotControlTv leaves out the matrix and
// the receiver along with the television, while a source whose commands cannot be loaded still has
// its whole route turned on and switched.
test.each<[why: string, source: Partial<AvDeviceRecord>, heard: string[]]>([
  ['leaves the television alone', { doNotControlTv: 'Yes' }, ['sat powerOn', 'sat initCommands']],
  [
    'has a television that must not be turned on',
    { turnOnTv: false },
    ['matrix powerOn', 'receiver powerOn', 'sat powerOn', 'sat initCommands', 'matrix C1', 'receiver B1'],
  ],
  ['has only a power key', { displayForPowerToggle: true }, ['sat power']],
  ['is yet to be chosen', { irCodeLocation: 'none.json' }, []],
  [
    'has no commands',
    { irCodeLocation: '../sat.json' },
    ['tv powerOn', 'matrix powerOn', 'receiver powerOn', 'tv hdmi1', 'matrix C1', 'receiver B1'],
  ],
])('a source that %s', async (_, source, commands) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { ctrl, heard, touch } = anInstallation({ sat: source })
  // Watching dvd and turning everything off first puts the devices into a known state, off, so
  // that a missing powerOn is due to the source and not to a device that was on.
  touch('living', 'dvd')
  await heard(7000)
  ctrl.masterPower()
  await heard()
  touch('living', 'sat')
  expect(await heard(7000)).toEqual(commands)
})

test('a zone without a television is switched all the same; input 12 has no command', async () => {
  const { heard, touch } = anInstallation()
  touch('cab', 'sat')
  expect(await heard(200)).toEqual(['hub powerOn', 'sat powerOn', 'sat initCommands'])
  touch('living', 'radio')
  // The pattern matches input commands such as 'matrix C1' but not 'matrix powerOn', which would
  // be allowed.
  expect(await heard(7000)).not.toContainEqual(expect.stringMatching(/^matrix [A-Z]\d/))
})

test('a touch does its work in its own zone, and none where that has changed its mind before the commands came', async () => {
  const { ctrl, heard, touch } = anInstallation()
  touch('living', 'sat')
  // The other zone is chosen before the commands of sat have come; the work must still be done for
  // the living room.
  ctrl.selectZone('bedroom')
  expect(await heard()).toContain('sat powerOn')
  expect(Object.keys(ctrl.remote)).toEqual(['living'])

  touch('living', 'dvd')
  // Both touches happen before any commands have come. The later one wins, so the remote that
  // stays is that of the box.
  touch('living', 'box')
  expect(await heard()).toContain('box powerOn')
  expect(ctrl.remote.living.key).toBe('box')
  touch('living', 'dvd')
  // 'Power' comes while the commands of dvd are still on their way. When they arrive, they must
  // not bring back a remote or an activity.
  ctrl.masterPower()
  await heard(7000)
  expect([ctrl.remote, ctrl.activities]).toEqual([{}, {}])
})

test('a matrix that is still being turned on is switched for both rooms', async () => {
  // The longer delay keeps the matrix from taking an input for 6000 ms, so that all three touches
  // fall into that time.
  const { heard, touch } = anInstallation({}, { matrix: { powerOn: { command: 'matrix powerOn', delay: 6000 } } })
  touch('living', 'dvd')
  await heard(1000)
  touch('bedroom', 'dvd')
  await heard(1000)
  touch('living', 'sat')
  // What waits is kept per room. At 2000 ms C1 replaces the A1 of the living room, while the A2 of
  // the bedroom is left alone; both go out once the matrix is on.
  expect((await heard(5000)).filter(text => text.startsWith('matrix'))).toEqual(['matrix C1', 'matrix A2'])
})

test('a device that is still being turned on gets only the last of its commands', async () => {
  const { ctrl, heard, touch } = anInstallation()
  touch('living', 'sat')
  await heard(1000)
  touch('living', 'box')
  // Up to 5900 ms after the first touch the receiver gets nothing. The input B1 for sat has by
  // then been replaced by that for the box, which is heard alone in the next 200 ms.
  expect(await heard(4900)).not.toContainEqual(expect.stringMatching('receiver'))
  expect(await heard(200)).toEqual(['receiver TV'])
  ctrl.masterPower()
  await heard()
  touch('living', 'sat')
  await heard(1000)
  // Turned off after a second, while the receiver still waits for its input. The seven seconds
  // that follow must bring no input command after the powerOff.
  ctrl.masterPower()
  expect(await heard(7000)).toEqual(['sat powerOff', 'tv powerOff', 'matrix powerOff', 'receiver powerOff'])
})

test('a television that the source before has left dark is turned on', async () => {
  const { heard, touch } = anInstallation({ box: { turnOnTv: false } })
  // The box leaves the television off, so the next source must not take it for granted that the
  // television of a zone in use is on.
  touch('living', 'box')
  await heard(7000)
  touch('living', 'sat')
  expect(await heard()).toContain('tv powerOn')
})

test('a receiver that is to go off once it can is not turned off after it was chosen again', async () => {
  const { av_qv_Svc, ctrl, heard, touch } = anInstallation({ receiver: { doNotControlTv: 'Yes' } })
  Object.assign(av_qv_Svc.zones.living.receiver as object, { receiverAct: true })
  touch('living', 'sat')
  await heard(1000)
  // At this point the receiver is one second into its start, so its powerOff has to wait. Choosing
  // it again a second later must cancel that.
  ctrl.masterPower()
  await heard(1000)
  touch('living', 'receiver')
  expect(await heard(7000)).not.toContain('receiver powerOff')
})

test('no machinery moves with a device but the lift of its television, and that only while it is not locked', () => {
  // The length of the name is the data of the frame, which tells the circuits apart: lamp sends 04
  // and tvLiftUp 08. genStart would send 08 as well, but then there would be a third frame.
  const circuit = (refName: string, more = {}) => ({ refName, on: [`can,0x19FEDB00,${refName.length}`], ...more })
  const { RootState, av_qvCtrl, av_qv_Svc, sent } = aCoach({
    circuits: {
      dcLoad: {
        circuits: {
          1: circuit('lamp'),
          2: circuit('tvLiftUp', { type: 'lift' }),
          3: circuit('tvLiftExt', { type: 'lift' }),
          4: circuit('freshDumpOpen', { type: 'tankManagement' }),
          5: circuit('salonSlideExtend', { type: ['slide', 'homeUtilities'] }),
          6: circuit('mainAwningExt', { type: 'awning' }),
          7: circuit('gateExt', { type: 'machine' }),
          8: circuit('genStart'),
          9: circuit('heater', { setWarning: true }),
          10: circuit('jackLevelExtend'),
        },
      },
    },
  })
  // The television asks for all circuits of the coach at once, so whatever is missing among the
  // frames was held back by the service.
  const on = Object.keys(RootState.circuits)
  av_qv_Svc.takeAvData({ zones: { salon: { tv: { deviceKey: 'tv', circuits: { on } } } } })
  // With the ignition on, tvLiftExt is locked and stays still, whereas tvLiftUp may move.
  RootState.ignitionSwitchStatus = true
  av_qvCtrl.switchCircuits('tv', 'on')
  expect(sent.map(frame => frame.slice(0, 11))).toEqual(['19FEDB00 04', '19FEDB00 08'])
})

test('a device has its time from when the link has sent that it is to turn on, and so has the bar over the screen', async () => {
  const { RootState, bleSocketSvc, heard, touch } = anInstallation()
  // The link takes two seconds to send. The times of the devices count from then on: the receiver,
  // ready after about 6000 ms in the tests before, is switched here between 7900 and 8100 ms.
  vi.spyOn(bleSocketSvc, 'inTurn').mockImplementation(() => new Promise(resolve => setTimeout(resolve, 2000)))
  touch('living', 'sat')
  expect(await heard(2050)).not.toContain('tv hdmi1')
  expect(RootState.displayProgressBar).toBe(true)
  expect(await heard(5850)).toEqual(['tv hdmi1', 'matrix C1'])
  expect(RootState.displayProgressBar).toBe(false)
  expect(await heard(200)).toEqual(['receiver B1'])
})
