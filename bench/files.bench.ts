import { anOpenLink } from '../tests/BLE/aLink'
import type { Measure } from './measure'

/** A configuration with its filter is about as large. */
const FILE = new Uint8Array(200 * 1024).fill(0x61)

/** A module that answers at once: what is left is the phone's own work. */
export default async function* measures(): AsyncGenerator<Measure> {
  const { connection, module } = await anOpenLink()
  module.takes = (_, [type, , fileId]) => module.send(2, [type + 1, 0x20, fileId, 0])
  const start = performance.now()
  await connection.takeTicket(ticket => connection.fileWrite(ticket, 1, FILE, 'A-1'))
  const value = (performance.now() - start) / 1000
  yield { name: 'A file of 200 KB written over the encrypted link', value, unit: 's', atMost: 2 }
}
