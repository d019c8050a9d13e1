import { chacha20 } from '@noble/ciphers/chacha.js'
import { pbkdf2 } from '@noble/hashes/pbkdf2.js'
import { sha256 } from '@noble/hashes/sha2.js'
import sodium from 'libsodium-wrappers'
import { onTestFinished } from 'vitest'
import { type SimulatorOptions, simulate } from '../../simulator'
import { bytes, hex } from '../bytes'

/** A phone that speaks with the module packet by packet. */
export async function aPhone(options: SimulatorOptions = {}) {
  await sodium.ready
  const { coach, module, stop } = simulate(options)
  onTestFinished(stop)
  const received: Uint8Array[] = []
  const link = module.link(
    packet => received.push(packet),
    () => {},
  )
  if (!link) throw new Error('The module takes no phone')
  const { publicKey, privateKey } = sodium.crypto_box_keypair()
  let streams: ((packet: Uint8Array) => Uint8Array)[] = []

  return {
    coach,
    module,
    /** Everything that the module has sent since the last call, in the clear. */
    heard: () => received.splice(0),

    /** The first half of the handshake. */
    requestAuthentication(): void {
      link.receive(Uint8Array.from([...Buffer.from('AUTH_REQ'), ...publicKey.slice(0, 12)]))
      link.receive(publicKey.slice(12))
    },

    /** The second half: makes the keys of the module's answer, and proves them. */
    confirm(pin: string): void {
      const salt = Uint8Array.from(received.splice(0).flatMap(packet => [...packet]))
      const secret = sodium.crypto_scalarmult(privateKey, salt.slice(4, 36))
      const key = pbkdf2(sha256, pin, secret, { c: 16, dkLen: 32 })
      streams = [salt.slice(36, 48), salt.slice(48, 60)].map(nonce => stream(key, nonce))
      this.write('41 55 54 48 5F 43 4F 4E 46 49 52 4D 01 02 03 04 05 06 07 08')
    },

    write: (packet: string) => link.receive(streams[0](bytes(packet))),
    read: () => received.splice(0).map(packet => hex(streams[1](packet))),
  }
}

function stream(key: Uint8Array, nonce: Uint8Array) {
  const keys = chacha20(key, nonce, new Uint8Array(100_000))
  let used = 0
  return (packet: Uint8Array) => packet.map(byte => byte ^ keys[used++])
}
