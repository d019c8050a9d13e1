/*
 * One table checks what readFromFile rejects with when the reading fails or the name is turned
 * down.
 */
import { expect, test } from 'vitest'
import { ActivityList } from '../../classes/CanAv/ActivityList'

test.each([
  ['tv.json', new DOMException('', 'NotFoundError'), 'tv.json File not found'],
  ['tv.json', new Error('No data file'), 'tv.json Unknown error'],
  ['tv.json', new SyntaxError('Unexpected token'), 'SyntaxError: Unexpected token'],
  ['../tv.json', undefined, 'Error: ../tv.json is no name of a data file'],
  ['tv.html', undefined, 'Error: tv.html is no name of a data file'],
])('reading %s, which fails with %s, tells "%s"', async (file, error, told) => {
  const dataFile = async () => {
    if (error) throw error
  }
  // String() puts the name of an Error before its message, so the first two rows show a rejection
  // with bare text.
  expect(String(await ActivityList.readFromFile({ dataFile }, file).catch(reason => reason))).toBe(told)
})
