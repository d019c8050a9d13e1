import {
  createCipheriv,
  createPublicKey,
  diffieHellman,
  generateKeyPairSync,
  pbkdf2Sync,
  randomBytes,
} from 'node:crypto'

/** Encrypts and decrypts one direction of a link, as one running stream. */
export type Keystream = (packet: Uint8Array) => Buffer

function keystream(key: Uint8Array, nonce: Uint8Array): Keystream {
  const cipher = createCipheriv('chacha20', key, Buffer.concat([Buffer.alloc(4), nonce]))
  return packet => cipher.update(packet)
}

/** What the module answers to a phone's public key, and the streams that follow from both keys and the PIN. */
export function exchangeKeys(phoneKey: Uint8Array, pin: string) {
  const { privateKey, publicKey } = generateKeyPairSync('x25519')
  const x = Buffer.from(phoneKey).toString('base64url')
  const phone = createPublicKey({ key: { kty: 'OKP', crv: 'X25519', x }, format: 'jwk' })
  const secret = diffieHellman({ privateKey, publicKey: phone })
  const key = pbkdf2Sync(pin, secret, 16, 32, 'sha256')
  const [toModule, toPhone] = [randomBytes(12), randomBytes(12)]
  const ownKey = Buffer.from(publicKey.export({ format: 'jwk' }).x ?? '', 'base64url')
  return {
    answer: Buffer.concat([ownKey, toModule, toPhone]),
    receive: keystream(key, toModule),
    send: keystream(key, toPhone),
  }
}
