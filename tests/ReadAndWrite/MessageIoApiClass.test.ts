/*
 * Exchanges base64 frames with a relay through a stub emit that records them as hex. Requests
 * leave through a ticket and replies come in through receive, which also takes frames nobody asked
 * for.
 */
import { beforeEach, expect, test } from 'vitest'
import { MessageIoApiClass } from '../../classes/ReadAndWrite/MessageIoApiClass'
import { aTimers } from '../BLE/aLink'
import { bytes, hex } from '../bytes'
import { settle } from '../settle'

const base64 = (frame: string) => Buffer.from(bytes(frame)).toString('base64')
const ENTRY = 'C0 01 02 03 04 05 02 00 00 00 00 00 00 00 00 00'

let link: MessageIoApiClass
let sent: string[]

beforeEach(() => {
  sent = []
  const emit = (_: string, { message }: { message: string }) => void sent.push(hex(Buffer.from(message, 'base64')))
  link = new MessageIoApiClass(aTimers(), { emit })
})

test('the log of wrong PINs comes through the relay server, and is kept up to date', async () => {
  const read = link.takeTicket(ticket => link.getAuthenticationLog(ticket))
  await settle()
  // The length 07 00 counts the six bytes of the message and the closing 3B.
  expect(sent).toEqual(['5A 3A 20 3A 01 3A 07 00 3A 2A 20 00 02 09 02 3B'])
  link.receive(base64(`5A 3A 01 3A 20 3A 1B 00 3A 2B 20 00 02 09 02 00 02 10 00 ${ENTRY} 3B`))
  await read
  // This frame arrives outside any ticket, and its entry is added to the log already read.
  link.receive(base64(`5A 3A 01 3A 20 3A 16 00 3A 09 00 01 02 00 ${ENTRY} 3B`))
  expect(link._authenticationLog.map(({ badPinCount }) => badPinCount)).toEqual([2, 2])
})

test('a text ends before the sign that closes its frame, and a PIN stays out of the log', () => {
  const told: unknown[] = []
  link.on('pin', ({ args }) => told.push(args))
  // The length 0B covers the closing 3B as well, which must not end up in the PIN.
  link.receive(base64('5A 3A 02 3A 20 3A 0B 00 3A 21 20 01 01 31 32 33 34 35 36 3B'))
  expect(told).toEqual(['123456'])
  expect(console.log).toHaveBeenLastCalledWith('Event pin')
})
