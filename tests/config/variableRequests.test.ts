/*
 * Checks which frames configLoaderSvc puts on the link for the variables of a configuration, and
 * what else a request for them sets off, namely the choice of the climate zone or screen on which
 * the panel opens. A coach is built from configuration parts, requestCvs is called, and the frames
 * that went out are compared as text in `sent`. The requests go out asynchronously, so the tests
 * let them settle, or move the clock on, before they compare.
 */
import { expect, test, vi } from 'vitest'
import { aCoach, aDocument } from '../coach'
import { aPanel } from '../panel'
import { settle } from '../settle'

/**
 * One circuit of each kind that matters: a timer without a bank, a status with bank 1, and one
 * whose `conditional: false` keeps it out of the requests.
 */
const agsStatus = {
  circuits: {
    5: { refName: 'quietTime', type: 'timer' },
    189: { refName: 'version', type: 'status', cvBank: '1' },
    200: { refName: 'elsewhere', type: 'status', conditional: false },
  },
}

/**
 * The first two frames go out for any of these configurations. The others carry QMDInstance 81,
 * the circuit number in hex and the bank as the upper digit: 189 with bank 1 becomes BD 1F, and 5
 * without a bank becomes 05 0F.
 */
const requests = [
  '19FF9500 01 FF FF FF FF FF FF FF',
  '19FF9500 02 FF FF FF FF FF FF FF',
  '19FED900 FF 81 05 0F FF FF D3 FF',
  '19FED900 FF 81 BD 1F FF FF D3 FF',
]

test('on the local link the variables are asked for on every connection', async () => {
  const { configLoaderSvc, sent } = aCoach({ QMDInstance: '81', circuits: { agsStatus } })
  configLoaderSvc.requestCvs()
  await settle()
  configLoaderSvc.requestCvs()
  await settle()
  expect(sent).toEqual([...requests, ...requests])
})

test('on the remote link once', async () => {
  const { configLoaderSvc, Settings, sent } = aCoach({ QMDInstance: '81', circuits: { cvCircuits: agsStatus } })
  Settings.activeSvc = 'remote'
  configLoaderSvc.requestCvs()
  configLoaderSvc.requestCvs()
  await settle()
  expect(sent).toEqual(requests)
})

// Two calls before the configuration is there must not lead to two sets of frames, hence one copy
// of the two fixed requests at the end.
test('before there is a configuration they wait for it, in one chain', async () => {
  const { configLoaderSvc, sent } = aPanel()
  configLoaderSvc.requestCvs()
  configLoaderSvc.requestCvs()
  vi.advanceTimersByTime(3000)
  configLoaderSvc.populateData({ data: aDocument() })
  expect(sent).toEqual([])
  await vi.advanceTimersByTimeAsync(3000)
  expect(sent).toEqual(requests.slice(0, 2))
})

test.each([
  ['hvac', 'rear', 'rear'],
  ['hvac', 'attic', 'front'],
  ['lights', 'rear', 'front'],
])('with the landing page %s and its zone %s the climate screen opens on %s', (customHomePage, customSubPage, zone) => {
  const { configLoaderSvc, hvacSvc } = aCoach({}, { stored: { customHomePage, customSubPage } })
  hvacSvc.hvacButtons = ['front', 'rear']
  configLoaderSvc.requestCvs()
  expect(hvacSvc.currentHvacZone).toBe(zone)
  // The stored zone is applied by the first request alone. A later one, as after a reconnection,
  // must not undo what the owner has chosen since.
  hvacSvc.currentHvacZone = 'front'
  configLoaderSvc.requestCvs()
  expect(hvacSvc.currentHvacZone).toBe('front')
})

test.each([
  ['floorHeat', 'floorHeat'],
  [undefined, 'floorHeat'],
  ['combi', 'externalHvacDevice'],
])('with the landing zone %s the panel opens on the screen %s', (customSubPage, screen) => {
  const { configLoaderSvc, navSvc } = aCoach(
    {
      hvacButtons: ['floorHeat', 'combi'],
      Hvac: { floorHeat: { zones: { front: {} } }, combi: { type: 'externalDevice' } },
    },
    { stored: { customHomePage: 'hvac', ...(customSubPage && { customSubPage }) } },
  )
  configLoaderSvc.requestCvs()
  expect(navSvc.currentScreen).toBe(screen)
})

test.each([
  [true, ['18EAFF00 DC FE 01 00 00 00 00 00']],
  [undefined, []],
])('the second load status is asked for when the configuration says so: %s', (requestOnStart, frames) => {
  const { configLoaderSvc, sent } = aCoach({ circuits: { dcLoad2: { requestOnStart, circuits: {} } } })
  configLoaderSvc.requestDcLoadStatus2()
  expect(sent).toEqual(frames)
})
