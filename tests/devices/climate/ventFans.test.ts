/*
 * Exercises vent fans from both sides: bus statuses that set state, speed, lid and air direction,
 * and touches or service calls that send commands. aFan builds a coach with a galley fan and
 * returns helpers that feed statuses, list the lit parts and drain the sent frames, so a check
 * sees just what was sent since the last drain. The effect of a command shows at once and holds
 * for up to three seconds against older reports, so the order of report, call and clock matters in
 * several tests.
 */
import { expect, test, vi } from 'vitest'
import { circuitTouch } from '../../../app/core/gestures'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'

/**
 * The byte is the key by which the names below are looked up; a frame whose first byte has no name
 * there, such as a timer message, is compared as full text.
 */
const command = (byte: string) => [`can,0x19FFE000,0x${byte}`]

/** What the commands of the fan begin with. */
const names: Record<string, string> = {
  '01': 'power',
  '11': 'lid up',
  '12': 'lid down',
  '21': 'out',
  '22': 'out while off',
  '13': 'lid up in the rain',
  '31': 'faster',
  '32': 'slower',
}

const timer = {
  refName: 'galleyFanTimer',
  type: 'timer',
  canMessage: [
    'can,0x19FED900,0xFF,0x81,0xE4,0x0F,{{value}},0x00,0xD1',
    'can,0x19FED900,0xFF,0x81,0xE4,0x0F,0xFF,0xFF,0xD3',
  ],
}

/**
 * Minutes are in hex, so ten is 0A. The last 00 fills the seven configured bytes up to eight.
 */
const told = (minutes: string) => [`19FED900 FF 81 E4 0F ${minutes} 00 D1 00`, '19FED900 FF 81 E4 0F FF FF D3 00']

/** A fan that reports as air conditioner 81. */
function aFan(more: object = {}, circuits: object = {}, sections: object = {}) {
  const galleyFan = {
    refName: 'galleyFan',
    type: 'fan',
    state: false,
    power: command('01'),
    fanUpPressRelease: command('11'),
    fanDownPressRelease: command('12'),
    ...more,
  }
  // A section given in sections replaces the one here as a whole: its own agsStatus drops the
  // timer, and a dcDim would drop the fan. Further dcDim circuits therefore go into circuits.
  const coach = aCoach({
    Hvac: { AirCon: { 81: { refName: 'galleyFanStatus', type: 'fan' } } },
    circuits: {
      dcDim: { circuits: { 1: galleyFan, ...circuits } },
      agsStatus: { circuits: { 228: timer } },
      ...sections,
    },
  })
  const { RootState, hvacSvc, receive, sent, ventFanSvc, platform } = coach
  return {
    ...{ coach, RootState, hvacSvc, receive, platform, ventFanSvc, fan: ventFanSvc.fans.galleyFan },
    // The bytes are running or direction, lid with 1 for up and 2 for down, a 0, speed in half
    // percents, another 0, and rain. With none given, the status is the bare instance.
    report: (...bytes: number[]) => receive('1FFE1', [81, ...bytes]),
    /** Its parts that are on. */
    on: () =>
      ['Up', 'Down', 'Low', 'Mid', 'High', 'Intake', 'Exhaust'].filter(
        part => RootState.circuits[`galleyFan${part}`]?.state,
      ),
    /** The commands that have left since the last time. */
    commands: () => sent.splice(0).map(frame => names[frame.split(' ')[1]] ?? frame),
  }
}

// Statuses

test('a fan tells whether it runs, how fast and where its lid is', () => {
  const { fan, on, report, ventFanSvc } = aFan()
  report(1, 1, 0, 200)
  expect([fan.state, on()]).toEqual([true, ['Up', 'High']])
  report(1, 0, 0, 120)
  expect([fan.state, on()]).toEqual([true, ['Up', 'Mid']])
  // A lid byte of 0 leaves Up as it was, and 150 matches none of the three speeds, so none is lit.
  report(1, 0, 0, 150)
  expect([fan.state, on()]).toEqual([true, ['Up']])
  expect(ventFanSvc.fanPowerState('galleyFan')).toBe(true)
  report(0, 2, 0, 50)
  expect([fan.state, on()]).toEqual([false, ['Down']])
  // It has failed.
  report()
  expect([fan.state, on()]).toEqual([false, ['Down']])
})

test('each fan steps from the speed that it has itself', () => {
  const speeds = { variableSpeeds: [0, 25, 50, 75, 100], fanSpeedUp: command('31'), fanSpeedDown: command('32') }
  const { commands, fan, on, report, ventFanSvc } = aFan(speeds, {
    2: { refName: 'bathFan', type: 'fan', ...speeds },
  })
  report(1, 0, 0, 200)
  expect([fan.fanSpeed, on()]).toEqual([100, []])
  // One command leaves, not two: the galley fan already stands at its last step, 100, while the
  // bath fan has had no report and can still go up.
  for (const each of [fan, ventFanSvc.fans.bathFan]) ventFanSvc.fanSpeedUp(each)
  expect(commands()).toEqual(['faster'])
  // 99 half percents is 49.5, none of the listed steps, so the fan keeps 100 and can step down
  // from there.
  report(1, 0, 0, 99)
  expect([fan.fanSpeed, ventFanSvc.fanSpeed]).toEqual([100, 100])
  ventFanSvc.fanSpeedDown(fan)
  expect(commands()).toEqual(['slower'])
})

// By default 1 lights Exhaust and 2 Intake. maxxFan turns that round, onStatus gives each circuit
// its own value, and with optControlled given neither lights.
test.each([
  [{}, {}, ['Exhaust'], ['Intake']],
  [{ maxxFan: true }, {}, ['Intake'], ['Exhaust']],
  [{ onStatus: 1 }, { onStatus: 2 }, ['Intake'], ['Exhaust']],
  [{ optControlled: true }, { optControlled: false }, [], []],
])('with the circuits %j and %j the air goes where byte 1 says', (intake, exhaust, at1, at2) => {
  const { on, report } = aFan(
    {},
    {
      2: { refName: 'galleyFanIntake', type: 'fan', ...intake },
      3: { refName: 'galleyFanExhaust', type: 'fan', ...exhaust },
    },
  )
  report(1, 0, 0, 0)
  expect(on()).toEqual(at1)
  report(2, 0, 0, 0)
  expect(on()).toEqual(at2)
})

test('a variable that tells of the lid counts before the outputs that move it', () => {
  const { RootState, on, receive } = aFan(
    {},
    {
      2: { refName: 'galleyFanUp', type: 'fan' },
      3: { refName: 'galleyFanDown', type: 'fan' },
      4: { refName: 'galleyFanLidStatus', type: 'status' },
    },
  )
  RootState.circuits.galleyFanLidStatus.state = 1
  // The outputs say down, with circuit 3 at 200 and circuit 2 at 0, but the variable's 1 says up
  // and wins.
  for (const circuit of [2, 3]) receive('1FEDA', [circuit, 0xff, circuit === 3 ? 200 : 0, 0xfc])
  expect(on()).toEqual(['Up'])
})

// Commands

test('switching a fan opens and closes its lid, unless that is there already', () => {
  const { commands, report, ventFanSvc } = aFan()
  report(0, 2, 0, 0)
  ventFanSvc.toggleFan('galleyFan')
  expect(commands()).toEqual(['power', 'lid up'])
  report(1, 1, 0, 200)
  ventFanSvc.toggleFan('galleyFan')
  expect(commands()).toEqual(['power', 'lid down'])
})

test('a fan leaves its lid alone while nothing tells where that is', () => {
  const { commands, ventFanSvc } = aFan()
  // No report has come, so the place of the lid is unknown and neither switch sends a lid command.
  for (const _ of ['on', 'off']) ventFanSvc.toggleFan('galleyFan')
  expect(commands()).toEqual(['power', 'power'])
})

test('a lid starts and stops its fan, and stays where the finger has left it', () => {
  const { commands, fan, ventFanSvc } = aFan()
  ventFanSvc.driveLid(fan, 'Up', 'press')
  ventFanSvc.driveLid(fan, 'Up', 'pressRelease')
  expect(commands()).toEqual(['lid up', 'power'])
  // aFan gives no command for a held lid key, so nothing moves the lid, yet the fan is stopped all
  // the same.
  ventFanSvc.driveLid(fan, 'Down', 'hold')
  ventFanSvc.driveLid(fan, 'Down', 'holdRelease')
  expect(commands()).toEqual(['power'])
  fan.powerControls = { upOn: false }
  ventFanSvc.driveLid(fan, 'Up', 'pressRelease')
  expect(commands()).toEqual(['lid up'])
})

test('a touch on a lid that was cut short leaves the fan alone', () => {
  const { coach, commands, fan, ventFanSvc } = aFan()
  const held = touchKey(
    coach,
    circuitTouch(ventFanSvc.lidCommands(fan, 'Up'), event => ventFanSvc.driveLid(fan, 'Up', event)),
  )
  vi.advanceTimersByTime(1100)
  // A cancel must not pass for a release, which would start the fan and send power.
  held.cancel()
  expect([commands(), fan.state]).toEqual([[], false])
})

test('a lid that a tap opens stops where it is when the touch is cut short', () => {
  const { coach, commands, fan, ventFanSvc } = aFan({ fanUpPress: command('21'), fanUpHoldRelease: command('22') })
  const held = touchKey(
    coach,
    circuitTouch(ventFanSvc.lidCommands(fan, 'Up'), event => ventFanSvc.driveLid(fan, 'Up', event)),
  )
  vi.advanceTimersByTime(300)
  // The press has already set the lid moving, so the cancel sends the command of the hold release
  // to stop it. The one for a finished tap, lid up, stays unsent.
  held.cancel()
  expect(commands()).toEqual(['out', 'out while off'])
})

test('a lid that was just opened stays so, whatever a variable or its output still says', () => {
  const { fan, on, receive, ventFanSvc } = aFan(
    {},
    {
      2: { refName: 'galleyFanUp', type: 'fan' },
      3: { refName: 'galleyFanDown', type: 'fan' },
    },
    {
      agsStatus: { circuits: { 9: { refName: 'galleyFanLidStatus', type: 'fanStatus', attribute: 'Lid' } } },
      P8DcLoad: { circuits: { 4: { refName: 'galleyFanUp', type: 'fan', revPol: true } } },
    },
  )
  // Both sources say closed: a lid variable through 15FCE, and an output with reversed polarity
  // through 16392.
  const reports: [DGN: string, closed: number[]][] = [
    ['15FCE', [9, 0, 0]],
    ['16392', [0, 4, 0]],
  ]
  for (const [DGN, closed] of reports) {
    receive(DGN, closed)
    expect(on()).toEqual(['Down'])
    ventFanSvc.driveLid(fan, 'Up', 'pressRelease')
    // The same report again must not undo the touch. After three seconds reports count once more,
    // which the next round needs to start from a closed lid.
    receive(DGN, closed)
    expect(on()).toEqual(['Up'])
    vi.advanceTimersByTime(3000)
  }
})

// A step goes to the next multiple of 5, so 7 becomes 10 or 5, and 60 is the upper end.
test.each([
  [7, 10, 5],
  [10, 15, 5],
  [55, 60, 50],
  [60, 60, 55],
  [5, 10, 0],
])('of %i minutes, "+ 5" makes %i and "- 5" %i', (minutes, longer, shorter) => {
  const { fan, ventFanSvc } = aFan({ timer: minutes })
  ventFanSvc.addFanTime(fan)
  expect(fan.timer).toBe(longer)
  fan.timer = minutes
  ventFanSvc.subtractFanTime(fan)
  expect(fan.timer).toBe(shorter)
})

test('the timer starts a fan once, tells the coach every time, and stops the fan at zero', () => {
  const { commands, fan, report, ventFanSvc } = aFan({ timer: 0 })
  ventFanSvc.addFanTime(fan)
  // From zero, the lid opens and the fan starts before the timer frames go out; at the next step
  // the fan runs already and the timer frames go alone.
  expect(commands()).toEqual(['lid up', 'power', ...told('05')])
  report(1, 1, 0, 200)
  ventFanSvc.addFanTime(fan)
  expect(commands()).toEqual(told('0A'))
  // Its lid was closed meanwhile, and stays so.
  report(1, 2, 0, 200)
  ventFanSvc.subtractFanTime(fan)
  expect(commands()).toEqual(told('05'))
  report(1, 1, 0, 200)
  ventFanSvc.subtractFanTime(fan)
  expect(commands()).toEqual(['lid down', 'power', ...told('00')])
  ventFanSvc.addFanTime(fan)
  // Drops what the restart has sent, so that the check below sees what turnFanOff sends.
  commands()
  ventFanSvc.turnFanOff(fan)
  expect(commands()).toContain(told('00')[0])
  expect(fan.timer).toBe(0)
})

test('a second touch goes on from the first, also where an older report comes in between', () => {
  const { commands, fan, on, receive, report, ventFanSvc } = aFan({ timer: 0 })
  // Speaks for a coach that has not yet heard of the touch: fan stopped, lid down, timer variable
  // at 0.
  const reportOld = () => {
    report(0, 2, 0, 0)
    receive('15FCE', [228, 0, 0, 0])
  }
  reportOld()
  ventFanSvc.addFanTime(fan)
  reportOld()
  expect(commands()).toEqual(['lid up', 'power', ...told('05')])
  ventFanSvc.addFanTime(fan)
  expect(commands()).toEqual(told('0A'))
  reportOld()
  expect([fan.timer, fan.state, on()]).toEqual([10, true, ['Up']])
  // It has not followed.
  vi.advanceTimersByTime(3000)
  // No new report arrives here: the last one that was held back takes effect when the three
  // seconds are over.
  expect([fan.timer, fan.state, on()]).toEqual([0, false, ['Down']])
})

test('a fan that is switched off and on again at once gets its lid opened again', () => {
  const { commands, report, ventFanSvc } = aFan()
  for (const _ of ['off', 'on']) {
    // In the second round this still says running and open, but the first toggle counts for more,
    // so the fan is started and its lid opened.
    report(1, 1, 0, 200)
    ventFanSvc.toggleFan('galleyFan')
  }
  expect(commands()).toEqual(['power', 'lid down', 'power', 'lid up'])
})

test('the direction of a fan that stands still is set only where that is possible', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const sentBy = (more: object) => {
    const { commands, fan, ventFanSvc } = aFan({ fanExhaust: command('21'), ...more })
    ventFanSvc.fanDirection(fan, 'Exhaust')
    return commands()
  }
  // A standing fan gets fanExhaust only with changeDirectionWhileOff; where fanWhileOffExhaust
  // exists, that command goes instead.
  expect(sentBy({})).toEqual([])
  expect(sentBy({ state: true })).toEqual(['out'])
  expect(sentBy({ changeDirectionWhileOff: true })).toEqual(['out'])
  expect(sentBy({ fanWhileOffExhaust: command('22') })).toEqual(['out while off'])
})

test('in the rain a lid opens only for a finger that holds its key, and a tap tells that', () => {
  const { commands, fan, platform, report, ventFanSvc } = aFan({ fanUpOVerride: command('13') })
  const alert = vi.spyOn(platform.dialogs, 'alert').mockResolvedValue(undefined)
  report(0, 2, 0, 0, 0, 1)
  // A tap in the rain raises the alert and moves nothing, and toggleFan starts the fan without
  // opening its lid, so power is the one command.
  for (const event of ['press', 'pressRelease'] as const) ventFanSvc.openInRain(fan, event)
  ventFanSvc.toggleFan('galleyFan')
  expect([commands(), alert.mock.calls.length]).toEqual([['power'], 1])
  // Holding the key sends the command of fanUpOVerride and raises no second alert.
  for (const event of ['press', 'hold', 'holdRelease'] as const) ventFanSvc.openInRain(fan, event)
  expect([commands(), alert.mock.calls.length]).toEqual([['lid up in the rain'], 1])
})

test('the rain sensor warns for as long as it rains', () => {
  const { fan, platform, report, ventFanSvc } = aFan()
  const alert = vi.spyOn(platform.dialogs, 'alert').mockResolvedValue(undefined)
  report(0, 2, 0, 0, 0, 1)
  expect(fan).toMatchObject({ rainActive: true, rainText: '! RAIN DETECTED !' })
  ventFanSvc.rainSensorAlert(fan)
  // The last byte goes from 1, rain, to 2, override. In override rainSensorAlert shows nothing, so
  // the count stays at one.
  report(0, 1, 0, 0, 0, 2)
  expect(fan).toMatchObject({ rainActive: false, rainOverride: true, rainText: '! RAIN OVERRIDE MODE !' })
  ventFanSvc.rainSensorAlert(fan)
  expect(alert).toHaveBeenCalledOnce()
})
