/*
 * Calls readDevice twice in a faked browser: first with the App plugin as it is, where the version
 * of package.json is expected, then with getInfo answered by a spy, whose 2.3 must win over it.
 */
import { App } from '@capacitor/app'
import { expect, test, vi } from 'vitest'
import { version } from '../../package.json'
import { readDevice } from '../../platform/device'
import { standIn } from './plugin'

test('an app has the version of its store, a browser that of the panel', async () => {
  vi.stubGlobal('window', {})
  vi.stubGlobal('document', new EventTarget())
  vi.stubGlobal('navigator', { userAgent: 'Mozilla/5.0 (Linux; Android 14)' })
  expect((await readDevice()).appVersion).toBe(version)
  const info = { name: 'Halvorn', id: 'com.halvorn.panel', version: '2.3', build: '17' }
  vi.spyOn(await standIn(App), 'getInfo').mockResolvedValue(info)
  expect((await readDevice()).appVersion).toBe('2.3')
})
