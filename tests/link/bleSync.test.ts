/*
 * Checks the sync that follows authentication: which questions the module gets and in what order,
 * which failures end the link and which are passed over, and how a phone without a slot gets in
 * later. The fake module is prepared with answers, refusals or abilities before the link comes up.
 * The tests then compare what it was asked with the state of the link and the events heard.
 */
import { expect, test, vi } from 'vitest'
import { settle } from '../settle'
import { aLinkedPanel, closing, type FakeConnection, type FakeModule, PIN } from './aModule'

test('the sync goes step by step, and what is asked on "ready" comes after it', async () => {
  const { SocketSvc, Settings, module, RootState, link, heard } = await aLinkedPanel({
    prepare(module) {
      // 0x91 is 145, the number in the expected 'getFileVersion 145'; the version given here comes
      // out as avDataVersion.
      module.files[0x91] = { version: '1798761600000', bytes: new Uint8Array() }
      module.answers.getGlobalCacheDeviceList = () => ['192.168.1.70']
    },
  })
  const { deviceUUIDKey } = SocketSvc.getDevice()
  // The last of the eleven, getServerConnectionStatus, comes after the sync; the failing syncs
  // further down do not reach it.
  expect(module.asked.slice(0, 11)).toEqual([
    `authenticate ${PIN}`,
    'getBleVersion',
    'getStmVersion',
    'getWifiVersion',
    'getHwVersion',
    `registerGuid Test ${deviceUUIDKey}`,
    'getFileVersion 134',
    'getFileVersion 145',
    'getAuthenticationLog',
    'getGlobalCacheDeviceList',
    'getServerConnectionStatus',
  ])
  expect(heard.map(([event]) => event)).toEqual([
    'open',
    'pinAuthPass',
    'synced',
    'device-found',
    'ready',
    'serverConnectionStatus',
  ])
  expect(Settings).toMatchObject({ bleVersion: '05.02', stmVersion: '02.28', wifiVersion: '01.16', hwVersion: '02.00' })
  expect(RootState.serverVersion).toBe('05.02 | 02.28 | 01.16')
  expect(link.avDataVersion).toBe('1798761600000')
})

test.each<[string, Partial<FakeConnection>, string[]]>([
  ['never tells its hardware', { isHwVersionSupported: false }, ['getHwVersion']],
  ['keeps no log of phones', { isAuthenticationLoggingSupported: false }, ['getAuthenticationLog']],
  ['knows no phones', { isRegisterGuidSupported: false }, ['registerGuid']],
  [
    'has neither masks nor AV',
    { isFilterCanMasksSupported: false, isAvSupported: false },
    ['getFileVersion 134', 'getFileVersion 145'],
  ],
])('a module that %s is not asked for it', async (_, abilities, left) => {
  const { module, link } = await aLinkedPanel({
    prepare(module) {
      module.abilities = abilities
    },
  })
  expect(link.isReady).toBe(true)
  // Joined into one string, so that a bare name such as registerGuid is also found where an
  // argument follows it.
  for (const request of left) expect(module.asked.join()).not.toContain(request)
})

test.each<[string, (module: FakeModule) => void]>([
  ['a version', module => module.refuse('getStmVersion', 'Timeout')],
  ['the registration', module => module.refuse('registerGuid', { status: 'failed [7]' })],
  ['a file', module => module.refuse('getFileVersion', 'Timeout')],
  ['the IR gateways', module => module.refuse('getGlobalCacheDeviceList', 'Timeout')],
])('a sync that fails at %s gives the link up', async (_, prepare) => {
  const { link, module, heard } = await aLinkedPanel({ prepare })
  expect(link).toMatchObject({ isConnected: false, isAuthenticated: false, isSynced: false, tooManyDevices: false })
  expect(heard.map(([event]) => event)).not.toContain('ready')
  expect(console.error).toHaveBeenCalledWith(expect.stringMatching('Failed to sync: '))
  expect(module.asked).not.toContain('getServerConnectionStatus')
})

test('a module with a broken Wi-Fi chip and files that cannot be read is used as it was known', async () => {
  const { link, Settings } = await aLinkedPanel({
    prepare(module) {
      module.refuse('getWifiVersion', 'Timeout')
      // An Error with 'failed [1]' is passed over here, whereas 'Timeout' for a file or the IR
      // gateways ends the link in the test above. For getWifiVersion even 'Timeout' is passed
      // over, and wifiVersion is null.
      for (const question of ['getFileVersion', 'getAuthenticationLog', 'getGlobalCacheDeviceList'])
        module.refuse(question, new Error('failed [1]'))
    },
  })
  // The slots of phones are not what this is about.
  expect(link).toMatchObject({ isReady: true, tooManyDevices: false, fwOutOfDateWarning: false })
  expect(Settings).toMatchObject({ stmVersion: '02.28', wifiVersion: null })
})

test('a phone for which the module has no slot can remove others, and then comes in with the stored PIN', async () => {
  const full = (module: FakeModule) => {
    module.refuse('registerGuid', { status: 'failed [1]' })
    module.answers.getPairedDevices = () => ['another phone']
    module.answers.removePairedDevice = () => []
  }
  const panel = await aLinkedPanel({ prepare: full })
  const { link, module, SocketSvc, heard } = panel
  expect(link).toMatchObject({ tooManyDevices: true, isConnected: false })

  // isConnected is false, but the connection is still open, so the requests about paired devices
  // get through.
  SocketSvc.emit('getPairedDevices', {})
  SocketSvc.emit('removePairedDevice', 0)
  await settle()
  expect(heard.slice(-2)).toEqual([
    ['pairedDevices', ['another phone']],
    ['pairedDevices', []],
  ])

  module.answers.registerGuid = () => undefined
  module.asked = []
  link.tooManyDevices = false
  // Starts again from the authentication, with the stored PIN, on the connection that is still
  // open; no second one is made.
  await link.retrySync()
  expect(link.isReady).toBe(true)
  expect(module.asked[0]).toBe(`authenticate ${PIN}`)
  expect(module.connections.length).toBe(1)

  panel.RootState.dummyIgnitionRan = true
  await vi.advanceTimersByTimeAsync(120_000)
  expect(panel.RootState.dummyIgnitionRan).toBe(true)
  const frames = vi.mocked(SocketSvc.processCANImpl)
  module.connection.tell('canRx', [{ DGN: '1FACF', SA: 1, data: [] }])
  expect(frames).toHaveBeenCalledOnce()
})

test('a phone comes in at its next connection when a slot was freed from another phone', async () => {
  const { link, module } = await aLinkedPanel({
    prepare: module => module.refuse('registerGuid', { status: 'failed [1]' }),
  })
  module.connection.drop()
  await closing()
  // The next connection tries the registration again. While that is refused, the link ends up in
  // the same place; once a slot is free, it becomes ready and tooManyDevices is cleared without
  // retrySync.
  expect(link.tooManyDevices).toBe(true)
  module.answers.registerGuid = () => undefined
  module.connection.drop()
  await vi.advanceTimersByTimeAsync(2000)
  expect([link.isReady, link.tooManyDevices]).toEqual([true, false])
})

test('a sync is repeated only where there is one to repeat', async () => {
  const { link, module } = await aLinkedPanel()
  module.asked = []
  // Neither a ready link nor a lost one gives retrySync anything to do, so the module is asked
  // nothing in both cases.
  await link.retrySync()
  module.connection.drop()
  await link.retrySync()
  expect(module.asked).toEqual([])
  await closing()
})
