import { deflateSync } from 'node:zlib'
import type config from '../../app/json/config.json'
import defaultFilter from '../../app/json/defaultFilter.json'
import { BleConstants } from '../../classes/BLE/BleConstants'
import type { FilterDefinition } from '../../classes/Filter/FilterDefinition'
import { fixedAddresses } from './Ethernet'
import type { File } from './Files'
import { makeFilter } from './filter'

/** The coach that the configuration was downloaded for. */
const coach = { year: '2020', manufacturer: 'Ostrelin', make: 'Corvelle', model: 'J', ver: 'V1', minorVer: 0 }

/** What the last phone left on the module: the coach's configuration and the filter of the same version. */
export function storedFiles(configuration: Pick<typeof config, 'version' | 'circuits'>): Map<number, File> {
  const { version, circuits } = configuration
  const document = deflateSync(Buffer.from(JSON.stringify({ ...configuration, coach }), 'latin1'))
  const macAddress = Uint8Array.of(0x02, 0x7a, 0x11, 0x00, 0x20, 0x27)
  return new Map([
    [BleConstants.BULK_FILE_ID_CONFIG, { version, bytes: document }],
    [BleConstants.BULK_FILE_ID_FILTER, { version, bytes: makeFilter(defaultFilter as FilterDefinition, circuits) }],
    [BleConstants.BULK_FILE_ID_MAC_ADDRESS, { version: '', bytes: macAddress }],
    // Only the first modules have them in a file.
    [BleConstants.BULK_FILE_ID_ETHERNET_SETTINGS, { version: '', bytes: Uint8Array.from(fixedAddresses) }],
  ])
}
