import { expect, onTestFinished, test } from 'vitest'
import { simulate } from '../../simulator'
import { fromText, toText } from '../../simulator/bytes'

test('an older module speaks in words, and knows who has locked it', () => {
  const { module, stop } = simulate({ plain: true, pin: '271828' })
  onTestFinished(stop)
  const answers: string[] = []
  const link = module.link(
    packet => answers.push(toText(packet)),
    () => {},
  )
  const say = (text: string) => {
    link?.receive(Uint8Array.from(fromText(text)))
    return answers.splice(0)
  }
  expect(say('WRITE_LOCK:avdb;')).toEqual([])
  expect(say('AUTH_PIN:000000;')).toEqual(['PIN_AUTH_FAIL;'])
  expect(say('AUTH_PIN:271828;')).toEqual(['PIN_AUTH_PASS;'])
  expect(say('WRITE_LOCK:avdb;')).toEqual(['WRITE_LOCK_GRANTED;'])
  expect(say('WRITE_LOCK:conf;')).toEqual(['WRITE_LOCKED:avdb;'])
  expect(say('WRITE_UNLOCK:conf;')).toEqual([])
  expect(say('WRITE_UNLOCK:avdb;')).toEqual(['WRITE_UNLOCKED:avdb;'])
})
