/*
 * Drives the local link through pairing, PIN, sync, loss, Bluetooth off, the switch to the remote
 * link, background and return. A test typically builds a panel with a fake module, provokes an
 * event on the connection, the link or the platform, lets fake time pass, and compares the flags
 * of the link with the states of the connections made so far. Both views are needed, since the
 * flags can be down while a connection is still open.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'
import { settle } from '../settle'
import { ADDRESS, aLinkedPanel, closing, type FakeModule, PIN } from './aModule'

type Panel = Awaited<ReturnType<typeof aLinkedPanel>>

const flags = ({ link }: Panel) => [link.isConnected, link.isAuthenticated, link.isSynced]
const readies = ({ heard }: Panel) => heard.filter(([event]) => event === 'ready').length
/**
 * Lists the connections made so far, oldest first, so the length also shows whether a new one was
 * opened: ['closed', 'open'] is one loss and one replacement.
 */
const states = ({ module }: Panel) => module.connections.map(({ state }) => state)

test('a paired module is connected, authenticated and synced by itself', async () => {
  const panel = await aLinkedPanel()
  expect(flags(panel)).toEqual([true, true, true])
  expect(panel.module.asked[0]).toBe(`authenticate ${PIN}`)
  expect(readies(panel)).toBe(1)
})

test('without a pairing nothing connects until the owner chooses a module, which then waits for its PIN', async () => {
  const panel = await aLinkedPanel({ paired: false })
  const { SocketSvc, Settings, link, module } = panel
  expect(module.connections).toEqual([])
  SocketSvc.pair('VARD-0042', ADDRESS)
  await settle()
  expect(flags(panel)).toEqual([true, false, false])
  expect(module.asked).toEqual([])
  expect(link.BLEName).toBe('VARD-0042')

  link.bleAuthenticatePin(PIN)
  await settle()
  expect(flags(panel)).toEqual([true, true, true])
  expect(Settings).toMatchObject({
    blePairedDevice: ADDRESS,
    blePairedDeviceName: 'VARD-0042',
    blePinCode: PIN,
    coachId: 'VARDANE-0042',
  })

  SocketSvc.pair('VARD-0043', 'C0:FF:EE:00:00:43')
  await closing()
  expect(states(panel)).toEqual(['open'])
})

test('a lost link is made anew, and a late drop of the old one says nothing', async () => {
  const panel = await aLinkedPanel()
  const { link, module, RootState } = panel
  // Set to true so that its reset shows: losing and remaking the link clears it. Later tests use
  // the same mark to prove that a link was left alone.
  RootState.dummyIgnitionRan = true
  const [old] = module.connections
  old.drop()
  await closing()
  expect(states(panel)).toEqual(['closed', 'open'])
  expect([flags(panel), RootState.dummyIgnitionRan, readies(panel)]).toEqual([[true, true, true], false, 2])
  // The old connection speaks up after its successor is in place. If its event still counted, it
  // would take down the flags of the new link.
  old.tell('event.disconnected')
  expect(flags(panel)).toEqual([true, true, true])
  expect(link.connection).toBe(module.connection)
})

test('Bluetooth that is switched off lowers every flag, and brings the module back once it is on', async () => {
  const panel = await aLinkedPanel()
  panel.link.bluetoothChanged({ status: 'disabled' })
  expect(flags(panel)).toEqual([false, false, false])
  panel.link.bluetoothChanged({ status: 'enabled' })
  await closing()
  expect(flags(panel)).toEqual([true, true, true])
  expect(states(panel)).toEqual(['closed', 'open'])
})

test('after the switch to the remote link nothing connects here until this link is chosen again', async () => {
  const panel = await aLinkedPanel()
  panel.link.setActive(false)
  panel.module.connection.drop()
  panel.link.bluetoothChanged({ status: 'enabled' })
  await closing()
  expect(states(panel)).toEqual(['closed'])
  panel.link.setActive(true)
  await settle()
  expect(flags(panel)).toEqual([true, true, true])
})

test('a link that becomes ready while the remote one is in use takes over as it is', async () => {
  const panel = await aLinkedPanel({
    prepare(module) {
      module.inReach = false
    },
  })
  panel.SocketSvc.setActiveSocket('remote')
  // The connection was begun before the switch to the remote link and is completed after it. It is
  // used as it is, so states holds one entry, and the local link becomes the active one.
  panel.module.connection.open()
  await closing()
  expect([panel.SocketSvc.activeSocket(), flags(panel), states(panel)]).toEqual(['local', [true, true, true], ['open']])
})

test.each([
  ['while it is authenticated', 'authenticate'],
  ['while it is synced', 'getWifiVersion'],
])('a link that is given up %s does not take the panel back', async (_, operation) => {
  const panel = await aLinkedPanel({ paired: false })
  const { link, SocketSvc } = panel
  // The extra argument of setTimeout is handed to done, so the answer '01.16' comes after 1000 ms,
  // when the remote link has been chosen. It must not lift a flag or raise 'ready' then.
  panel.module.answers[operation] = () => new Promise(done => setTimeout(done, 1000, '01.16'))
  SocketSvc.pair('VARD-0042', ADDRESS)
  await settle()
  link.bleAuthenticatePin(PIN)
  await settle()
  SocketSvc.setActiveSocket('remote')
  await vi.advanceTimersByTimeAsync(5000)
  expect([SocketSvc.activeSocket(), flags(panel), readies(panel)]).toEqual(['remote', [false, false, false], 0])
  expect(panel.Settings.blePinCode).toBe(PIN)
})

test.each(['authenticate', 'getWifiVersion'])(
  'what a lost link interrupted (%s) does not count for the next one',
  async operation => {
    const hanging = (module: FakeModule) => {
      // Never settles, so the step is still pending when the connection drops. It must leave no
      // authentication error behind and must not keep the next attempt from starting.
      module.answers[operation] = () => new Promise(() => {})
    }
    const { link, module } = await aLinkedPanel({ prepare: hanging })
    module.inReach = false
    module.connection.drop()
    await closing()
    expect(link).toMatchObject({ connecting: true, isConnected: false, authenticationLastError: '' })
  },
)

test('another module takes the place of one that is still being connected', async () => {
  const panel = await aLinkedPanel({ paired: false })
  const { SocketSvc, link, module } = panel
  module.inReach = false
  SocketSvc.pair('VARD-0042', ADDRESS)
  SocketSvc.pair('VARD-0043', 'C0:FF:EE:00:00:43')
  const [first, second] = module.connections
  // The first connection succeeds after the second module was chosen. That late success must not
  // count: the link keeps connecting, and the first connection ends up closed.
  first.settleConnect?.resolve()
  await settle()
  expect([link.connecting, link.isConnected]).toEqual([true, false])
  second.open()
  await closing()
  expect([flags(panel), link.BLEName, states(panel)]).toEqual([[true, false, false], 'VARD-0043', ['closed', 'open']])
})

test('in the background the link closes after a minute and stays closed; on return there is a new one', async () => {
  const panel = await aLinkedPanel()
  const { platform } = panel
  platform.raise('pause')
  expect(flags(panel)).toEqual([false, false, false])
  // The flags fall at once on pause, but the connection is kept for a while: still open at 59 s,
  // closed by 179 s, and without a successor until resume.
  await vi.advanceTimersByTimeAsync(59_000)
  expect(states(panel)).toEqual(['open'])
  await vi.advanceTimersByTimeAsync(120_000)
  expect(states(panel)).toEqual(['closed'])
  platform.raise('resume')
  await closing()
  expect([flags(panel), states(panel)]).toEqual([
    [true, true, true],
    ['closed', 'open'],
  ])
})

test.each<[string, (panel: Panel) => void]>([
  [
    'Bluetooth is switched on',
    ({ link, platform }) => {
      link.bluetoothChanged({ status: 'disabled' })
      platform.raise('pause')
      // These 90 seconds already exceed the minute allowed in the background. The connection
      // opened after them still gets a minute of its own, as the check at 50 s shows.
      vi.advanceTimersByTime(90_000)
      link.bluetoothChanged({ status: 'enabled' })
    },
  ],
  [
    'the remote link was in use',
    ({ SocketSvc, platform }) => {
      SocketSvc.setActiveSocket('remote')
      vi.advanceTimersByTime(90_000)
      platform.raise('pause')
    },
  ],
])('no link stays open in the background when %s', async (_, happens) => {
  const panel = await aLinkedPanel()
  happens(panel)
  // The checks at 50 s and 70 s lie on either side of the minute, so closing too early fails as
  // well as not closing.
  await vi.advanceTimersByTimeAsync(50_000)
  expect(states(panel)).toContain('open')
  await vi.advanceTimersByTimeAsync(20_000)
  expect(states(panel)).not.toContain('open')
})

test('an app that was left for a moment while it proved a first PIN comes in nevertheless', async () => {
  const panel = await aLinkedPanel({ paired: false })
  const { SocketSvc, link, module, platform } = panel
  module.answers.authenticate = () => new Promise(done => setTimeout(done, 1000))
  SocketSvc.pair('VARD-0042', ADDRESS)
  await settle()
  link.bleAuthenticatePin(PIN)
  // The pause falls into the second that authenticate takes. That attempt is lost with its
  // connection, yet the new connection gets in without the PIN being entered again, and 'ready' is
  // heard once.
  platform.raise('pause')
  platform.raise('resume')
  await vi.advanceTimersByTimeAsync(5000)
  expect([flags(panel), readies(panel), states(panel)]).toEqual([[true, true, true], 1, ['closed', 'open']])
})

test('an open link is never taken for an idle one', async () => {
  const panel = await aLinkedPanel()
  panel.platform.raise('pause')
  panel.platform.raise('resume')
  await closing()
  // A new link would clear this mark, so true after two minutes, twice the background limit, means
  // that the link was not remade.
  panel.RootState.dummyIgnitionRan = true
  await vi.advanceTimersByTimeAsync(120_000)
  expect([flags(panel), panel.RootState.dummyIgnitionRan]).toEqual([[true, true, true], true])
})

test('a day of comings and goings leaves nothing behind', async () => {
  const panel = await aLinkedPanel()
  const { link, module, platform } = panel
  // Lets the start calm down, so that the count below is that of a link at rest. The end waits
  // just as long before it counts again.
  await vi.advanceTimersByTimeAsync(10_000)
  const timers = vi.getTimerCount()
  const comings = [
    () => void module.connection.drop(),
    () => panel.SocketSvc.reviveSocket('local'),
    () => link.bluetoothChanged({ status: 'disabled' }),
    () => link.bluetoothChanged({ status: 'enabled' }),
    () => platform.raise('pause'),
    () => platform.raise('resume'),
  ]
  for (let i = 0; i < 30; i++) {
    for (const goOrCome of comings) {
      goOrCome()
      // Waits 0, 97, 194 and so on up to 582 ms, the same within a round, so that the events meet
      // the link at different moments of its coming and going.
      await vi.advanceTimersByTimeAsync(97 * (i % 7))
    }
  }
  await vi.advanceTimersByTimeAsync(10_000)
  expect(flags(panel)).toEqual([true, true, true])
  expect(vi.getTimerCount()).toBe(timers)
  expect(states(panel).filter(state => state !== 'closed')).toEqual(['open'])

  const frames = vi.mocked(panel.SocketSvc.processCANImpl)
  // Forgets the frames heard so far. One canRx must then reach the handler exactly once; a second
  // subscription left from the rounds above would add a call.
  frames.mockClear()
  module.connection.tell('canRx', [{ DGN: '1FACF', SA: 1, data: [] }])
  expect(frames).toHaveBeenCalledOnce()
})

test('the scan lists the modules in reach, and stays "scanning" when it fails', async () => {
  const { link } = await aLinkedPanel({ paired: false })
  const found = new Map([[ADDRESS, { name: 'VARD-0042', address: ADDRESS, rssi: 155 }]])
  const scan = vi.fn(async () => found)
  Object.assign(link.bleConnectionFactory ?? {}, { scan })
  const scanned = link.bleScan(5000)
  expect([link.scanning, link.bleDevices.size]).toEqual([true, 0])
  await scanned
  expect([link.scanning, link.bleDevices, scan.mock.calls]).toEqual([false, found, [[5000]]])
  scan.mockRejectedValue('denied')
  await expect(link.bleScan()).rejects.toBe('denied')
  expect(link.scanning).toBe(true)
})

test('while configurations are made, the panel works without a module', () => {
  // With this build setting the link counts as paired and ready without a connection factory, and
  // switching it off and on again must not change that.
  const build = { ...aPanel().build, configBuildMode: true }
  const { bleSocketSvc, Settings, platform } = aPanel({ build })
  platform.raise('ready')
  bleSocketSvc.setActive(false)
  bleSocketSvc.setActive(true)
  expect(bleSocketSvc).toMatchObject({ isPaired: true, isReady: true, bleConnectionFactory: undefined })
  expect(Settings.blePinCode).toBe('908172')
})
