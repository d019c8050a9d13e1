/*
 * Checks that dialogs shows one dialog at a time. A fake plugin notes each message and returns a
 * promise that the test settles by hand, so the list of messages tells when the next question was
 * let through.
 */
import { Dialog } from '@capacitor/dialog'
import { expect, test } from 'vitest'
import { dialogs } from '../../platform/dialogs'
import { settle } from '../settle'
import { standIn } from './plugin'

test('a question waits until the dialog before it is closed, whether it was answered or failed', async () => {
  const shown: string[] = []
  let close = (_answer: Promise<unknown>) => {}
  const show = ({ message }: { message: string }) => {
    shown.push(message)
    return new Promise<unknown>(resolve => {
      close = resolve
    })
  }
  Object.assign(await standIn(Dialog), { alert: show, confirm: show })
  const told = dialogs.alert('Told')
  const answers = ['First', 'Second'].map(question => dialogs.confirm(question))
  await settle()
  expect(shown).toEqual(['Told'])
  // Resolving with a rejected promise makes the waiting one reject too, so the one close function
  // serves failures as well as answers.
  close(Promise.reject(new Error('App is finishing')))
  await expect(told).rejects.toThrow('App is finishing')
  await settle()
  expect(shown).toEqual(['Told', 'First'])
  close(Promise.resolve({ value: true }))
  await settle()
  close(Promise.resolve({ value: false }))
  expect(await Promise.all(answers)).toEqual([true, false])
})
