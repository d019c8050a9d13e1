/*
 * Checks that a module file survives the way into text and back, and that text of another shape
 * gives null and one warning.
 */
import { expect, test, vi } from 'vitest'
import { VardaneFile } from '../../classes/Filter/VardaneFile'

test.each([
  [[1, 0xff], '{"stringifyVersion":1,"id":134,"version":"V2-102918","bytes":"Af8="}'],
  [[], '{"stringifyVersion":1,"id":134,"version":"V2-102918","bytes":""}'],
])('a module file is kept as text and read back (%j)', (bytes, text) => {
  // The id 0x86 stands in the JSON as 134, and the bytes 01 FF as the Base64 text Af8=.
  const file = new VardaneFile(0x86, 'V2-102918', Uint8Array.from(bytes))
  expect(file.stringify()).toBe(text)
  expect(VardaneFile.parse(text)).toEqual(file)
})

// The text null is valid JSON, so it gets past the parser and has to be turned down afterwards.
test.each([
  ['no JSON', '{"stringifyVersion":1'],
  ['null', 'null'],
  ['another form', '{"stringifyVersion":2,"id":134,"version":"V2","bytes":""}'],
  ['a missing version', '{"stringifyVersion":1,"id":134,"bytes":""}'],
  ['bytes that are not Base64', '{"stringifyVersion":1,"id":134,"version":"V2","bytes":"%"}'],
])('%s is no module file', (_, text) => {
  const log = vi.spyOn(console, 'warn').mockReturnValue()
  expect(VardaneFile.parse(text)).toBeNull()
  expect(log).toHaveBeenCalledExactlyOnceWith('Unknown file object')
})
