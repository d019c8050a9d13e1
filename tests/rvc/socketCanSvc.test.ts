/*
 * Frames are fed into a whole coach, and the tests check which service operations they reach and
 * what state they leave. A frame enters through receive or processCAN, its DGN picks a row of the
 * dispatch table, and the row's read hands the bytes on to the services. What listen returns fills
 * up with one entry for each call heard, the operation's name followed by its arguments, so an
 * expectation covers order and number as well. The table's rows are shared by all coaches of the
 * module, while timers run on fake time that a test moves on itself.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { ConfigLoaderSvc } from '../../app/config/configLoaderSvc'
import { dispatchTable } from '../../app/rvc/dispatchTable'
import { aCoach, aDocument } from '../coach'
import { aPanel } from '../panel'
import { listen } from './listen'

const data = [1, 2, 3, 4, 5, 6, 7, 8]

test.each(['1ACE6', '0ACE6', 'ACE6', '1ace6'])('a frame %s is routed without its data page', DGN => {
  const coach = aCoach()
  const heard = listen(coach, 'lightSvc.RGB_STATUS')
  coach.receive(DGN, data)
  // The third argument only has to be there: expect.anything() accepts every value except null and
  // undefined.
  expect(heard).toEqual([['lightSvc.RGB_STATUS', data, expect.anything()]])
})

test('a frame that cannot be read or handled costs one line in the log and none of the others', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const coach = aCoach()
  const heard = listen(coach, 'lightSvc.RGB_STATUS')
  // The handler is replaced on this one coach, so the well-formed 1FFB7 frame below fails while it
  // is being handled and not while it is being read.
  Object.assign(coach.tankSvc, {
    TANK_STATUS() {
      throw new Error('no such tank')
    },
  })
  coach.RootState.draw = vi.fn()
  coach.platform.showFrame()
  // Four ways to fail: a DGN that is no number, no DGN, too few bytes, and a handler that throws.
  // Each must give exactly one error.
  const bad = [{ DGN: 'tank', data }, { data }, { DGN: '1ACE6', data: [1, 2] }, { DGN: '1FFB7', data }]
  const unknown = { DGN: '1FE42', data }
  // The unknown DGN comes twice, the second time as a copy, so the single warning has to go by the
  // number and not by the object. The good frame stands last because it is heard only if the loop
  // outlives everything before it.
  const frames = [...bad, unknown, { ...unknown }, { DGN: '1ACE6', data }]
  coach.socketCanSvc.processCAN(frames as never)
  expect(heard).toEqual([['lightSvc.RGB_STATUS', data, expect.anything()]])
  expect(error).toHaveBeenCalledTimes(bad.length)
  expect(warn.mock.calls).toEqual([['Unknown DGN FE42']])
  expect(coach.platform.showFrame()).toBe(1)
})

describe('the dispatch table', () => {
  /** The rows that get a frame, instead of reading it. */
  function listenToRows() {
    const heard: (string | undefined)[] = []
    for (const row of dispatchTable) {
      // A row without a dgn of its own is recorded under its key, which is how FFAB appears in the
      // cases below.
      const { dgn = row.key, read } = row
      row.read = () => heard.push(dgn)
      // The rows outlive the test. Without putting read back, later tests would get rows that only
      // record and no service would hear a frame.
      onTestFinished(() => {
        row.read = read
      })
    }
    return heard
  }

  test.each([
    ['the last name that has a key', { DIESEL_STATUS: 'ACE6' }, '1ACE6', 'DIESEL_STATUS'],
    ['the only name that has it', {}, '1ACE6', 'RGB_STATUS'],
    ['the first digit, the brake', { CHASSIS_BRIDGE_STATUS: 'FFF4' }, '1FFF4', 'CHASSIS_MOBILITY_STATUS'],
    ['the first digit, the chassis bridge', { CHASSIS_BRIDGE_STATUS: 'FFF4' }, '0FFF4', 'CHASSIS_BRIDGE_STATUS'],
    ['a group of messages', { MAGNUM_PROPRIETARY_DGN: 'EF00' }, '0EF12', 'POWER_STATUS_REPORT'],
    ['one message of a group', { MAGNUM_PROPRIETARY_DGN: 'EF00' }, '0EF00', 'MAGNUM_PROPRIETARY_DGN'],
    ['a key that no configuration names', {}, '1FFAB', 'FFAB'],
  ])('goes by %s', (_, status, DGN, row) => {
    const heard = listenToRows()
    // The status maps names to keys and can take a key over: 1ACE6 goes to RGB_STATUS by default,
    // but to DIESEL_STATUS once that name has ACE6. An exact key also beats its group, so 0EF00
    // reaches MAGNUM_PROPRIETARY_DGN while 0EF12 falls to POWER_STATUS_REPORT.
    aCoach({ DGN: { status } }).receive(DGN, data)
    expect(heard).toEqual([row])
  })

  test('is there for a frame that comes right after the first configuration', () => {
    const panel = aPanel()
    const { dgnSvc, socketCanSvc } = panel
    const heard = listen(panel, 'lightSvc.RGB_STATUS')
    dgnSvc.status = { RGB_STATUS: 'ACE6' }
    // No time passes after the status is set, so the table may not depend on a timer that has yet
    // to fire.
    socketCanSvc.processCAN([{ DGN: '1ACE6', data }])
    expect(heard).toEqual([['lightSvc.RGB_STATUS', data, expect.anything()]])
  })

  test('is that of the configuration in force', () => {
    const heard = listenToRows()
    const { dgnSvc, socketCanSvc } = aPanel()
    dgnSvc.status = { BATTERY_STATUS_1: 'FE95' }
    vi.advanceTimersByTime(250)
    socketCanSvc.forgetCoach()
    // The same key now belongs to another name. A table left over from the first status would
    // record BATTERY_STATUS_1 here.
    dgnSvc.status = { BATTERY_STATUS_2: 'FE95' }
    socketCanSvc.processCAN([{ DGN: '1FE95', data }])
    expect(heard).toEqual(['BATTERY_STATUS_2'])
  })
})

describe('the coach tells who it is', () => {
  const coachId = [0x49, 0x44, 2, 1, 1, 3, 255, 0]

  test('by its broadcast, which is kept and read again at the next start', () => {
    // The spy sits on the prototype because the second coach reads its stored id while it is being
    // set up, before a spy on the instance could be placed.
    const setFloorPlan = vi.spyOn(ConfigLoaderSvc.prototype, 'setFloorPlan').mockReturnValue()
    const coach = aCoach()
    coach.receive('1FACF', coachId)
    // The bytes are kept as decimal numbers joined by commas, so 0x49 and 0x44 become 73 and 68.
    // The next start must turn them back into the same array.
    expect(coach.platform.storage.get('floorplanID')).toBe('73,68,2,1,1,3,255,0')
    aCoach({}, { stored: { floorplanID: '73,68,2,1,1,3,255,0' } })
    expect(setFloorPlan.mock.calls).toEqual([[coachId], [coachId]])
  })

  test('by its variables, and then the broadcast does not count', () => {
    const coach = aCoach({}, { stored: { hasCustomID: 'true' } })
    const heard = listen(coach, 'configLoaderSvc.setFloorPlan')
    coach.receive('1FACF', coachId)
    expect(heard).toEqual([])
  })

  test('until it has answered 27 times in a row that the variables are empty', () => {
    const coach = aCoach({}, { stored: { hasCustomID: 'true' } })
    const heard = listen(coach, 'configLoaderSvc.processCustomCoachId')
    const answer = (value: number) => coach.receive('15FCE', [186, 1, value, 0, 0, 0, 0, 0])
    for (let count = 0; count < 26; count++) answer(255)
    // One real value starts the count again. The 26 empty answers before it and the 26 after it
    // make 52, yet nothing changes until the 27th in a row.
    answer(7)
    expect(heard).toEqual([['configLoaderSvc.processCustomCoachId', [186, 1, 7, 0, 0, 0, 0, 0]]])
    for (let count = 0; count < 26; count++) answer(255)
    expect(coach.configLoaderSvc).toMatchObject({ hasCustomID: true, showMFPButton: false })
    answer(255)
    expect(coach.configLoaderSvc).toMatchObject({ hasCustomID: false, showMFPButton: true })
  })

  test('as one that was built to order, once', () => {
    const coach = aCoach()
    const heard = listen(coach, 'configLoaderSvc.recalculateConfig', 'configLoaderSvc.setFloorPlan')
    const announce = (group: number, number: number) => coach.receive('1FACF', [0x49, 0xcc, group, number, 0, 0, 0, 0])
    announce(0, 4)
    announce(0, 4)
    // Neither the repetition nor a different pair replaces the first announcement: customFP stays
    // '0 4' and the configuration is recalculated once.
    announce(9, 9)
    expect(coach.RootState).toMatchObject({ customCoach: 'CSTM: 61457', customFP: '0 4' })
    expect(heard).toEqual([['configLoaderSvc.recalculateConfig']])
  })

  test('or is asked, from the first frames on, whenever the configuration is not being written', () => {
    const coach = aCoach()
    const { RootState, SocketSvc, configLoaderSvc } = coach
    const ask = vi.spyOn(configLoaderSvc, 'askCoach').mockResolvedValue(true)
    RootState.blockCan = true
    configLoaderSvc.writeLocked = true
    // Silence before the first frame is not part of the wait, which is why so much time may pass
    // here.
    vi.advanceTimersByTime(100_000)
    coach.receive('1FACF', coachId)
    coach.receive('1FACF', coachId)
    vi.advanceTimersByTime(30_000)
    expect(SocketSvc.showCoachIdError()).toBe(true)
    expect(configLoaderSvc).toMatchObject({ noCoachIdYet: 1, showMFPButton: true })

    configLoaderSvc.writeLocked = false
    configLoaderSvc.coachIdError = null
    // This stops one millisecond short of a minute after the lock is lifted, when the question
    // must still be outstanding.
    vi.advanceTimersByTime(59_999)
    expect(ask).not.toHaveBeenCalled()
    vi.advanceTimersByTime(200_000)
    expect(ask).toHaveBeenCalledOnce()
    expect(SocketSvc.showCoachIdError()).toBe(false)
    expect(configLoaderSvc).toMatchObject({ noCoachIdYet: 1, showMFPButton: false })
  })
})

describe('a device tells of itself', () => {
  const solar = { power: { dcPower: { solar: { chargers: ['', 'goPower'] } } } }
  const fault = [0x05, 128, 0, 0, 0, 0, 0, 0]

  test('the regulator its faults', () => {
    const coach = aCoach({ power: { dcPower: { batteryRegulator: 'WS500' } } })
    const heard = listen(coach, 'powerSvc.wakespeed.ws500.DM_RV')
    coach.receive('1FECA', fault)
    // Only the second byte differs from the fault above, 0 instead of 128, and that alone keeps
    // the frame from the regulator.
    coach.receive('1FECA', [0x05, 0, 0, 0, 0, 0, 0, 0])
    expect(heard).toEqual([['powerSvc.wakespeed.ws500.DM_RV', fault, expect.anything()]])
  })

  test.each([
    ['its faults', '1FECA', 1],
    ['its configuration', '1FED8', 0],
  ])('the solar charger on view, by %s', (_, DGN, faults) => {
    const coach = aCoach(solar)
    const heard = listen(coach, 'powerSvc.currentSolarCharger.readDiagnosticInfo')
    Object.assign(coach.powerSvc.currentSolarCharger ?? {}, { sourceAddress: 0x0a })
    coach.backendSvc.requestSolarConfigStatus = true
    // The frame from 0x0b comes first and must neither be read nor use up the request. The one
    // message sent carries 0A, the address of the charger on view.
    coach.receive(DGN, data, 0x0b)
    coach.receive(DGN, data, 0x0a)
    expect(coach.sent).toEqual(['18EA0A00 B2 FE 01 FF FF FF FF FF'])
    expect(heard).toHaveLength(faults)
  })

  test('old modules do not tell who speaks, and then it is no charger whose address is not known', () => {
    const coach = aCoach(solar)
    const heard = listen(coach, 'powerSvc.currentSolarCharger.readDiagnosticInfo')
    // This frame has no sender and the charger has no address yet. Two undefined values would be
    // equal, so a bare comparison would wrongly match them.
    coach.socketCanSvc.processCAN([{ DGN: '1FECA', data }])
    expect(heard).toEqual([])
  })

  test('the hydronic heater on the diagnostics pages is the one in the device list', () => {
    const coach = aCoach({ views: { diagnosticsPage: true } })
    const { aquaHotSvc, dgnSvc } = coach
    const configuration = [0x25, 0x01, 129, 0x25, 0, 0, 0, 0]
    // The second round builds the device list again. Since toBe compares identity, the reporter
    // has to be the entry of the current list, and the later frame from 0x50 must not take its
    // place.
    for (let load = 0; load < 2; load++) {
      dgnSvc.initializeDeviceList()
      coach.receive('1FED8', configuration, 0x60)
      coach.receive('1FED8', configuration, 0x50)
      expect(aquaHotSvc.aquaHotReporter).toBe(dgnSvc.deviceList?.devices[0x60])
    }
  })
})

describe('the state of a circuit', () => {
  test('a tank is read one way or the other', () => {
    const tank = { refName: 'freshTank', type: 'tank', ignoreCondition: '$rootScope.quietTimeEnabled' }
    const coach = aCoach({ circuits: { AABB: { circuits: { 2: tank } } } })
    const heard = listen(coach, 'tankSvc.TANK_STATUS')
    const reading = [2, 1, 2, 0, 0, 0, 0, 0]
    const standard = [2, 3, 4, 0, 0, 0, 0, 0]
    const other = [3, 3, 4, 0, 0, 0, 0, 0]
    const receive = () => {
      // The array is emptied in place because the listener keeps adding to this same one; map then
      // returns a new array that the next round leaves alone.
      heard.length = 0
      coach.receive('0AABB', reading)
      coach.receive('1FFB7', standard)
      coach.receive('1FFB7', other)
      return heard.map(([, bytes]) => bytes)
    }
    // Tank 2 has a circuit on AABB, so its FFB7 frame is dropped, while tank 3 has none and is
    // read from FFB7. When the ignoreCondition holds, tank 2 changes over to FFB7.
    expect(receive()).toEqual([reading, other])
    coach.RootState.quietTimeEnabled = true
    expect(receive()).toEqual([standard, other])
    expect(coach.RootState.circuits.freshTank.state).toBe(true)

    coach.RootState.quietTimeEnabled = false
    receive()
    // The new document has no circuit for tank 2. Having just been read from AABB, the tank must
    // go back to FFB7, so nothing of the old choice may survive the load.
    coach.configLoaderSvc.populateData({ data: aDocument() })
    expect(receive()).toEqual([standard, other])
  })

  test.each([
    ['AABB', 'pump', [5, 1, 0, 0, 0, 0, 0, 0], { circuits: { pump: { state: true } } }],
    ['E210', 'pump', [5, 0, 0, 0, 0, 0, 0, 0], { circuits: { pump: { state: false } } }],
    ['E210', 'emsDisable', [5, 1, 0, 0, 0, 0, 0, 0], { emsDisable: true, emsDisableText: '---' }],
    ['E210', 'emsDisable', [5, 1, 0, 0, 0, 0, 0, 1], { emsDisable: false, emsDisableText: undefined }],
  ])('%s: %s', (key, refName, bytes, state) => {
    const coach = aCoach({ circuits: { [key]: { circuits: { 5: { refName, type: 'status' } } } } })
    // The first byte, 5, finds the circuit and the second gives its state. For emsDisable a 1 in
    // the last byte outweighs the second byte, so the flag is false and the text is cleared.
    coach.receive(key, bytes)
    expect(coach.RootState).toMatchObject(state)
  })

  test.each([
    ['e210Power', ['backendSvc.option', 'powerSvc.E210_POWER_STATUS']],
    ['triggers', ['backendSvc.option', 'powerSvc.E210_AGS_TRIGGER_STATUS']],
    ['options', ['backendSvc.option']],
  ])('an option frame of type %s', (type, operations) => {
    const coach = aCoach({ circuits: { E210: { circuits: { 5: { refName: 'generatorOptions', type } } } } })
    const heard = listen(coach, 'backendSvc.option', 'powerSvc.E210_POWER_STATUS', 'powerSvc.E210_AGS_TRIGGER_STATUS')
    // with returns a copy, so the data shared by the other tests keeps its first byte.
    coach.receive('0E210', data.with(0, 5))
    // The order counts too: backendSvc.option hears the frame before the operation that belongs to
    // the type.
    expect(heard.map(([name]) => name)).toEqual(operations)
  })
})
