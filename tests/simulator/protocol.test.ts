/*
 * Speaks the protocol between phone and module byte by byte, without a panel. The phone of aPhone
 * writes packets in hexadecimal and reads what the module sends back; the coach behind it only
 * moves on when advance is called, which lets a test place an event exactly before or after a
 * request. Reading also empties what has come in, so tests read once to drop packets that do not
 * matter.
 */
import { expect, test } from 'vitest'
import { aPhone } from './aPhone'

const firmware = { ble: '3.08', stm: '2.28', wifi: '1.16', hardware: '02.00' }

async function aPairedPhone() {
  const phone = await aPhone({ pin: '271828', firmware })
  phone.requestAuthentication()
  phone.confirm('271828')
  // Drops the answers to the pairing, so that the next read holds only what a test has asked for.
  phone.read()
  return phone
}

const text = (packet: Uint8Array, length: number) => Buffer.from(packet).toString('latin1', 0, length)

test('a phone with the right PIN gets in, and is told the version of the Bluetooth chip', async () => {
  const phone = await aPhone({ pin: '271828', firmware })
  phone.requestAuthentication()
  phone.confirm('271828')
  // The bytes are the text AUTH_CONFIRM; what follows it in the packet is left open.
  expect(phone.read()).toEqual([expect.stringMatching(/^41 55 54 48 5F 43 4F 4E 46 49 52 4D/)])
  phone.write('58 3A 10 01 04 00 01 00 00 01 00 00 00 00 00 00 00 00 00 00')
  // 33 2E 30 38 is the text 3.08, the version given as ble.
  expect(phone.read()).toEqual(['58 3A 01 10 08 00 21 20 00 01 33 2E 30 38 00 00 00 00 00 00'])
})

test('three wrong PINs lock everybody out for five minutes', async () => {
  const phone = await aPhone({ pin: '271828' })
  const attempt = () => {
    phone.requestAuthentication()
    phone.confirm('000000')
    // 14 characters hold the word and the time, as in AUTH_FAIL00:00.
    return phone.heard().map(packet => text(packet, 14))
  }
  expect([attempt(), attempt(), attempt()]).toEqual([['AUTH_FAIL00:00'], ['AUTH_FAIL00:00'], ['AUTH_FAIL05:00']])
  phone.coach.advance(90)
  phone.requestAuthentication()
  // Of the 300 seconds 90 are over, which leaves 210, or 03:30. After these 210 the phone hears
  // three packets instead of the one refusal.
  expect(phone.heard().map(packet => text(packet, 14))).toEqual(['AUTH_DENY03:30'])
  phone.coach.advance(210)
  phone.requestAuthentication()
  expect(phone.heard()).toHaveLength(3)
})

test.each([
  ['a file that it lacks', '02 03 00 0C 20 91', '02 10 04 00 0D 20 91 04'],
  ['the lock for the configuration', '02 03 00 14 20 01', '02 10 04 00 15 20 01 02'],
  ['its connection to the relay server', '02 02 00 0A 00', '02 10 04 00 0A 00 01 01'],
  ['an empty phone slot', '02 04 00 01 00 89 00', '02 10 06 00 21 20 89 00 00 00'],
  ['its Wi-Fi', '03 02 00 07 00', '03 10 04 00 23 20 03 01'],
])('the module tells a phone about %s', async (_, request, answer) => {
  const phone = await aPairedPhone()
  // A packet has 20 bytes, which makes 59 characters: 20 times two digits and 19 spaces between
  // them.
  phone.write(`58 3A 10 ${request}`.padEnd(59, ' 00'))
  expect(phone.read()).toEqual([`58 3A ${answer}`.padEnd(59, ' 00')])
})

test('a command goes out on the bus, and of the answer only the bytes that panels want come back', async () => {
  const phone = await aPairedPhone()
  // After a minute the coach has told its states, and the read below drops them, so the answer to
  // the command stands out.
  phone.coach.advance(60)
  phone.read()
  phone.write('58 3A 10 02 0D 00 03 20 DB FE 19 05 FF C8 01 FF 00 FF FF 00')
  expect(phone.module.commands).toEqual(['1FEDB 05 FF C8 01 FF 00 FF FF'])
  phone.coach.advance(0.1)
  // The light says 05 FF C8 FC FF 01 F4 FF on the bus; the phone gets 05 FF C8 FC FF F4, without
  // the sixth and the eighth byte. DGNs travel with the low byte first: DA FE 01 is 1FEDA.
  expect(phone.read()).toContain('58 3A 02 10 0C 00 04 20 DA FE 01 81 05 FF C8 FC FF F4 00 00')
})

test('a phone that asks for all that is known gets one status of the generator: it has no circuit number in front', async () => {
  const phone = await aPairedPhone()
  phone.coach.generator.run(true)
  phone.coach.advance(30)
  phone.read()
  phone.write('58 3A 10 02 02 00 05 20'.padEnd(59, ' 00'))
  const statuses = phone.read().filter(packet => packet.includes(' 04 20 DC FF 01 40 '))
  expect(statuses).toEqual([expect.stringMatching(/ 40 03 /)])
})

test('news reaches a phone that has asked for all that is known right after something changed', async () => {
  const phone = await aPairedPhone()
  // Picks the byte that tells the ignition out of each packet that has it: FD when it is on, FC
  // when it is off.
  const ignition = () => phone.read().flatMap(packet => packet.match(/ F4 FF 01 21 .. .. (F.)/)?.[1] ?? [])
  phone.coach.advance(5)
  for (const isOn of [true, false]) {
    phone.coach.ignition(isOn)
    phone.coach.advance(0.1)
  }
  phone.write('58 3A 10 02 02 00 05 20'.padEnd(59, ' 00'))
  // The coach has not moved on since the request, so the change happens while the answer may still
  // be on its way.
  phone.coach.ignition(true)
  phone.coach.advance(0.1)
  // The order matters: if the older FC came last, the phone would go on showing the ignition as
  // off.
  expect(ignition().slice(-2)).toEqual(['FC', 'FD'])
})
