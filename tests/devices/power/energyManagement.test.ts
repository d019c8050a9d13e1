import { expect, test } from 'vitest'
import { aCoach } from '../../coach'

const [OFF, ON, SHED, NO_DATA] = [0, 200, 253, 255]
const onShore = { active: 'shore' }
const running = { genText: 'Running', generator: { noShedWhenRunning: true } }

test.each<[statuses: number[], load: object, acPower: object, told: object]>([
  [[ON], {}, {}, { state: true, shed: false }],
  [[ON, OFF], {}, {}, { state: false, shed: false }],
  [[ON, SHED], {}, {}, { state: false, shed: true }],
  [[SHED, NO_DATA], {}, {}, { state: false, shed: false }],
  [[SHED], { noShed: true }, {}, { state: false, shed: false }],
  [[SHED], {}, running, { state: true, shed: false }],
  [[SHED], {}, { ...running, genText: 'Off' }, { state: false, shed: true }],
  [[SHED], { unpoweredText: 'No power' }, onShore, { shed: true, unpoweredOn: false }],
  [[SHED], { unpoweredText: 'No power' }, { active: 'inverter' }, { shed: false, unpoweredOn: true }],
])('after the statuses %j a load %j, with the power %j, is %j', (statuses, load, acPower, told) => {
  const { RootState, powerSvc, receive } = aCoach({
    circuits: { acLoad: { circuits: { 7: { refName: 'dryer', ...load } } } },
  })
  Object.assign(powerSvc, { power: { acPower } })
  for (const status of statuses) receive('1FFBF', [7, 0xff, status])
  expect(RootState.circuits.dryer).toMatchObject(told)
})

test('the load of a mode that rooms share tells whether that runs', () => {
  const mode = (custZone: string) => ({ zone: 1, customButton: { custZone } })
  const { hvacSvc, receive } = aCoach({
    Hvac: { front: mode('7'), mid: mode('7'), rear: mode('8') },
    circuits: { acLoad: { circuits: { 3: { refName: 'frontCustomButton' } } } },
  })
  const running = [ON, OFF].map(status => {
    receive('1FFBF', [3, 0xff, status])
    return Object.values(hvacSvc.climateZones).map(({ indicators }) => indicators.Cust.status)
  })
  expect(running).toEqual([
    [true, true, false],
    [false, false, false],
  ])
})

test('the electric heat is switched off by its key once it is on, also while it is shed', () => {
  const command = (byte: string) => [`can,0x19FFBE00,${byte}`]
  const canMessages = { on: command('1'), off: command('2') }
  const { hvacSvc, receive, sent } = aCoach({
    circuits: { acLoad: { circuits: { 5: { refName: 'electric', type: 'fuelSource', canMessages } } } },
  })
  for (const status of [OFF, ON, SHED]) {
    receive('1FFBF', [5, 0xff, status])
    hvacSvc.activateFuelSource('electric')
  }
  expect(sent.map(frame => frame.slice(9, 11))).toEqual(['01', '02', '02'])
})
