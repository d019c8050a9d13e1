import { chacha20 } from '@noble/ciphers/chacha.js'
import { pbkdf2 } from '@noble/hashes/pbkdf2.js'
import { sha256 } from '@noble/hashes/sha2.js'

/** How many bytes of the stream are made at a time: a multiple of the cipher's blocks and of the packets. */
const SUPPLY = 320
const BLOCK = 64

/** One direction of an encrypted link: a running ChaCha20 stream, to which encrypting and decrypting are the same. */
export class Keystream {
  #supply = new Uint8Array(SUPPLY)
  #used = SUPPLY
  #nextBlock = 0
  #key: Uint8Array
  #nonce: Uint8Array

  constructor(key: Uint8Array, nonce: Uint8Array) {
    this.#key = key
    this.#nonce = nonce
  }

  apply(bytes: Uint8Array): Uint8Array {
    return bytes.map(byte => byte ^ this.#next())
  }

  #next(): number {
    if (this.#used === SUPPLY) {
      this.#supply = chacha20(this.#key, this.#nonce, new Uint8Array(SUPPLY), undefined, this.#nextBlock)
      this.#nextBlock += SUPPLY / BLOCK
      this.#used = 0
    }
    return this.#supply[this.#used++]
  }
}

/** The key that the PIN makes of the secret which phone and module share. */
export function linkKey(pin: string, sharedSecret: Uint8Array): Uint8Array {
  return pbkdf2(sha256, pin, sharedSecret, { c: 16, dkLen: 32 })
}
