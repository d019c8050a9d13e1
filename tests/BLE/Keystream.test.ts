/*
 * Pins the cryptography of the link to known results, so that a mistake cannot hide behind two
 * sides that share it. The steps build on each other: X25519 gives a shared secret, the secret and
 * the PIN give the link key, and ChaCha20 turns a key into the stream that hides the packets.
 */
import { pbkdf2 } from '@noble/hashes/pbkdf2.js'
import { sha256 } from '@noble/hashes/sha2.js'
import { expect, test } from 'vitest'
import { Keystream, linkKey } from '../../classes/BLE/Keystream'
import { loadSodium } from '../../classes/BLE/sodium'

const bytes = (hex: string) => Uint8Array.from(Buffer.from(hex.replaceAll(' ', ''), 'hex'))
const hex = (data: Uint8Array) => Buffer.from(data).toString('hex')

/** Passes data through a stream in packets of 20 bytes. */
function inPackets(stream: Keystream, data: Uint8Array): Uint8Array {
  const packets: number[] = []
  // The stream keeps its place between calls. ChaCha20 makes blocks of 64 bytes, so the fourth
  // packet, bytes 60 to 79, needs the end of one block and the start of the next.
  for (let at = 0; at < data.length; at += 20) packets.push(...stream.apply(data.subarray(at, at + 20)))
  return Uint8Array.from(packets)
}

test('ChaCha20 makes the key stream of RFC 8439', () => {
  const zeros = new Keystream(new Uint8Array(32), new Uint8Array(12))
  // Zeros come out as the bare key stream, here its first two blocks.
  expect(hex(inPackets(zeros, new Uint8Array(128)))).toBe(
    '76b8e0ada0f13d90405d6ae55386bd28bdd219b8a08ded1aa836efcc8b770dc7da41597c5157488d7724e03fb8d84a376a43b8f41518a11cc387b669b2ee6586' +
      '9f07e7be5551387a98ba977c732d080dcb0f29a048e3656912c6533e32ee7aed29b721769ce64e43d57133b074d839d531ed1f28510afb45ace10a1f4b794d6f',
  )
})

test('ChaCha20 encrypts the text of RFC 8439 in packets', () => {
  const key = Uint8Array.from({ length: 32 }, (_, i) => i)
  const stream = new Keystream(key, bytes('00 00 00 00 00 00 00 4a 00 00 00 00'))
  stream.apply(new Uint8Array(64)) // The text there begins with the second block.
  const text =
    "Ladies and Gentlemen of the class of '99: If I could offer you only one tip for the future, sunscreen would be it."
  // The text has 114 bytes: five packets of 20 and one of 14, which must not be padded.
  expect(hex(inPackets(stream, Buffer.from(text)))).toBe(
    '6e2e359a2568f98041ba0728dd0d6981e97e7aec1d4360c20a27afccfd9fae0bf91b65c5524733ab8f593dabcd62b3571639d624e65152ab8f530c359f0861d8' +
      '07ca0dbf500d6a6156a38e088a22b65e52bc514d16ccf806818ce91ab77937365af90bbf74a35be6b40b8eedf2785e42874d',
  )
})

test.each([
  [
    'a546e36bf0527c9d3b16154b82465edd62144c0ac1fc5a18506a2244ba449ac4',
    'e6db6867583030db3594c1a424b15f7c726624ec26b3353b10a903a6d0ab1c4c',
    'c3da55379de9c6908e94ea4df28d084f32eccf03491c71f754b4075577a28552',
  ],
  [
    '5dab087e624a8a4b79e17f8b83800ee66f3bb1292618b6fd1c2f8b27ff88e0eb',
    '8520f0098930a754748b7ddcb43ef75a0dbf3a0d26381af4eba4a98eaa9b4e6a',
    '4a5d9d5ba4ce2de1728e3bf480350f25e07e21c947d19e3376f09b3c1e161742',
  ],
])('X25519 makes the secrets of RFC 7748', async (privateKey, publicKey, secret) => {
  const { crypto_scalarmult } = await loadSodium()
  expect(hex(crypto_scalarmult(bytes(privateKey), bytes(publicKey)))).toBe(secret)
})

test.each([
  [1, '120fb6cffcf8b32c43e7225256c4f837a86548c92ccc35480805987cb70be17b'],
  [2, 'ae4d0c95af6b46d32d0adff928f06dd02a303f8ef3c251dfd6e2d85a95474c43'],
  [4096, 'c5e478d59288c841aa530db6845c4c8d962893a001ce4e11a4963873aa98134a'],
])('PBKDF2-HMAC-SHA-256 with %i rounds', (c, key) => {
  expect(hex(pbkdf2(sha256, 'password', 'salt', { c, dkLen: 32 }))).toBe(key)
})

test('the link key is made in 16 rounds, with the secret as its salt', () => {
  // This is the second X25519 secret above. The byte-by-byte handshake in
  // BleEncryptedConnectionMixin.test.ts uses the same keys and PIN, so a wrong link key would
  // break that test too.
  const secret = bytes('4a5d9d5ba4ce2de1728e3bf480350f25e07e21c947d19e3376f09b3c1e161742')
  expect(hex(linkKey('123456', secret))).toBe('7a5c22a64ea340d4d8e87ca1d4256d86b872d25965d457cd982991939327c458')
})
