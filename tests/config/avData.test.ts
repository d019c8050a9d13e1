import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'
import { aFileStore } from './fileStore'

const [salon, galley] = [{ zones: '{"salon":{}}' }, { zones: '{"galley":{}}' }]

test.each<[why: string, stored: string | undefined, devices: object | undefined]>([
  ['nothing', undefined, undefined],
  ['no record', 'broken', undefined],
  ['the devices by themselves', JSON.stringify(salon), salon],
  ['the devices of a coach', JSON.stringify({ avData: salon }), salon],
  ['those of an owner', JSON.stringify({ data: { avData: salon }, avData: galley }), salon],
  ['those of the floor plan', JSON.stringify({ data: { BavData: galley, avData: salon } }), galley],
])('where the phone has stored %s', (_, stored, devices) => {
  const { RootState, Settings, av_qv_Svc, configLoaderSvc } = aPanel({ stored: stored ? { avData: stored } : {} })
  RootState.selectedFloorPlan = 'B'
  av_qv_Svc.customAV = true
  const record = configLoaderSvc.saveAV(Settings.avData)
  configLoaderSvc.populateAVData(record)
  configLoaderSvc.updateCachedObj(record)
  expect(av_qv_Svc.avData).toEqual(devices && { ...devices, customAV: true })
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
    expect(av_qv_Svc).toMatchObject({ makes: ['Brinley'], makeAndModel: { Brinley: { S1: {} } }, avData: salon })
    expect(JSON.parse(String(Settings.avData))).toEqual({ data: 1, avData: salon })
  }
})
