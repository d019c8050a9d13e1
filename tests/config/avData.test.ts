/*
 * Follows the audio-video devices between the phone's stored settings, the file store and the
 * service that shows their zones. The stored text has had several shapes, so the tests pin which
 * one wins and that unreadable text is left alone. The later tests start downloads and change the
 * coach before they finish, so the points at which a promise is started and awaited are part of
 * what they check.
 */
import { expect, test, vi } from 'vitest'
import { aCoach, aDocument } from '../coach'
import { aPanel } from '../panel'
import { aFileStore } from './fileStore'

/**
 * zones may be a JSON text or a record, so one fixture has each form.
 */
const [salon, galley] = [{ zones: '{"salon":{}}' }, { zones: { galley: {} } }]

test.each<[why: string, stored: string | undefined, devices: object | undefined, zones: string[]]>([
  ['nothing', undefined, undefined, []],
  ['no record', 'broken', undefined, []],
  ['the devices by themselves', JSON.stringify(salon), salon, ['salon']],
  ['the devices of a coach', JSON.stringify({ avData: salon }), salon, ['salon']],
  ['those of an owner', JSON.stringify({ data: { avData: salon }, avData: galley }), salon, ['salon']],
  ['those of the floor plan', JSON.stringify({ data: { BavData: galley, avData: salon } }), galley, ['galley']],
])('where the phone has stored %s', (_, stored, devices, zones) => {
  const { RootState, Settings, av_qv_Svc, configLoaderSvc } = aPanel({ stored: stored ? { avData: stored } : {} })
  // Setting floor plan B makes BavData count before avData in the last row.
  RootState.selectedFloorPlan = 'B'
  // The three calls build on one another: the record that saveAV returns is shown by
  // populateAVData and then written back by updateCachedObj.
  const record = configLoaderSvc.saveAV(Settings.avData)
  configLoaderSvc.populateAVData(record)
  configLoaderSvc.updateCachedObj(record)
  expect(Object.keys(av_qv_Svc.zones)).toEqual(zones)
  if (devices) expect(JSON.parse(String(Settings.avData))).toMatchObject({ avData: devices })
  else expect(Settings.avData ?? undefined).toBe(stored)
})

/**
 * storedAV looks at avData first and at data.avData second, the reverse of the order that saveAV
 * follows in the table above.
 */
const devices = { zones: {}, deviceList: '{"tv":{}}' }
test.each([
  [{ avData: devices, data: { avData: salon } }, devices],
  [{ data: { avData: devices } }, devices],
  [devices, devices],
  [{ data: null }, undefined],
  [null, undefined],
])('the phone finds the devices in %j', (stored, found) => {
  const { configLoaderSvc } = aPanel({ stored: stored ? { avData: JSON.stringify(stored) } : {} })
  expect(configLoaderSvc.storedAV()?.avData).toEqual(found)
})

test('the catalogue and the devices of the coach come from the file store, and stay where it is out of reach', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const panel = aPanel({ stored: { avData: '{"data":1}' } })
  const { Settings, av_qv_Svc, configLoaderSvc } = panel
  const documents = { 'avConfig.json': { Brinley: { S1: {} } }, 'avdata.json': { avData: salon } }
  // The second round has an empty store, so the same expectations now prove that a failed download
  // keeps the catalogue, the zones and the stored text, including its unrelated data entry.
  for (const store of [documents, {}]) {
    aFileStore(panel, store)
    await configLoaderSvc.getAVConfig('https://files/avConfig.json')
    await configLoaderSvc.getAVData('https://files/avdata.json')
    expect(av_qv_Svc).toMatchObject({ makes: ['Brinley'], makeAndModel: { Brinley: { S1: {} } }, zones: { salon: {} } })
    expect(JSON.parse(String(Settings.avData))).toEqual({ data: 1, avData: salon })
  }
})

test.each([
  [
    'those of the file store before those that the owner has given up',
    { data: { avData: salon }, avData: galley },
    'galley',
  ],
  ['those that the owner has given up before none', { data: { avData: salon } }, 'salon'],
])('until the file store answers the devices are %s', (_, stored, zone) => {
  const { av_qv_Svc } = aCoach({ views: { avZone: true } }, { stored: { avData: JSON.stringify(stored) } })
  expect(Object.keys(av_qv_Svc.zones)).toEqual([zone])
})

test('devices in use stay so when the file store knows nothing new, and those that were set up meanwhile always', async () => {
  const panel = aPanel({ stored: { avData: JSON.stringify({ avData: salon }) } })
  const { av_qvCtrl, av_qv_Svc, configLoaderSvc } = panel
  const download = async (avData: object) => {
    aFileStore(panel, { 'avdata.json': { avData } })
    await configLoaderSvc.getAVData('https://files/avdata.json')
  }
  // Fetching the same devices again must not reset what is selected in a zone.
  av_qvCtrl.currentDevices.salon = 'tv'
  await download(salon)
  expect(av_qvCtrl.currentDevices).toEqual({ salon: 'tv' })
  av_qv_Svc.takeAvData(salon)
  // This download is started but not awaited, so updateConfigAV runs while it is under way.
  // Awaiting it first would let galley replace salon.
  const late = download(galley)
  av_qv_Svc.updateConfigAV()
  await late
  expect(Object.keys(av_qv_Svc.zones)).toEqual(['salon'])
})

test('the devices of a coach that was left meanwhile are not taken', async () => {
  const panel = aPanel()
  const { av_qv_Svc, configLoaderSvc } = panel
  aFileStore(panel, { 'avdata.json': { avData: salon } })
  const download = configLoaderSvc.getAVData('https://files/avdata.json')
  // Applying another document before the download is awaited marks its result as belonging to the
  // former coach, so no zones appear.
  configLoaderSvc.populateData({ data: aDocument() })
  await download
  expect(av_qv_Svc.zones).toEqual({})
})
