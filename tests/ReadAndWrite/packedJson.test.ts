/*
 * Packs and unpacks JSON, and checks that cut or oversized input throws.
 */
import { deflateSync } from 'node:zlib'
import { expect, test } from 'vitest'
import { packJson, unpackJson } from '../../classes/ReadAndWrite/packedJson'

test('a file comes back whole, however it falls into parts', () => {
  // Irregular numbers pack badly, so the packed file stays longer than the 5000 bytes kept below.
  const noise = Array.from({ length: 9000 }, (_, i) => ((i * 7919) % 251) * i)
  const json = JSON.stringify(noise)
  expect(unpackJson(packJson(json))).toBe(json)
  expect(() => unpackJson(packJson(json).subarray(0, 5000))).toThrow()
})

test('a file that unpacks to more than any document is refused', () => {
  // Zeros deflate to very little, so the limit must count unpacked bytes.
  expect(() => unpackJson(deflateSync(new Uint8Array(17 * 2 ** 20)))).toThrow('too large')
})
