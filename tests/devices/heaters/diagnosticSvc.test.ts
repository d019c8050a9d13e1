/*
 * Checks DiagnosticSvc, which reads the same heater frames by rules of its own. The tests call its
 * methods directly instead of sending frames through the coach. It shares circuits and message
 * center with that coach, so its effects show there as well as in its own status and list of
 * faults.
 */
import { expect, test, vi } from 'vitest'
import { DiagnosticSvc } from '../../../app/devices/heaters/diagnosticSvc'
import { anAquaHot } from './anAquaHot'

const [GREEN, BLACK, RED] = ['rgba(0,255,0,1)', 'rgba(0,0,0,1)', 'rgba(255,0,0,1)']

function anOlderHeater() {
  const coach = anAquaHot({ diesel: { color: GREEN }, electric: {} })
  const { messageCenterSvc } = coach
  // The coach itself is handed over as the set of services that DiagnosticSvc works with, so both
  // see the same circuits.
  const heater = new DiagnosticSvc(coach)
  messageCenterSvc.addNotificationGroup('aquaHotReporter', { groupTitle: 'Aqua-Hot' })
  heater.createNotifications()
  return {
    ...coach,
    heater,
    status: () => heater.waterHeaterStatus.waterHeater1,
    told: () => messageCenterSvc.shown.map(({ notification }) => notification.message),
  }
}

// The rows start with the second byte, since heater number and trailing zeros are added below. The
// last column is the state and colour of the burner's key: in the last row the burner runs, so its
// state is true, but the fault turns it red.
test.each<[number[], object, string[], unknown[]]>([
  [
    [0x21, 0x01],
    { combustion: 'ON', electric: 'ON', electricHigh: 'ON', heatingZone1: 'HOT WATER' },
    [],
    [true, GREEN],
  ],
  // It has neither a high nor an automatic mode.
  [[0xc2, 0x01], { combustion: 'OFF', electric: 'OFF', electricHigh: 'OFF' }, [], [false, BLACK]],
  [[0x00, 0x04], { combustion: 'STANDBY', combustionHome: 'OFF' }, [], [false, BLACK]],
  [[0xee, 0x01], { combustion: 'Error', electric: 'ERROR' }, ['combustion', 'electric'], [false, BLACK]],
  [[0x01, 0, 0, 0, 0, 0x10, 0x40], { sensorStatusLowLevel: 'FULL' }, ['burnerFault'], [true, RED]],
])('the second status %j', (data, readings, faults, burner) => {
  const { RootState, heater, status } = anOlderHeater()
  heater.WATERHEATER_STATUS_2([1, ...data, 0, 0, 0, 0, 0, 0].slice(0, 8))
  expect(status()).toMatchObject(readings)
  expect(heater.waterheaterStatusArr).toEqual(faults)
  expect([RootState.circuits.diesel.state, RootState.circuits.diesel.color]).toEqual(burner)
})

test('a heater that is off has forgotten its faults, but the message center has not', () => {
  const { heater, status, told } = anOlderHeater()
  heater.WATERHEATER_STATUS_2([1, 0, 0, 0, 0, 0, 0, 0x01])
  // Three accounts of one frame differ here: the list of faults is empty, the status still says
  // FAULT and the message stays up.
  expect([heater.waterheaterStatusArr, status().status, told()]).toEqual([[], 'FAULT', ['SENSOR ERROR: ADD FLUID']])
})

test.each([
  ['A600D', 2, 'BoostPump2'],
  ['A450D', 2, 'ElectricHigh'],
])('the third status of an %s', (model, majorFirmwareRev, output) => {
  const { heater, status } = anOlderHeater()
  // Keeps the expected error out of the test output and records it for the check at the end.
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  heater.aquaHotReporter = { model, majorFirmwareRev } as DiagnosticSvc['aquaHotReporter']
  // For an A600D 0x02 means the second boost pump, for an A450D the high electric element. The
  // 0x60 gives boost pump 1 an output of 2 (OVER CRT) and a temperature of 1 (TEMP HIGH).
  heater.WATERHEATER_STATUS_3([1, 0, 0, 0, 0, 0, 0x02, 0x60])
  expect(heater.waterheaterStatusArr).toEqual([`outputStatus${output}OverCrt`, 'outputStatusBoostPump1OverCrt'])
  // There is no such fault.
  expect(status().tempStatusBoostPump1).toBe('TEMP HIGH')
  expect(error).toHaveBeenCalledWith('Aqua-Hot Error Not Recognized!', 'tempStatusBoostPump1TempHigh')
})

test('a fault in the list of those that the heater has stays when its place becomes free', () => {
  const { heater } = anOlderHeater()
  const list = (code: number) => {
    heater.setCurrentFaultStatus([0, code, 255, 255, 255, 255, 255, 255])
    return [...heater.waterheaterStatusArr]
  }
  const [PUMP_1, PUMP_2, NONE] = [0, 1, 255]
  // The calls build on one another, all for the same place. Going from code 0 to 1 only removes
  // the fault of pump 1; the repeated 1 raises that of pump 2. The 255 then frees the place but
  // removes nothing.
  expect([PUMP_1, PUMP_2, PUMP_2, NONE].map(list)).toEqual([
    ['outputStatusPump1OverCrt'],
    [],
    ['outputStatusPump2OverCrt'],
    ['outputStatusPump2OverCrt'],
  ])
})
