import type { BleService } from '../../platform/Platform'
import type { CanAvApi } from '../CanAv/CanAvMixin'
import { type EthernetApi, EthernetApiMixin } from '../ReadAndWrite/EthernetApiMixin'
import { type FileApi, FileApiMixin } from '../ReadAndWrite/FileApiMixin'
import { type GeneralActions, GeneralActionsMixin } from '../ReadAndWrite/GeneralActionsMixin'
import { type EncryptedMessageIoApi, type MessageIoApi, MessageIoApiMixin } from '../ReadAndWrite/MessageIoApiMixin'
import { type PairedDevicesApi, PairedDevicesApiMixin } from '../ReadAndWrite/PairedDevicesApiMixin'
import { type TcpApi, TcpApiMixin } from '../ReadAndWrite/TcpApiMixin'
import { type WifiApi, WifiApiMixin } from '../ReadAndWrite/WifiApiMixin'
import { type AuthenticationLogApi, BleAuthenticationLogMixin } from './BleAuthenticationLogMixin'
import { BleBulkDataApiMixin, type BulkDataApi } from './BleBulkDataApiMixin'
import type { BleConnection } from './BleConnection'
import { BleConstants } from './BleConstants'
import { BleEncryptedConnectionMixin, type EncryptedConnection } from './BleEncryptedConnectionMixin'
import { BleLegacyConnectionMixin, type PlainConnection } from './BleLegacyConnectionMixin'
import { type GpsApi, GpsMixin } from './GpsMixin'

interface Mixin {
  mixin(connection: BleConnection): void
}

/** The operation that takes what a characteristic notifies. */
type ReceiveHook = '_onUartRx' | '_onBulkDataCommandRx' | '_onBulkDataDataRx' | '_onSecureUartRx'

/** One of the two ways in which modules speak. */
export interface ConnectionType {
  name: 'connectionTypeLegacy' | 'connectionTypeEncrypted'
  found: string
  /** The characteristics that the app listens to. The module has the first of them only with this type. */
  receives: [characteristic: string, hook: ReceiveHook][]
  /** In the order in which they are applied: a later one replaces members of the same names. */
  mixins: Mixin[]
}

/** What connections of both types get after their own mixins. */
const commonMixins = [
  MessageIoApiMixin,
  GeneralActionsMixin,
  FileApiMixin,
  TcpApiMixin,
  EthernetApiMixin,
  WifiApiMixin,
  PairedDevicesApiMixin,
]

const connectionTypes: ConnectionType[] = [
  {
    name: 'connectionTypeLegacy',
    found: 'Found legacy characteristic',
    receives: [
      [BleConstants.uartRxCharacteristic, '_onUartRx'],
      [BleConstants.bulkDataCommandCharacteristic, '_onBulkDataCommandRx'],
      [BleConstants.bulkDataDataCharacteristic, '_onBulkDataDataRx'],
    ],
    mixins: [BleLegacyConnectionMixin, BleBulkDataApiMixin, ...commonMixins],
  },
  {
    name: 'connectionTypeEncrypted',
    found: 'Found encryption characteristic',
    receives: [[BleConstants.secureUartRxCharacteristic, '_onSecureUartRx']],
    mixins: [BleEncryptedConnectionMixin, BleAuthenticationLogMixin, GpsMixin, ...commonMixins],
  },
]

/** How a module with these services speaks. The first characteristic that only one type has decides. */
export function findConnectionType(services: BleService[]): ConnectionType | undefined {
  return services
    .filter(({ uuid }) => uuid === BleConstants.halvornService)
    .flatMap(({ characteristics }) => characteristics)
    .map(({ uuid }) => connectionTypes.find(({ receives: [[characteristic]] }) => characteristic === uuid))
    .find(type => type !== undefined)
}

/** All that the mixins add to a connection once it is connected. Some of it only one type has, `CanAvApi` none yet. */
export type Capabilities = PlainConnection &
  BulkDataApi &
  EncryptedConnection &
  AuthenticationLogApi &
  GpsApi &
  MessageIoApi &
  EncryptedMessageIoApi &
  GeneralActions &
  FileApi &
  TcpApi &
  EthernetApi &
  WifiApi &
  PairedDevicesApi &
  CanAvApi
