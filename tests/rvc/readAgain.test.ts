import { expect, test, vi } from 'vitest'
import { aDocument } from '../coach'
import { withVariables } from '../state/withVariables'

/** Which light is on output 12 depends on an option that the coach tells. */
const document = {
  tanks: { fresh: {} },
  circuits: {
    dcLoad: {
      circuits: {
        '12a': { refName: 'porch', type: 'light' },
        '12b': { refName: 'step', type: 'light' },
        13: { refName: 'ceiling', type: 'light' },
      },
    },
  },
}

function aHeardCoach() {
  const coach = withVariables({ hasPorch: { type: 'opts', system: 'porch' } }, {}, document)
  const { RootState, configLoaderSvc, tankSvc } = coach
  return Object.assign(coach, {
    light: (name: string) => RootState.circuits[name]?.state,
    level: () => tankSvc.tanks.fresh.value,
    applyAgain() {
      configLoaderSvc.populateData({ data: aDocument(document) })
      // It is read again in a moment.
      vi.advanceTimersByTime(200)
    },
  })
}

const FULL = [0, 100, 100]

test('what a variable chooses shows what the coach told before, without being asked', () => {
  const { SocketSvc, light, receive, report } = aHeardCoach()
  const ask = vi.spyOn(SocketSvc, 'requestCurrentState')
  for (const level of [0, 200]) receive('1FFBD', [12, 0, level])
  expect([light('step'), light('porch')]).toEqual([true, undefined])
  report('hasPorch', 1)
  vi.advanceTimersByTime(200)
  expect(light('porch')).toBe(true)
  expect(ask).not.toHaveBeenCalled()
})

test('a configuration that is applied again shows what this coach told before, and never what another one did', () => {
  const { applyAgain, bleSocketSvc, level, receive } = aHeardCoach()
  receive('1FFB7', FULL)
  applyAgain()
  expect(level()).toBe(100)

  Object.assign(bleSocketSvc, { isConnected: false, isAuthenticated: false, isSynced: false })
  applyAgain()
  expect(level()).not.toBe(100)
  Object.assign(bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true })
  bleSocketSvc.listeners.raise('open')
  applyAgain()
  expect(level()).not.toBe(100)
})

test('what was heard last counts, over whichever link it came', () => {
  const { applyAgain, bleSocketSvc, level, receive, webSocketSvc } = aHeardCoach()
  receive('1FFB7', FULL)
  webSocketSvc.canPrep = bleSocketSvc.canPrep
  webSocketSvc.handleCanRx([{ DGN: '1FFB7', SA: 0x80, data: [0, 50, 100, 255, 255, 255, 255, 255] }])
  applyAgain()
  expect(level()).toBe(50)
})

test('what came while nothing was read is read afterwards', () => {
  const { RootState, SocketSvc, level, receive } = aHeardCoach()
  const ask = vi.spyOn(SocketSvc, 'requestCurrentState')
  RootState.blockCan = true
  receive('1FFB7', FULL)
  expect(level()).not.toBe(100)
  RootState.blockCan = false
  receive('1FEDA', [1])
  expect(level()).toBe(100)
  expect(ask).not.toHaveBeenCalled()
})

test('what the owner has chosen since stays, until the coach says something new', () => {
  const { RootState, choices, light, receive, report } = aHeardCoach()
  for (const output of [12, 13]) receive('1FFBD', [output, 0, 200])
  choices.choose(RootState.circuits.ceiling, { state: false })
  vi.advanceTimersByTime(10_000)
  report('hasPorch', 1)
  vi.advanceTimersByTime(200)
  expect([light('ceiling'), light('porch')]).toEqual([false, true])
  receive('1FFBD', [13, 0, 200])
  expect(light('ceiling')).toBe(true)
})

test('a module that has fallen silent does not come back with what it told before', () => {
  const { dgnSvc, receive, report } = aHeardCoach()
  const isThere = () => dgnSvc.deviceList?.devices[0x0a] !== undefined
  const tell = () => receive('1FED8', [0x25, 0x01, 7, 0x25, 9, 0x25, 0x01, 0x02], 0x0a)
  tell()
  vi.advanceTimersByTime(60_000)
  tell()
  const found = [60_000, 70_000].map((ms, i) => {
    vi.advanceTimersByTime(ms)
    report('hasPorch', 1 - i)
    vi.advanceTimersByTime(200)
    receive('1FECA', [0, 0, 0, 0, 0])
    return isThere()
  })
  expect(found).toEqual([true, false])
  report('hasPorch', 1)
  vi.advanceTimersByTime(200)
  expect(isThere()).toBe(false)
})
