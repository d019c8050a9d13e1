/*
 * Checks several duties of the diagnostic service on a panel without a real coach: clearing the
 * EEPROM of a module, keeping the clear code out of the log, thinning out repeated errors, and
 * showing circuits by the hardware that was found. The clear code comes from the build settings
 * and the consent from the platform, so each test sets these before it calls the service.
 */
import { expect, test, vi } from 'vitest'
import { buildSettings } from '../../app/build'
import { Device } from '../../classes/Devices/Device'
import { DeviceList } from '../../classes/Devices/DeviceList'
import { aPanel } from '../panel'
import { aMessageLink, aTicket } from '../ReadAndWrite/messages'

// The instance goes in behind the first of the seven code bytes, which makes eight: A1, then 96,
// then B2 and the rest. With a refusal, a malformed instance or no code, nothing is sent.
test.each([
  ['clears the module that was named', '96', 'A1 B2 C3 D4 E5 F6 07', true, ['19FED900 A1 96 B2 C3 D4 E5 F6 07']],
  ['is given up', '96', 'A1 B2 C3 D4 E5 F6 07', false, []],
  ['needs one or two hex digits', '0x96', 'A1 B2 C3 D4 E5 F6 07', true, []],
  ['needs an instance', '', 'A1 B2 C3 D4 E5 F6 07', true, []],
  ['needs the clear code', '96', '', true, []],
])('an EEPROM clear %s', async (_, instance, epromClearCode, agreed, frames) => {
  const panel = aPanel({ build: { ...buildSettings, epromClearCode } })
  panel.platform.answer = agreed
  await panel.dgnSvc.clearEprom(instance)
  expect(panel.sent).toEqual(frames)
})

test('the clear code stays out of the log, which support may be reading', async () => {
  const panel = aPanel({ build: { ...buildSettings, epromClearCode: 'A1 B2 C3 D4 E5 F6 07' } })
  await panel.dgnSvc.clearEprom('96')
  // The frame is taken from the service and passed through a real message link, because that is
  // where its bytes would be logged. The link must send them in full and log asterisks.
  const [[frame]] = vi.mocked(panel.bleSocketSvc.sendCAN).mock.calls
  const { link, sent } = aMessageLink('connectionTypeEncrypted')
  await link.sendCAN(aTicket, frame)
  expect(sent).toEqual(['02: 03 20 D9 FE 19 A1 96 B2 C3 D4 E5 F6 07'])
  const levels = ['debug', 'log', 'info', 'warn', 'error'] as const
  const logged = levels.flatMap(level => vi.mocked(console[level]).mock.calls).join()
  expect(logged).toContain('1FED9:00:***')
  expect(logged).not.toContain('B2')
})

test('an error that comes again and again is logged now and then', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const { dgnSvc } = aPanel()
  const logged = [1, 2, 3, 4, 5, 6, 7].filter(() => {
    const before = error.mock.calls.length
    // The 2 is how many repeats are passed over between two entries, hence the calls 1, 4 and 7.
    dgnSvc.throwError('No zone', 2)
    return error.mock.calls.length > before
  })
  expect(logged).toEqual([1, 4, 7])
})

test('a circuit comes and goes with its condition, which may ask for a device', () => {
  const { dgnSvc, RootState } = aPanel()
  const heater = { refName: 'heater', conditional: "dgnSvc.hardwareList[0] === 'Aqua-Hot' && !$rootScope.coach.year" }
  dgnSvc.hardwareConditionalList = [heater]
  dgnSvc.evaluateHardwareConditions()
  expect(RootState.circuits).toEqual({})

  dgnSvc.deviceList = new DeviceList()
  const device = new Device({ DGN: 'FED8', SA: 0x44, data: [0, 0, 0, 0, 0, 0, 0, 0] })
  device.name = 'Aqua-Hot'
  dgnSvc.deviceList.devices[0x44] = device
  // The same device under a second address must not put its name in the hardware list twice.
  dgnSvc.deviceList.devices[0x46] = device
  dgnSvc.evaluateHardwareConditions()
  expect([dgnSvc.hardwareList, RootState.circuits]).toEqual([['Aqua-Hot'], { heater }])

  // The condition asks for a missing year, so giving one takes the heater out again: circuits are
  // removed as well as added.
  RootState.coach.year = '2020'
  dgnSvc.evaluateHardwareConditions()
  expect(RootState.circuits).toEqual({})
})
