/*
 * Drives a whole panel against the simulated audio and video devices of a coach, and compares what
 * the panel believes with what the devices do. Commands start at av_qvCtrl; the proof comes from
 * the state of the devices, from the feedback that the panel has saved, or from the lines handed
 * to `tell`. The tests first wait for the zones, the circuits or the connection they need, because
 * these come about over time. The clock is fake, so things move on only while a test waits or
 * advances it.
 */
import { expect, test, vi } from 'vitest'
import { commandIn } from '../../classes/AV/IrCodeFile'
import { AudioVideo } from '../../simulator/coach/AudioVideo'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

test('a panel away from the coach drives its devices through the gateway, and hears what they report', async () => {
  const { panel, coach } = aSimulatedCoach({ coach: 'audioVideo' })
  const { SocketSvc, av_qvCtrl, av_qv_Svc, webSocketSvc } = panel
  const device = (name: string) => coach.find(AudioVideo).find(name)
  await eventually(() => expect(Object.keys(av_qv_Svc.zones)).toEqual(['living', 'bedroom']))
  SocketSvc.switchConnection()
  await eventually(() => expect([SocketSvc.isReady(), webSocketSvc.gcDeviceList.size]).toEqual([true, 1]))

  av_qvCtrl.selectZone('living')
  const satellite = Object.values(av_qvCtrl.navigation.living).find(({ type }) => type === 'satellite')
  if (satellite) av_qvCtrl.switchDevice(satellite)
  await eventually(() => expect([device('Satellite').isOn, device('Receiver').input]).toEqual([true, 'A1']))
  av_qvCtrl.buttonPress('channelUp')
  // These keys are pressed on the player itself and not on the panel, so the panel can learn of
  // "PLAY" only from what the player reports.
  for (const key of ['powerOn', 'play']) device('Blu-ray').press(key, key)
  await eventually(() =>
    expect(av_qv_Svc.savedFeedbacks).toMatchObject({
      OppoBluray: { '192.168.124.70': { playback: 'PLAY' } },
      DirecTV: { '192.168.124.52': { channel: 3 } },
      IntegraReceiver: { '192.168.124.60': { volume: '20.0' } },
    }),
  )
})

test('what a zone watches is known until "Power" or another coach, also with a new configuration', async () => {
  const { coach, module, panel, platform } = aSimulatedCoach({ coach: 'audioVideo' })
  const { Settings, SocketSvc, av_qvCtrl, av_qv_Svc, settingsCtrl } = panel
  // These are the devices of the simulated coach, looked up once. Their `isOn` tells what really
  // happened, whatever the panel shows.
  const devices = ['Living TV', 'Matrix', 'Receiver', 'Blu-ray'].map(name => coach.find(AudioVideo).find(name))
  const pass = (seconds: number) => vi.advanceTimersByTimeAsync(1000 * seconds)
  /** Opens the living room: whether the player is marked there, and whether what it tells is found. */
  const open = async () => {
    // Exactly two zones are awaited. That also proves further down that the added zone "bunk" does
    // not come back with the next coach.
    await eventually(() => expect([SocketSvc.isReady(), Object.keys(av_qv_Svc.zones).length]).toEqual([true, 2]))
    av_qvCtrl.selectZone('living')
    await pass(1)
    const player = Object.values(av_qvCtrl.navigation.living).find(({ type }) => type === 'bluray')
    return { player, known: [player?.state, av_qv_Svc.activeFeedbackDevice.ipProtocol] }
  }
  const watch = async () => {
    const { player } = await open()
    if (player) av_qvCtrl.switchDevice(player)
    await pass(5)
    expect(devices.map(({ isOn }) => isOn)).toEqual([true, true, true, true])
  }
  // Returns the state of the devices five seconds after "Power": four times false if the panel
  // still knew what was being watched, four times true if it had nothing to turn off.
  const power = async () => {
    av_qvCtrl.masterPower()
    await pass(5)
    return devices.map(({ isOn }) => isOn)
  }

  await watch()
  // A new configuration arrives while the player is on. The zone must be opened again afterwards,
  // and the mark and the feedback device must both have survived.
  settingsCtrl.downloadUpdate()
  await pass(5)
  expect((await open()).known).toEqual([true, 'OppoBluray'])
  expect(await power()).toEqual([false, false, false, false])

  // The next coach is of the same model, with the same devices, but without what the owner has added to his.
  await watch()
  // An empty zone is what the owner adds to his own coach; it makes three zones, where the
  // configuration of the coach has two.
  av_qv_Svc.zones.bunk = {}
  av_qv_Svc.updateConfigAV()
  Settings.knownCoachId = 'VARDANE-271828'
  // Kept so that the network can be given back below. While fetch fails, the panel cannot load a
  // configuration for the other coach, and the zones of the last one must be gone instead of
  // lingering.
  const { fetch } = platform
  platform.fetch = () => Promise.reject(new TypeError('No network'))
  module.dropLink()
  await pass(30)
  expect(Object.keys(av_qv_Svc.zones)).toEqual([])
  platform.fetch = fetch
  expect((await open()).known).toEqual([false, undefined])
  // The devices are still on from the second `watch`. "Power" leaves them so, because the panel no
  // longer takes them for something that it turned on in this coach.
  expect(await power()).toEqual([true, true, true, true])
})

test('a gateway that gets its address late is offered once the owner sets up the devices', async () => {
  const { panel, coach } = aSimulatedCoach({ coach: 'audioVideo' })
  await eventually(() => expect(panel.SocketSvc.isReady()).toBe(true))
  // The address is added only after the panel is ready, so the list has to be asked for anew when
  // the setup menu opens.
  coach.network.irGateways.push('192.168.124.99')
  panel.av_qvCtrl.setupMenu()
  await eventually(() => expect(panel.av_qv_Svc.ipList).toContain('192.168.124.99'))
})

test('the hand-held remote switches the subwoofer for a panel away from the coach', async () => {
  const { panel, coach, relay } = aSimulatedCoach({ coach: 'audioVideo' })
  await eventually(() => expect(panel.RootState.circuits.subwoofer).toBeDefined())
  panel.SocketSvc.switchConnection()
  await eventually(() => expect(panel.SocketSvc.isReady()).toBe(true))
  const subwoofer = coach.lights.find('subwoofer')
  // The two presses name their key differently, once bare and once with "remote:" before it. Both
  // forms must get through to the subwoofer.
  relay.pressHandheld('AVOn')
  await eventually(() => expect(subwoofer.isOn).toBe(true))
  relay.pressHandheld('remote:AVOff')
  await eventually(() => expect(subwoofer.isOn).toBe(false))
})

test('every source of the coach does what its icon promises', async () => {
  const told: string[] = []
  const { panel } = aSimulatedCoach({ coach: 'audioVideo', tell: line => told.push(line) })
  const { av_qvCtrl, av_qv_Svc, bleSocketSvc } = panel
  await eventually(() => expect([Object.keys(av_qv_Svc.zones).length, bleSocketSvc.isReady]).toEqual([2, true]))
  const done: Record<string, string> = {}
  for (const zone of ['living', 'bedroom']) {
    av_qvCtrl.selectZone(zone)
    for (const icon of Object.values(av_qvCtrl.navigation[zone])) {
      // Emptied in place, because the `tell` callback goes on pushing into this same array. Each
      // icon is thus charged only with the lines of its own three seconds.
      told.length = 0
      av_qvCtrl.switchDevice(icon)
      await vi.advanceTimersByTimeAsync(3000)
      done[`${zone} ${av_qv_Svc.deviceList[icon.key].deviceName}`] = told.join(', ')
    }
  }
  // The icons are pressed one after another on one coach, so each line depends on what the earlier
  // ones left behind: "Satellite turns off" appears under the Blu-ray player because the satellite
  // receiver was still on. The order within a line counts too. Icons that are not listed here are
  // not checked, as toMatchObject ignores further keys.
  expect(done).toMatchObject({
    'living Living TV': 'Living TV turns on, Receiver turns on, Receiver takes TV, Living TV takes TV',
    'living Antenna': 'Living TV takes hdmi3, Receiver takes TV',
    'living Blu-ray':
      'Living TV takes hdmi1, Matrix takes B1, Receiver takes A1, Blu-ray turns on, Satellite turns off',
    'living Dash Radio': 'Dash Radio turns on',
    'living Receiver': 'Receiver does "FM"',
    'bedroom Stick': 'Stick turns on',
    'bedroom Sound Bar': 'Bedroom TV takes TV, Sound Bar takes optical 1',
  })
})

test('every key of every remote is heard', async () => {
  const told: string[] = []
  const { panel } = aSimulatedCoach({ coach: 'audioVideo', plain: true, tell: line => told.push(line) })
  const { av_qvCtrl, av_qv_Svc, bleSocketSvc } = panel
  await eventually(() => expect([Object.keys(av_qv_Svc.zones).length, bleSocketSvc.isReady]).toEqual([2, true]))
  av_qvCtrl.selectZone('living')
  const unheard: string[] = []
  for (const icon of Object.values(av_qvCtrl.navigation.living)) {
    av_qvCtrl.switchDevice(icon)
    await vi.advanceTimersByTimeAsync(3000)
    // Read only after the switch, since the remote belongs to the device that was just chosen.
    const { key, remoteIR } = av_qvCtrl.remote.living
    const keys = Object.keys(remoteIR ?? {}).filter(
      name => commandIn(remoteIR, name)?.command && !name.includes('power'),
    )
    // Without this a remote with no usable keys would pass, as the loop below would have nothing
    // to press.
    expect(keys.length).toBeGreaterThan(5)
    for (const name of keys) {
      told.length = 0
      av_qvCtrl.buttonPress(name)
      // Ends the press at once, so that a held key does not repeat and spoil the count of lines.
      av_qvCtrl.endRepeat()
      await vi.advanceTimersByTimeAsync(50)
      // Exactly one line is right. Silence and a doubled command both count as unheard, and the
      // entry shows which it was: nothing after the name, or the lines that came.
      if (told.length !== 1) unheard.push(`${key} ${name} ${told}`)
    }
  }
  expect(unheard).toEqual([])
})
