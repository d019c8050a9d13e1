import { expect, test, vi } from 'vitest'
import { aDocument } from '../coach'
import { aPanel } from '../panel'
import { aFileStore } from './fileStore'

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
  RootState.selectedFloorPlan = 'B'
  const record = configLoaderSvc.saveAV(Settings.avData)
  configLoaderSvc.populateAVData(record)
  configLoaderSvc.updateCachedObj(record)
  expect(Object.keys(av_qv_Svc.zones)).toEqual(zones)
  if (devices) expect(JSON.parse(String(Settings.avData))).toMatchObject({ avData: devices })
  else expect(Settings.avData ?? undefined).toBe(stored)
})

test('the catalogue and the devices of the coach come from the file store, and stay where it is out of reach', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const panel = aPanel({ stored: { avData: '{"data":1}' } })
  const { Settings, av_qv_Svc, configLoaderSvc } = panel
  const documents = { 'avConfig.json': { Brinley: { S1: {} } }, 'avdata.json': { avData: salon } }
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
])('without the file store the devices are %s', async (_, stored, zone) => {
  const panel = aPanel({ stored: { avData: JSON.stringify(stored) } })
  await panel.configLoaderSvc.getAVData('https://files/avdata.json')
  expect(Object.keys(panel.av_qv_Svc.zones)).toEqual([zone])
})

test('the devices of a coach that was left meanwhile are not taken', async () => {
  const panel = aPanel()
  const { av_qv_Svc, configLoaderSvc } = panel
  aFileStore(panel, { 'avdata.json': { avData: salon } })
  const download = configLoaderSvc.getAVData('https://files/avdata.json')
  configLoaderSvc.populateData({ data: aDocument() })
  await download
  expect(av_qv_Svc.zones).toEqual({})
})
