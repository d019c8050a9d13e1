/*
 * Connects a BleConnection to an in-memory peripheral that offers one service with four
 * characteristics, and hands both ends to the test. What the connection writes arrives in
 * `ble.written` and is kept in `sent` as text. What the module answers goes back through `says`,
 * on the `receive` characteristic unless another is named, and `takes` is where a test hooks in
 * its replies.
 */
import { BleConnection } from '../../classes/BLE/BleConnection'
import { Utilities } from '../../common/Utilities'
import { MemoryPlatform } from '../../platform/memory'
import { hex } from '../bytes'
import { aTimers, iPhone } from './aLink'

const SERVICE = '6E400001-B5A3-F393-E0A9-E50E24DCCA9E'
const characteristics = {
  receive: '6E400002-B5A3-F393-E0A9-E50E24DCCA9E',
  send: '6E400003-B5A3-F393-E0A9-E50E24DCCA9E',
  command: '6E400004-B5A3-F393-E0A9-E50E24DCCA9E',
  data: '6E400005-B5A3-F393-E0A9-E50E24DCCA9E',
}

/** A link to a module with old firmware. `sent` keeps what it gets: words as they are, bulk data as "command: 01 04". */
export async function aPlainLink() {
  const platform = new MemoryPlatform()
  Object.assign(platform.device, iPhone)
  const { ble } = platform
  const sent: string[] = []
  const module = {
    sent,
    /** Called with every line of `sent`. */
    takes: (_: string) => {},
    /** Notifies bytes, or a text. */
    says(message: string | Iterable<number>, where: keyof typeof characteristics = 'receive'): void {
      ble.notify(characteristics[where], typeof message === 'string' ? Utilities.stringToBytes(message) : message)
    },
  }
  ble.services = [{ uuid: SERVICE, characteristics: Object.values(characteristics).map(uuid => ({ uuid })) }]
  ble.written = (characteristic, bytes) => {
    const name = Object.entries(characteristics).find(([, uuid]) => uuid === characteristic)?.[0]
    const line = name === 'send' ? Utilities.bytesToString(bytes) : `${name}: ${hex(bytes)}`
    sent.push(line)
    // Two microtasks pass first, so the write callback has returned before `takes` can answer. The
    // property is looked up at that moment, so a test may replace `takes` at any time.
    queueMicrotask(() => queueMicrotask(() => module.takes(line)))
  }
  const connection = new BleConnection(platform, aTimers(), 'Vardane 0007', 'C0:FF:EE:00:00:07')
  await connection.connect()
  return { connection, module, ble }
}
