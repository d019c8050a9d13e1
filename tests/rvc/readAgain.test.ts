/*
 * Checks that frames a coach has sent are kept and read again whenever something new can make use
 * of them: an option that chooses another circuit, a configuration that is applied again, or a
 * lock that is lifted. Each test lets the coach speak, changes the setting, lets the short delay
 * before the reading pass and looks at the state. The other half of the tests guards the limits:
 * old frames must not override the owner, revive a silent device, cross over to another coach or
 * cause new requests.
 */
import { expect, test, vi } from 'vitest'
import { aCoach, aDocument, type Coach } from '../coach'
import { anAquaHot } from '../devices/heaters/anAquaHot'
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

/**
 * The option hasPorch is a variable that report sets. Until it is told, output 12 belongs to the
 * step light.
 */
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

/**
 * Instance 0, then 100 parts out of 100. A later test sends 50 of 100 and expects 50.
 */
const FULL = [0, 100, 100]

test('what a variable chooses shows what the coach told before, without being asked', () => {
  const { SocketSvc, light, receive, report } = aHeardCoach()
  const ask = vi.spyOn(SocketSvc, 'requestCurrentState')
  // Two frames for the same output: the later one counts, both now and when it is read for the
  // porch light.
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

  // After the link is lost the next coach may be a different one, so what was kept is dropped
  // here. Neither the configuration applied while offline nor the one after the new connection may
  // bring the level back.
  Object.assign(bleSocketSvc, { isConnected: false, isAuthenticated: false, isSynced: false })
  applyAgain()
  expect(level()).not.toBe(100)
  Object.assign(bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true })
  bleSocketSvc.listeners.raise('open')
  applyAgain()
  expect(level()).not.toBe(100)
})

test('with a configuration, what an option brings shows at once what was told before that option', () => {
  const { configLoaderSvc, light, receive, report } = aHeardCoach()
  receive('1FFBD', [12, 0, 200])
  report('hasPorch', 1)
  vi.advanceTimersByTime(200)
  // Applying the configuration rebuilds the circuits after the option has been told, so the porch
  // light has to get its state from the kept frame once more.
  if (configLoaderSvc.inForce) configLoaderSvc.populateData(configLoaderSvc.inForce)
  vi.advanceTimersByTime(200)
  expect(light('porch')).toBe(true)
})

test('what was heard last counts, over whichever link it came', () => {
  const { applyAgain, bleSocketSvc, level, receive, webSocketSvc } = aHeardCoach()
  receive('1FFB7', FULL)
  // Both links now hand their frames to the same place, so the order of hearing decides and not
  // the link.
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
  // An unrelated frame is enough to have the earlier one read, now that the lock is off.
  receive('1FEDA', [1])
  expect(level()).toBe(100)
  expect(ask).not.toHaveBeenCalled()
})

test('what the owner has chosen since stays, until the coach says something new', () => {
  const { RootState, choices, light, receive, report } = aHeardCoach()
  for (const output of [12, 13]) receive('1FFBD', [output, 0, 200])
  // The owner turns off a light that the kept frame calls on. Reading again for the option must
  // fill in the porch light without undoing this.
  choices.choose(RootState.circuits.ceiling, { state: false })
  vi.advanceTimersByTime(10_000)
  report('hasPorch', 1)
  vi.advanceTimersByTime(200)
  expect([light('ceiling'), light('porch')]).toEqual([false, true])
  // The bytes are the same as before, but the coach has said them anew, and that outweighs the
  // choice.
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
  // The first look comes 60 seconds after the module last spoke, the second some 130. The option
  // changes each time so that the frames are read again, which must neither count as a sign of
  // life nor bring the module back.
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

/** Has all frames read again, and stops the clock before anything can follow from that. */
function readAgain({ socketCanSvc }: Coach) {
  vi.advanceTimersByTime(200)
  socketCanSvc.readAgain(0)
  vi.advanceTimersByTime(0)
}

test('what a silent device has measured counts no more, until it speaks of something else', () => {
  const coach = aHeardCoach()
  const { level, powerSvc, receive } = coach
  const DEVICE = 0x42
  receive('1FFB7', FULL, DEVICE)
  receive('1FFFD', [1, 120, 0, 1], DEVICE)
  // The device is silent for 130 seconds and the batteries start afresh, so whatever is shown next
  // has to come from reading again.
  vi.advanceTimersByTime(130_000)
  powerSvc.initializeBatteries({})
  const told = () => [level(), powerSvc.batteries.house?.outVoltage]
  readAgain(coach)
  expect(told()).toEqual([0, '----'])
  // A frame about a light shows that the device is alive. Its battery voltage counts again, while
  // the tank level stays at 0.
  receive('1FFBD', [13, 0, 0], DEVICE)
  vi.advanceTimersByTime(200)
  expect(told()).toEqual([0, '12.8'])
})

test('a tank sensor that has failed leaves its controller the say on lights and locks', () => {
  const { RootState, light, receive, report } = aHeardCoach()
  // Both report the park brake: the chassis says 1, the controller 0 some 70 seconds later.
  const [CHASSIS, CONTROLLER] = [0x30, 0x42]
  receive('1FFF4', [0, 255, 255, 255, 1, 255], CHASSIS)
  receive('1FFB7', FULL, CONTROLLER)
  vi.advanceTimersByTime(70_000)
  receive('1FFBD', [12, 0, 200], CONTROLLER)
  receive('1FFF4', [0, 255, 255, 255, 0, 255], CONTROLLER)
  // By now the tank frame of the controller is 125 seconds old, but its last words are 55 seconds
  // old. Age is therefore judged by the sender as a whole here, or the light and the brake would
  // be lost with the tank.
  vi.advanceTimersByTime(55_000)
  report('hasPorch', 1)
  vi.advanceTimersByTime(200)
  expect([light('porch'), RootState.parkBrakeStatus]).toEqual([true, false])
})

test('a heater that has been silent for long is told of once, and once more with a new configuration', () => {
  const coach = anAquaHot()
  const { aquaHotSvc, configLoaderSvc, messageCenterSvc, receive } = coach
  const raisedAt = () => messageCenterSvc.notificationGroupList.aquahot?.notifications.aquahotnoCommunication?.raisedAt
  receive('1FE9F', [1, 0, 0, 0, 0, 0, 0, 0])
  vi.advanceTimersByTime(60_000)
  const first = raisedAt()
  expect(first).toBeDefined()
  vi.advanceTimersByTime(3_600_000)
  // Reading the frame of an hour ago must not pass for hearing the heater. If it did, its silence
  // would be reported anew and raisedAt would change.
  readAgain(coach)
  vi.advanceTimersByTime(1000)
  expect(raisedAt()).toBe(first)
  // A new configuration starts from nothing, so the warning has to be raised again for the heater
  // that is still silent.
  configLoaderSvc.populateData({ data: aDocument({ DGN: { status: { WATERHEATER_STATUS_2: 'FE9F' } } }) })
  vi.advanceTimersByTime(1000)
  expect(aquaHotSvc.waterHeaterStatus.waterHeater1.status).toBe('No Communication')
  expect(raisedAt()).toBeDefined()
})

test('a charger is asked by what it says, and not anew when that is read again', () => {
  const coach = aCoach({
    DGN: { status: { SOLAR_CONTROLLER_SOLAR_ARRAY_STATUS: 'FDFF', SOLAR_TEMP_STATUS: 'FE81' } },
    power: { dcPower: { solar: { chargers: ['', 'goPower'] } } },
  })
  // Two kinds of frame come from the same charger, and then both are read again. Still one request
  // goes out: to address 8A, for FEEB, whose low byte comes first.
  for (const DGN of ['1FDFF', '1FE81']) coach.receive(DGN, [1], 0x8a)
  readAgain(coach)
  expect(coach.sent).toEqual(['18EA8A00 EB FE 00 FF FF FF FF FF'])
})

test('the units that an option told before the configuration came count, until the owner chooses others', () => {
  const document = aDocument({
    DGN: { status: { TOVRIK_OPTIONS: 'FFEF' } },
    circuits: { tovrikOptions: { circuits: { 7: { byte1: { refName: 'units', type: 'tempChange' } } } } },
  })
  const coach = aCoach()
  const { configLoaderSvc, hvacSvc, receive } = coach
  // At this point there is no configuration yet that says what the frame means. It is kept and
  // understood as Celsius once that has arrived.
  receive('1FFEF', [7, 2])
  configLoaderSvc.populateData({ data: document })
  readAgain(coach)
  expect(hvacSvc.tempUnits).toBe('Celsius')
  vi.advanceTimersByTime(1000)
  // The choice is newer than the option frame, so the second reading must not set the units back.
  hvacSvc.changeTempUnits()
  readAgain(coach)
  expect(hvacSvc.tempUnits).toBe('Fahrenheit')
})

test.each([
  ['an indicator', '1FBDA', [7, 1]],
  ['the ignition', '1FFF4', [0, 255, 255, 255, 255, 1]],
  ['the park brake', '1FFF4', [0, 255, 255, 255, 1, 255]],
])('a lock and a message that go by %s follow it in a moment', (_, DGN, data) => {
  // The lock and the message share this expression, so one frame has to move both. The lock is
  // read from the image: the closed one means locked.
  const show = '$rootScope.valves === true || $rootScope.ignitionSwitchStatus || $rootScope.parkBrakeStatus'
  const condition = { conditional: `${show}::closed::open`, _key: 'image', closed: 'img/fonts/lockBttn.svg', open: '' }
  const { messageCenterSvc, receive, tankSvc } = aCoach({
    circuits: {
      dcDim: { circuits: { 3: { refName: 'dumpSafety', type: 'tankManagement', condition } } },
      dummyPGN: { circuits: { 7: { refName: 'valves', type: 'status' } } },
    },
    messageCenter: { additionalMessages: { locked: { warning: { show } } } },
  })
  const follow = () => {
    vi.advanceTimersByTime(200)
    return [tankSvc.areDumpsLocked(), messageCenterSvc.errorCount]
  }
  receive('1FEDA', [3, 0, 0])
  // Puts ignition and park brake at 0, so that each case starts unlocked. The last two bytes are
  // the brake and the ignition; 255 leaves a value as it is.
  receive('1FFF4', [0, 255, 255, 255, 0, 0])
  expect(follow()).toEqual([false, 0])
  receive(DGN, data)
  expect(follow()).toEqual([true, 1])
})

test('a lock goes by an ignition that is told right behind it, in the first list of all', () => {
  const condition = { conditional: '$rootScope.ignitionSwitchStatus::closed::open', _key: 'image' }
  const images = { closed: 'img/fonts/lockBttn.svg', open: '' }
  const dumpSafety = { refName: 'dumpSafety', type: 'tankManagement', condition: { ...condition, ...images } }
  const { bleSocketSvc, tankSvc } = aCoach({ circuits: { dcDim: { circuits: { 3: dumpSafety } } } })
  // The lock comes first in the list and the ignition it depends on second. Judged as soon as its
  // own frame is read, the lock would come out open, so the condition must be worked out again
  // after the ignition.
  bleSocketSvc.handleCanRx([
    { DGN: '1FEDA', SA: 0x42, data: [3, 0, 0, 255, 255, 255, 255, 255] },
    { DGN: '1FFF4', SA: 0x30, data: [0, 255, 255, 255, 0, 1, 255, 255] },
  ])
  vi.advanceTimersByTime(200)
  expect(tankSvc.areDumpsLocked()).toBe(true)
})
