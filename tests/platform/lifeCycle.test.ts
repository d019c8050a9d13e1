import { App } from '@capacitor/app'
import { expect, test, vi } from 'vitest'
import { openLifeCycle } from '../../platform/lifeCycle'
import { settle } from '../settle'
import { standIn } from './plugin'

test("Android's back key puts the app away, but does not end it", async () => {
  vi.stubGlobal('document', new EventTarget())
  const app = (await standIn(App)) as typeof App & { notifyListeners(event: string, data: object): void }
  const minimize = vi.spyOn(app, 'minimizeApp').mockResolvedValue()
  openLifeCycle()
  await settle()
  app.notifyListeners('backButton', { canGoBack: false })
  await settle()
  expect(minimize).toHaveBeenCalledOnce()
})
