/*
 * Answers phones on the two endpoints of the simulated module, NRF and STM. Each function builds a
 * Processor from handlers keyed by message type and properties keyed by id, many of them spread in
 * from the module's own parts. The main controller also speaks unasked: its repeater and its place
 * on the module's bus send notices to phones with open links.
 */
import { BleConstants } from '../../classes/BLE/BleConstants'
import { fromText, toText, twoBytes } from '../bytes'
import type { Module } from './Module'
import { Processor } from './Processor'
import { Repeater } from './Repeater'

const {
  MESSAGE_IO_ENDPOINT_NRF: NRF,
  MESSAGE_IO_ENDPOINT_STM: STM,
  MESSAGE_IO_TYPE_STM_PROPERTY_UPDATED: UPDATED,
  MESSAGE_IO_TYPE_STM_SERVER_CONNECTION_STATUS: SERVER_CONNECTION,
  MESSAGE_IO_TYPE_STM_SEND_TCP_REPLY: TCP_REPLY,
  MESSAGE_IO_TYPE_STM_GET_GPS_LOCATION_ACK: LOCATION_ACK,
  MESSAGE_IO_TYPE_STM_GPS_LOCATION: LOCATION,
  MESSAGE_IO_STM_TRANSPORT_NONE: NONE,
  MESSAGE_IO_STM_TRANSPORT_WIFI: WIFI,
  MESSAGE_IO_STM_TRANSPORT_ETHERNET: ETHERNET,
  STATUS_OK: OK,
} = BleConstants

const location = { latitude: 44.428, longitude: -110.5885 }

/**
 * The log's handlers are spread first, so the reset handler wins if both have the same message
 * type.
 */
export function bleProcessor(module: Module): Processor {
  return new Processor(
    NRF,
    { ...module.log.handlers, [BleConstants.MESSAGE_IO_TYPE_NRF_RESET_DEVICE]: () => module.restart() },
    { [BleConstants.MESSAGE_IO_NRF_PROPERTY_FW_VERSION]: { get: () => fromText(module.firmware.ble) } },
  )
}

export function mainController(module: Module): Processor {
  const { firmware, guard, port, files, phones, tell } = module
  // Looks the links up at each sending, so a phone that connects later still gets the notices.
  const openLinks = () => module.openLinks()
  const repeater = new Repeater(port, (slot, notice) => {
    for (const phone of openLinks()) phone.send(STM, [...twoBytes(UPDATED), ...twoBytes(slot), ...notice])
  })
  /** Whether the module is connected to the relay server, and by which way. */
  const serverConnection = () => {
    const overWifi = module.isOnline ? WIFI : NONE
    // A plugged cable wins over Wi-Fi, online or not: plugged and offline gives 0 with ETHERNET,
    // unplugged and offline gives 0 with NONE.
    const transport = module.ethernet.isPlugged ? ETHERNET : overWifi
    return [...twoBytes(SERVER_CONNECTION), Number(module.isOnline), transport]
  }
  // The status that live() compares with. It starts as the present one, so the first call stays
  // silent unless something has changed.
  let told = serverConnection()
  module.bus.join({
    live() {
      const now = serverConnection()
      // Each status is a new array, so the joined text is compared, not the identity.
      if (`${now}` === `${told}`) return
      told = now
      for (const phone of openLinks()) phone.send(STM, now)
    },
  })
  return new Processor(
    STM,
    {
      ...port.handlers,
      ...files.handlers,
      ...phones.handlers,
      ...module.update.handlers,
      [SERVER_CONNECTION]: phone => phone.send(STM, serverConnection()),
      [BleConstants.MESSAGE_IO_TYPE_STM_SEND_TCP]: (phone, content) => {
        // The first four bytes become a dotted address, the rest is the text. The OK that follows
        // does not depend on what send returns.
        module.network.send(content.subarray(0, 4).join('.'), toText(content.subarray(4)))
        phone.send(STM, [...twoBytes(TCP_REPLY), OK])
      },
      [BleConstants.MESSAGE_IO_TYPE_STM_GET_GPS_LOCATION]: phone => {
        phone.send(STM, [...twoBytes(LOCATION_ACK), OK])
        phone.send(STM, [...twoBytes(LOCATION), ...fromText(JSON.stringify(location))])
      },
    },
    {
      ...phones.properties,
      ...module.ethernet.properties,
      ...repeater.properties,
      ...Object.fromEntries(
        BleConstants.MESSAGE_IO_STM_PROPERTY_ETHERNET_DEVICE.map((id, i) => [
          id,
          { get: () => (module.network.irGateways[i] ?? '0.0.0.0').split('.').map(Number) },
        ]),
      ),
      [BleConstants.MESSAGE_IO_STM_PROPERTY_FW_VERSION]: { get: () => fromText(firmware.stm) },
      [BleConstants.MESSAGE_IO_STM_PROPERTY_HW_VERSION]: { get: () => fromText(firmware.hardware) },
      [BleConstants.MESSAGE_IO_STM_PROPERTY_PAIRING_PIN]: {
        get: () => fromText(guard.pin),
        set: value => {
          guard.pin = toText(value)
          tell(`the PIN is now ${guard.pin}`)
          return [OK, ...value]
        },
      },
    },
  )
}
