/*
 * Drives the older AV screen, avCtrl with its avSvc, on a panel that has another screen on view,
 * and checks what goes out to the devices as time passes. anOlderScreen hands zones and devices to
 * avSvc and then has avCtrl load the den; a test touches an icon, lets the clock run and reads the
 * command texts from heard. Both screens can get the same messages, so some tests also look at
 * what the screen on view answers, shows or stores.
 */
import { expect, test, vi } from 'vitest'
import type { IrCodeFile } from '../../../classes/AV/IrCodeFile'
import { anAvPanel, listOf } from './anAvPanel'

const plug = (deviceKey: string, type = '') => ({ deviceKey, type })

/** A den with a television behind a receiver, whose second zone plays on the patio. */
const zones = {
  den: {
    name: 'Den',
    tv: { ...plug('tv', 'display'), input: { hdmi1: plug('amp', 'switch') } },
    amp: {
      ...plug('amp', 'switch'),
      irCodeLocation: 'Amp Zone 1.json',
      receiverAct: true,
      input: { hdmi1: plug('sat', 'satellite'), hdmi2: plug('dvd', 'bluray') },
      output: { hdmi1: plug('tv') },
      zone2: { Out: plug('patio') },
    },
  },
}

/** The commands of a device, whose texts say what they are: "amp A1". */
function commands(name: string): IrCodeFile {
  const texts = 'powerOn powerOff A1 B1 hdmi1'.split(' ').map(key => [key, { command: `${name} ${key}` }])
  // The number put into the placeholder tells a first sending from a repeat: with frequency 3 a
  // held key gives 'sat 1' and then 'sat 3'.
  const up = { command: `${name} {{frequency}}`, repeat: 100, frequency: 3 }
  return { IR: { type: { control: 'IRControl' }, ...Object.fromEntries(texts), up } }
}

/** The older screen with these devices, beside the one on view, which has others. */
function anOlderScreen() {
  // No device record names 'Amp Zone 2'. It exists as a file, so its commands are heard when the
  // second zone is found by way of 'Amp Zone 1.json'.
  const models = { tv: 'tv', amp: 'Amp Zone 1', sat: 'sat', dvd: 'dvd' }
  const panel = anAvPanel({
    zones: { cab: {} },
    files: Object.fromEntries([...Object.values(models), 'Amp Zone 2'].map(name => [`${name}.json`, commands(name)])),
  })
  const { avCtrl, avSvc } = panel
  const devices = Object.entries(models).map(([key, model]) => [key, { irCodeLocation: `${model}.json` }])
  avSvc.takeAvData({ zones, deviceList: listOf(Object.fromEntries(devices)) })
  avCtrl.loadAV('den')
  return Object.assign(panel, {
    touch: (key: string) => void avCtrl.switchDevice(avCtrl.navigation.den[key]),
  })
}

test('the second zone of a receiver is turned on, over and off with the first', async () => {
  const { avCtrl, heard, touch } = anOlderScreen()
  touch('sat')
  expect((await heard()).toSorted()).toEqual(['Amp Zone 1 powerOn', 'Amp Zone 2 powerOn', 'sat powerOn', 'tv powerOn'])
  // Sources are chosen after the power is on. The sat is plugged into hdmi1 of the amp, which
  // gives A1, and the dvd into hdmi2, which gives B1; the tv goes to hdmi1, where the amp is.
  expect((await heard(200)).toSorted()).toEqual(['Amp Zone 1 A1', 'Amp Zone 2 A1', 'tv hdmi1'])
  touch('dvd')
  expect(await heard(100)).toEqual(expect.arrayContaining(['Amp Zone 1 B1', 'Amp Zone 2 B1']))
  avCtrl.masterPower()
  expect(await heard(1000)).toEqual(expect.arrayContaining(['Amp Zone 1 powerOff', 'Amp Zone 2 powerOff']))

  touch('amp')
  expect(await heard()).toEqual(['tv powerOn', 'Amp Zone 1 powerOn'])
  expect(await heard(200)).toContain('Amp Zone 2 powerOn')
  avCtrl.masterPower()
  await heard()
  // Turning off before any time has passed must cancel the pending switch, so nothing is heard,
  // neither powerOn nor powerOff. The heard() before this takes out what the earlier masterPower
  // sent.
  touch('sat')
  avCtrl.masterPower()
  expect(await heard(1000)).toEqual([])
})

test('a held key is repeated soon; the screen on view shows nothing of all this', async () => {
  const { RootState, avCtrl, heard, touch } = anOlderScreen()
  touch('sat')
  await heard(1000)
  expect(RootState).toMatchObject({ displayProgressBar: false, loadMsg: '', showAVremote: false })
  avCtrl.buttonPress('up')
  expect(await heard(310)).toEqual(['sat 1', 'sat 3'])
  avCtrl.endRepeat()
  expect(await heard(1000)).toEqual([])
})

test('its icons have an order and pictures of their own', () => {
  const { avCtrl } = anOlderScreen()
  const icons = Object.entries(avCtrl.navigation.den).map(([key, { image }]) => [key, image])
  expect(icons).toEqual([
    ['TV', 'img/fonts/tv_ico.svg'],
    ['sat', 'img/fonts/satellite_ico.svg'],
    ['dvd', 'img/fonts/bluRay_ico.svg'],
    ['amp', 'img/fonts/radio_ico.svg'],
  ])
  expect(avCtrl.getImage('roku')).toBe('NO')
})

test('other phones get no answer, and the module keeps its devices', async () => {
  const { Settings, avCtrl, avSvc, emitted, says } = anOlderScreen()
  const told = { zones: { living: 'none' } }
  says('syncSatelliteSelection', told)
  // The message is compared as well, since inmotion has to be added to a copy and not to the
  // object that was received.
  expect([avSvc.satelliteSelection, told]).toEqual([{ ...told, inmotion: true }, { zones: { living: 'none' } }])
  expect(emitted).toEqual([])
  says('syncSatelliteSelection', {})
  // This comes from the screen on view.
  expect([avSvc.satelliteSelection, emitted.splice(0)]).toEqual([undefined, [['syncSatelliteSelection']]])
  avCtrl.forgetCoach()
  avSvc.forgetCoach()
  avCtrl.deleteDevice('sat')
  await vi.advanceTimersByTimeAsync(1000)
  expect([emitted, Settings.avData]).toEqual([[], null])
})

test('what zones watch is told once they have settled', async () => {
  const { avCtrl, emitted } = anOlderScreen()
  const told = () => emitted.splice(0).filter(([event]) => event === 'updateAVRemotes').length
  avCtrl.syncDevices()
  await vi.advanceTimersByTimeAsync(200)
  avCtrl.masterPower()
  // masterPower starts the wait of 500 ms anew: a wait counted from syncDevices would end 300 ms
  // into these 499.
  await vi.advanceTimersByTimeAsync(499)
  expect(told()).toBe(0)
  await vi.advanceTimersByTimeAsync(1)
  expect(told()).toBe(1)
})

test('a device that was edited here has its new address on the screen on view, too, and keeps its way to be controlled', () => {
  const { Settings, avCtrl, avSvc, av_qv_Svc } = anOlderScreen()
  avSvc.deviceList.sat.controlDeviceAddress = { deviceControl: 'IR' }
  avCtrl.fillForm('sat')
  avCtrl.form.GCAddress = '10.0.0.5'
  avCtrl.saveEditedDevice()
  const edited = { GCAddress: '10.0.0.5', controlDeviceAddress: { GCAddress: '10.0.0.5', deviceControl: 'IR' } }
  expect(av_qv_Svc).toMatchObject({ zones, deviceList: { sat: edited } })
  expect(JSON.parse(JSON.parse(String(Settings.avData)).data.avData.deviceList)).toMatchObject({ sat: edited })
})

test.each([['AVOn'], [''], [undefined], [{ key: 'AVOff' }], [['AVOff']]])('the hand-held remote says %j', told => {
  const { dgnSvc, says } = anAvPanel()
  const configCan = vi.spyOn(dgnSvc, 'configCan')
  says('avHandheld', told)
  // Being a string is what counts, whatever it says; an object or a list must not lead to
  // configCan, even with a command inside.
  expect(configCan.mock.calls).toEqual(typeof told === 'string' ? [['subwoofer', 'on']] : [])
})

test('the key of what a Rero plays is marked', () => {
  const { avSvc } = anAvPanel()
  const marked = [7, 2, 3, 9, 7].map(source => {
    avSvc.RERO_STATUS([0, 0, 0, 0, source, 0, 0, 0])
    // The spread keeps a picture of each step. Marks stay from message to message, so the order of
    // the sources matters: 7 gives one entry at first, but three at the end.
    return { ...(avSvc.savedFeedbacks.rero as object as { CAN: object }).CAN }
  })
  expect(marked).toEqual([
    { 'row1-1': false },
    { 'row1-1': false, 'row2-2': true },
    { 'row1-1': false, 'row2-2': false, 'row3-2': true },
    { 'row1-1': true, 'row2-2': false, 'row3-2': true },
    { 'row1-1': false, 'row2-2': false, 'row3-2': true },
  ])
})
