/*
 * Measures what one packet costs on an open encrypted link, first sent and then received. Both
 * directions share one connection and the same clock function.
 */
import { anOpenLink } from '../tests/BLE/aLink'
import type { Measure } from './measure'

const MAIN_CONTROLLER = 2
const PACKETS = 100_000

// A CAN frame in each direction, which takes one packet.
const command = [0x03, 0x20, 0xdb, 0xfe, 0x19, 1, 0xff, 0xfa, 5, 0xff, 0, 0xff, 0xff]
const status = [0x04, 0x20, 0xdb, 0xfe, 0x01, 0x42, 1, 2, 3, 4, 5, 6, 7, 8]

/** In µs per packet. */
async function time(exchange: () => Promise<void>): Promise<number> {
  const start = performance.now()
  await exchange()
  // Milliseconds to microseconds, shared among the packets: 500 ms in all gives 5 µs each.
  return ((performance.now() - start) * 1000) / PACKETS
}

export default async function* (): AsyncGenerator<Measure> {
  const { connection, module, ble } = await anOpenLink()
  // What the test's own module makes of a packet does not count.
  ble.written = () => {}

  const sending = await time(() =>
    connection.takeTicket(async ticket => {
      // One ticket covers the whole loop, so taking it hardly counts, and each packet is awaited
      // before the next.
      for (let i = 0; i < PACKETS; i++) await connection._messageIoTx(ticket, MAIN_CONTROLLER, command)
    }),
  )
  yield { name: 'Framing, encrypting and writing a packet', value: sending, unit: 'µs', atMost: 20 }

  let frames = 0
  connection.on('canRx', ({ args }) => {
    frames += args.length
  })
  // Made before the clock starts, so that the module's work on them is not timed.
  const packets = Array.from({ length: PACKETS }, () => module.packets(MAIN_CONTROLLER, status)[0])
  const receiving = await time(async () => {
    for (const packet of packets) module.notify(packet)
  })
  // Lost frames would make the time per packet look better than it is.
  if (frames !== PACKETS) throw new Error(`Only ${frames} of ${PACKETS} frames arrived`)
  yield { name: 'Decrypting and decoding a packet', value: receiving, unit: 'µs', atMost: 20 }
}
