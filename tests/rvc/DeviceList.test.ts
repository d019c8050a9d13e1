/*
 * Feeds messages of the bus to a DeviceList and looks at the devices and lamp states it has built
 * from them. A FED8 message lists or refreshes a device, EBFF packets add the product text to one
 * already listed, and FECA messages keep lamp states and also clear out devices that fell silent.
 * Time is faked, so ages are exact to the millisecond.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceList } from '../../classes/Devices/DeviceList'
import { TovrikDevice } from '../../classes/Devices/TovrikDevice'

/** Configuration status: maker 293, kind 7 (controller), firmware 2.5, configuration 9, bank 2, instance 5, type 0x0201. */
const controller = [0x25, 0x01, 7, 0x25, 9, 0x25, 0x01, 0x02]
/**
 * The low three bits of 0xf9 are 1, which with 0x25 gives maker 293 again; the five bits above
 * them are set here, unlike in the controller's bytes.
 */
const heater = [0x25, 0xf9, 129, 0x21, 1, 0x01, 0xff, 0xff]
/**
 * Differs from the controller in its first two bytes only, which give maker 0x66.
 */
const other = [0x66, 0x00, 7, 0x25, 9, 0x25, 0x01, 0x02]

let list: DeviceList

beforeEach(() => {
  // The lookup is nested by bank, instance and kind, so the path 2, 5, 7 leads to the name of the
  // controller above.
  list = new DeviceList({ bankInstanceTypeNameLookup: { 2: { 5: { 7: { name: 'Main Controller' } } } } })
})

const receive = (DGN: string, SA: number | undefined, data: number[]) => list.informationRequestCheck({ DGN, SA, data })
const listed = () => Object.keys(list.devices).map(Number)

test('a module tells what it is', () => {
  expect(receive('FED8', 0x0a, controller)).toBe(true)
  expect(list.devices[0x0a]).toMatchObject({
    sourceAddress: 10,
    displaySourceAddress: 'A',
    manufacturerCode: 293,
    typeByte: 7,
    type: 'Controller App',
    name: 'Controller',
    displayName: 'Main Controller',
    dipBank: 2,
    dipInst: 5,
    majorFirmwareRev: 2,
    minorFirmwareRev: 5,
    configRev: 9,
    configInst: 2,
    configBank: 0,
    configType: 0x0201,
    valid: true,
    lastModified: undefined,
  })
})

test('a later status refreshes what can change', () => {
  receive('FED8', 10, controller)
  // Kind 8 has no name under bank 2 and instance 5, so displayName is lost while type and name
  // stay. Firmware 0x31 becomes 3.1, and 0x41 gives configInst 4 but leaves dipBank and dipInst at
  // 2 and 5.
  receive('FED8', 10, [0x25, 0x01, 8, 0x31, 10, 0x41, 0xff, 0xff])
  expect(list.devices[10]).toMatchObject({
    ...{ type: 'Controller App', majorFirmwareRev: 3, minorFirmwareRev: 1, configRev: 10, configInst: 4 },
    ...{ name: 'Controller', dipBank: 2, dipInst: 5, valid: true },
    ...{ displayName: undefined, lastModified: performance.now() },
  })
})

test('other makes and unknown kinds are listed by what is known', () => {
  receive('FED8', 1, other)
  // Maker 293 with a kind that has no type: the maker alone decides the class of the device, and
  // type is left undefined instead of 'unknown'.
  receive('FED8', 2, [0x25, 0x01, 9, 0, 0, 0, 0, 0])
  expect(list.devices[1]).toMatchObject({ type: 'unknown', manufacturerCode: 0x66, name: undefined })
  expect(list.devices[1]).not.toBeInstanceOf(TovrikDevice)
  expect(list.devices[2]).toBeInstanceOf(TovrikDevice)
  expect(list.devices[2]).toMatchObject({ type: undefined, name: undefined })
})

test('a module goes two minutes after its latest news, unless it was seen only once', () => {
  const dmrv = () => receive('FECA', 99, [0, 0, 0, 0, 0, 0, 0, 0])
  for (const SA of [1, 2, 3]) receive('FED8', SA, SA === 3 ? other : controller)
  vi.advanceTimersByTime(10_000)
  // Module 1 is heard once, modules 2 and 3 a second time at 10 seconds, so the two minutes of
  // module 2 end at 130 seconds.
  for (const SA of [2, 3]) receive('FED8', SA, SA === 3 ? other : controller)
  vi.advanceTimersByTime(120_000)
  dmrv()
  // Module 2 is exactly 120 000 ms old here, which is not yet too old.
  expect(listed()).toEqual([1, 2, 3])
  vi.advanceTimersByTime(1)
  receive('EBFF', 1, [1, 0, 0, 0, 0, 0, 0, 0])
  // The limit has passed, but an EBFF message does not clear the list; the FECA message after it
  // does.
  expect(listed()).toEqual([1, 2, 3])
  dmrv()
  // Module 3, of the other make, stays although it was heard as often and as lately as module 2.
  expect(listed()).toEqual([1, 3])
})

// Each state takes two bits, and only 01 counts as on. From the top, 0x45 is 01 00 01 01, with red
// on and yellow off; 0x90 is 10 01 00 00, with yellow on and red off; 0xff is 11 throughout, which
// turns nothing on.
test.each([
  [0x45, { redLampStatus: true, yellowLampStatus: false, operatingStatus1: 'ON', operatingStatus2: 'active' }],
  [0x90, { redLampStatus: false, yellowLampStatus: true, operatingStatus1: 'OFF', operatingStatus2: 'standby' }],
  [0xff, { redLampStatus: false, yellowLampStatus: false, operatingStatus1: 'OFF', operatingStatus2: 'standby' }],
])('the lamps of DM-RV byte %i', (byte, status) => {
  // Every state is on in 0x55, so anything left over from this first message would show in the
  // comparison after the second.
  receive('FECA', 0, [0x55, 0, 0, 0, 0, 0, 0, 0])
  receive('FECA', 0, [byte, 90, 1, 3, 0, 255, 255, 255])
  expect(list.dmrvList[0]).toEqual({ SA: 0, diagnosticData: `${byte} 90 1 3 0 255 255 255`, ...status })
  expect(listed()).toEqual([])
})

/** A transport packet: its number and seven characters. */
const packet = (number: number, text: string) => [
  number,
  ...text
    .padEnd(7, '*')
    .split('')
    .map(c => c.charCodeAt(0)),
]

// The first model in the joined text wins, and the serial number is up to twelve characters from
// where it begins: 'A600D-123456' drops the 78 that follows, while 'a400lp*' is cut short by the
// end of the text.
test.each([
  ['in order', ['Aqua-Ho', 't*A600D', '-123456', '78*A250'], { model: 'A600D', serialNumber: 'A600D-123456' }],
  ['near the end', ['a400lp*'], { model: 'a400lp', serialNumber: 'a400lp*' }],
  ['without a model', ['Heater'], { model: '--', serialNumber: '--' }],
])('the heater of a product text %s', (_, texts, product) => {
  receive('FED8', 66, heater)
  expect(list.devices[66]).toMatchObject({ type: 'Aqua-Hot Controller', valid: false, model: '--', serialNumber: '--' })
  for (const [i, text] of texts.entries()) receive('EBFF', 66, packet(i + 1, text))
  expect(list.devices[66]).toMatchObject(product)
})

test('a product text is read in the order of its packet numbers, and anew when one comes again', () => {
  receive('FED8', 66, heater)
  for (const [number, text] of [
    [2, 'D-12345'],
    [3, '6789'],
    [1, '***A675'],
  ] as const)
    receive('EBFF', 66, packet(number, text))
  // In order the packets read '***A675', 'D-12345', '6789', so the model is found only across the
  // border of the first two.
  expect(list.devices[66]).toMatchObject({ model: 'A675D', serialNumber: 'A675D-123456' })
  // The new packet 1 replaces the old one while 2 and 3 are kept, which is why the rest of the
  // serial number is unchanged.
  receive('EBFF', 66, packet(1, '***A450'))
  expect(list.devices[66]).toMatchObject({ model: 'A450D', serialNumber: 'A450D-123456' })
})

test('two climate devices on one instance are warned of, until one moves', () => {
  for (const SA of [1, 2, 3]) receive('FED8', SA, controller)
  list.setDeviceCanInstance(1, 0x51)
  list.setDeviceCanInstance(2, 0x51)
  expect(list.devices[1]).toMatchObject({ name: 'Vent Fan', canInstance: '51', caution: false })
  expect(list.devices[2]).toMatchObject({ caution: true, cautionReason: expect.stringContaining('same instance') })
  // The check is made for the device whose instance is being set, so device 1 learns of the clash
  // only when its own is set again.
  list.setDeviceCanInstance(1, 0x51)
  expect(list.devices[1]?.caution).toBe(true)
  list.setDeviceCanInstance(2, 3)
  expect(list.devices[2]).toMatchObject({ name: 'Air Con', canInstance: '3', caution: false, cautionReason: '' })
  // Instances are kept as hexadecimal text, so 10 becomes 'A'.
  list.setDeviceCanInstance(2, 10)
  expect(list.devices[2]).toMatchObject({ name: 'Air Con', canInstance: 'A' })
})

// The result tells whether a message was taken, not whether it listed a device: ECFF gives true
// and still leaves the list empty.
test.each([
  ['ECFF', 1, true],
  ['EF42', 1, false],
  ['FED8', undefined, false],
])('%s from %o lists nothing', (DGN, SA, isTaken) => {
  expect(receive(DGN, SA, controller)).toBe(isTaken)
  expect(listed()).toEqual([])
})
