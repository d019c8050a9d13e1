/*
 * Checks which module versions count as out of date, which bundle address they get, and how the
 * reminder about old firmware is put off and comes back. Versions are written straight into a
 * panel and setServerVersion() runs on them, so these cases need no link. A restart is played by
 * building another panel from what the first one stored, with the clock moved on. The network
 * cable case runs a whole simulated module instead.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'
import { aSimulatedCoach } from '../simulator/aSimulatedCoach'

const store = 'https://firmware.halvorn.example/'
const DAY = 86_400_000

/** A panel that has just synced with a module of these versions. */
function aPanelWith({ ble = '05.02', stm = '02.28', esp = '01.16', hardware = '02.00', stored = {} }) {
  const panel = aPanel({ stored })
  Object.assign(panel.Settings, { bleVersion: ble, stmVersion: stm, wifiVersion: esp })
  panel.bleSocketSvc.hwVersion = hardware
  // The versions must be in place before this call, so that whatever it works out rests on them.
  panel.bleSocketSvc.setServerVersion()
  return panel
}

// Versions left out of a row take the defaults above, which are up to date. For hardware 02.00 an
// STM version below 02.10 is past updating, and 02.095 is still below it, although 95 is more than
// 10. Hardware 01.00 accepts STM 01.23, but written as 1.00 it is not recognised, and the same
// version then counts as too old.
test.each([
  [{}, false, false],
  [{ esp: '01.15' }, true, false],
  [{ ble: '5.2' }, false, false],
  [{ stm: '02.09' }, true, true],
  [{ stm: '02.095' }, true, true],
  [{ stm: '02.10' }, true, false],
  [{ stm: '02.11h' }, true, false],
  [{ hardware: '01.00', stm: '01.23' }, false, false],
  [{ hardware: '01.00', stm: '01.16' }, true, true],
  [{ hardware: '1.00', stm: '01.23' }, true, true],
])('a module of %j is out of date: %s, past updating: %s', (versions, fwIsOutOfDate, hardwareNeedsReplaced) => {
  expect(aPanelWith(versions).bleSocketSvc).toMatchObject({ fwIsOutOfDate, hardwareNeedsReplaced })
})

test.each([
  [{ hardware: '01.00', ble: '05.01' }, 'N05.01_S01.25_E01.15', 'N03.16(SD%2BAPP)_S01.20_E01.12a'],
  [{ hardware: '01.00', ble: '05.00' }, 'N05.01(BL%2BSD%2BAPP)_S01.25_E01.15', 'N03.16(SD%2BAPP)_S01.20_E01.12a'],
  [{ ble: '05.01' }, 'N05.02_S02.28_E01.16', 'N03.16(SD%2BAPP)_S02.11h_E01.13'],
  [{ ble: '05.00' }, 'N05.01(BL%2BSD%2BAPP)_S02.19_E01.15', 'N03.16(SD%2BAPP)_S02.11h_E01.13'],
])('a module of %j gets bundle %s', (versions, latest, previous) => {
  const { bleSocketSvc } = aPanelWith(versions)
  // Every object inherits toString, so this name shows that the lookup does not hand out an
  // inherited function as if it were a bundle.
  const bundles = ['latest', 'previous', 'latestESP', 'toString'].map(type => bleSocketSvc.getVersionsToUpdateTo(type))
  const address = (name: string) => `${store}vardane_bundle_${name}.qpk`
  expect(bundles).toEqual([address(latest), address(previous), address('E01.16'), undefined])
})

test('before the first sync there is no bundle', () => {
  const { bleSocketSvc } = aPanel({ stored: { hwVersion: '02.00' } })
  expect(bleSocketSvc).toMatchObject({ currentSTMVersion: '02.28', appRestartTimerLength: 60_000 })
  expect(bleSocketSvc.getVersionsToUpdateTo('latest')).toBe('')
})

test('the owner is reminded of old firmware when he wants to be', () => {
  const panel = aPanelWith({ esp: '01.15' })
  const { RootState, bleSocketSvc, platform } = panel
  expect(bleSocketSvc.fwOutOfDateWarning).toBe(true)
  expect(RootState.wifiInternetStatus).toBe('checking')

  bleSocketSvc.setChoice({ id: 1 })
  bleSocketSvc.closeFwUpdateScreen()
  const restarted = (later: number) => {
    const stored = { fwUpdateReminders: platform.storage.get('fwUpdateReminders') ?? '' }
    const [{ isUserAnswer, enabledTime }] = JSON.parse(stored.fwUpdateReminders)
    expect([isUserAnswer, enabledTime]).toEqual([false, 0])
    // Time moves before the new panel is built, and it adds up: the first restart comes exactly
    // one day after the answer, the second a millisecond later, which is when the warning returns.
    vi.setSystemTime(Date.now() + later)
    return aPanelWith({ esp: '01.15', stored }).bleSocketSvc.fwOutOfDateWarning
  }
  expect(bleSocketSvc.fwOutOfDateWarning).toBe(false)
  expect(restarted(DAY)).toBe(false)
  expect(restarted(1)).toBe(true)
})

test('the page on old firmware notices a network cable', async () => {
  const { panel, module } = aSimulatedCoach({ firmware: { wifi: '01.15' } })
  const { RootState, bleSocketSvc } = panel
  const told = async (seconds: number) => {
    await vi.advanceTimersByTimeAsync(1000 * seconds)
    return RootState.ethernetStatus
  }
  expect([await told(60), bleSocketSvc.fwOutOfDateWarning]).toEqual([expect.stringContaining('cable'), true])
  module.ethernet.isPlugged = true
  expect(await told(30)).toBe('No issues detected')
  bleSocketSvc.closeFwUpdateScreen()
  module.ethernet.isPlugged = false
  // Once the page is closed the status is no longer refreshed, so the pulled cable leaves the last
  // text standing.
  expect(await told(60)).toBe('No issues detected')
})

test('support is called on its number', () => {
  const { bleSocketSvc, platform, build } = aPanel()
  bleSocketSvc.callSupport()
  expect(platform.dialled).toEqual([build.supportTelephone])
})
