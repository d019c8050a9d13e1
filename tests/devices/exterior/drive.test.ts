import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'

const command = (number: number, code: string) => `can,0x19FEDB00,0x0${number},0xFF,0xC8,0x${code},0xFF,0x00,0xFF,0xFF`
const sent = (number: number, code: string) => `19FEDB00 0${number} FF C8 ${code} FF 00 FF FF`
const drives = (number: number) => ({
  press: [command(number, 'A0')],
  hold: [command(number, 'A1')],
  pressRelease: [command(number, 'B0')],
  holdRelease: [command(number, 'B1')],
})
const [PRESS, HOLD, TAP_END, STOP] = ['A0', 'A1', 'B0', 'B1'].map(code => sent(3, code))

/** A coach whose only slide moves while the ignition is off. */
function withSlide(fields: object = {}, document: object = {}) {
  const coach = aCoach({
    circuits: {
      dcDim: {
        circuits: {
          3: { refName: 'sofaExtend', type: 'slide', name: 'Sofa Extend', lockOut: true, ...drives(3), ...fields },
          4: { refName: 'sofaRetract', type: 'slide', name: 'Sofa Retract', ...drives(4) },
        },
      },
    },
    warningMessages: {
      slide: { type: 'slide', message: 'lockedByIgnition', condition: { ignitionSwitchStatus: false } },
    },
    ...document,
  })
  const { exteriorCtrl } = coach
  const ignition = (on: number) => coach.receive('1FFF4', [0, 255, 255, 255, 255, 0xfc | on, 255, 255])
  ignition(0)
  coach.exteriorSvc.exteriorPage = 'slide'
  const key = () => exteriorCtrl.machineryTouch(exteriorCtrl.machineryKey('slide', 'sofaExtend'))
  return Object.assign(coach, { ignition, finger: () => touchKey(coach, key()) })
}

const pass = (ms: number) => vi.advanceTimersByTime(ms)

test('a slide moves while a finger holds its key, and its last word is the stop', () => {
  const { finger, sent } = withSlide()
  const held = finger()
  pass(1100)
  held.lift()
  pass(5000)
  expect(sent).toEqual([PRESS, HOLD, HOLD, STOP])
  sent.length = 0
  finger().lift()
  expect(sent).toEqual([PRESS, TAP_END])
})

test('an interlock that closes stops the slide at once, and the finger has to come down anew', () => {
  const { finger, ignition, sent } = withSlide()
  const held = finger()
  pass(600)
  ignition(1)
  expect(sent).toEqual([PRESS, HOLD, STOP])
  ignition(0)
  pass(2000)
  held.lift()
  expect(sent).toHaveLength(3)
  finger().lift()
  expect(sent).toHaveLength(5)
})

test.each<[string, (coach: ReturnType<typeof withSlide>) => void]>([
  ['the ignition is on', ({ ignition }) => ignition(1)],
  ['its output is locked', ({ receive }) => receive('1FEDA', [3, 0, 0, 253])],
  ['the link is not in sync', ({ bleSocketSvc }) => Object.assign(bleSocketSvc, { isSynced: false })],
  ['another configuration is being applied', ({ RootState }) => Object.assign(RootState, { blockCan: true })],
  ['nobody sees it', ({ SocketSvc }) => Object.assign(SocketSvc, { activeSocket: () => 'remote' })],
])('a slide does not start while %s', (_, change) => {
  const slide = withSlide()
  change(slide)
  const held = slide.finger()
  pass(1200)
  held.lift()
  expect(slide.sent).toEqual([])
})

test('a lost link ends the touch, and the slide stays where it is when the link is back', () => {
  const { bleSocketSvc, finger, RootState, sent } = withSlide()
  const held = finger()
  pass(600)
  sent.length = 0
  Object.assign(bleSocketSvc, { isSynced: false })
  RootState.apply()
  expect(sent).toEqual([STOP])
  Object.assign(bleSocketSvc, { isSynced: true })
  pass(3000)
  held.lift()
  expect(sent).toEqual([STOP])
})

test('the owner acknowledges the text of the slides before the first movement', () => {
  const { exteriorCtrl, finger, navSvc, sent } = withSlide(
    {},
    { acknowledgementMessages: { slide: 'Mind the chairs.' } },
  )
  navSvc.changeScreen('exterior')
  finger().lift()
  expect([navSvc.currentScreen, sent]).toEqual(['acknowledgement', []])
  exteriorCtrl.acknowledge()
  expect(navSvc.currentScreen).toBe('exterior')
  finger().lift()
  expect(sent).toEqual([PRESS, TAP_END])
})

// Commands that leave later than their touch

const groups = (delay: number, code: string) => ({ first: { delay, message: [command(3, code)] } })

test.each([
  ['a start that waits goes out just before the stop', { press: groups(1000, 'A0') }, [PRESS, TAP_END]],
  ['a stop that waits stays a stop', { pressRelease: groups(500, 'B0') }, [PRESS, TAP_END]],
  ['without a stop, a part that waits keeps its time', { press: groups(1000, 'A0'), pressRelease: undefined }, [PRESS]],
])('%s', (_, lists, expected) => {
  const { finger, sent, bleSocketSvc } = withSlide(lists)
  finger().lift()
  // A lock of the module holds back what begins something, and nothing else.
  Object.assign(bleSocketSvc, { connection: { ...bleSocketSvc.connection, writeLocked: _.includes('stays') } })
  pass(2000)
  expect(sent).toEqual(expected)
})

test('leaving the app stops a slide whose start still waits', () => {
  const { finger, SocketSvc, sent } = withSlide({ press: groups(1000, 'A0') })
  finger()
  pass(400)
  SocketSvc.finishCommands()
  pass(2000)
  expect(sent).toEqual([PRESS, TAP_END])
})
