// biome-ignore format: ten to a line, so that places can be counted
const AV_ZONES: readonly string[] = [
  'OVHD', 'Front', 'Livingroom', 'Slide', 'Bedroom', 'Patio', 'Exterior', 'Shower', 'Top Bunk', 'Bottom Bunk',
  'Zone 0', 'Zone 1', 'Zone 2', 'Zone 3', 'Zone 4', 'Zone 5', 'Zone 6', 'Zone 7', 'Zone 8', 'Zone 9',
  'Zone 10',
]

// biome-ignore format: ten to a line, so that places can be counted
const AV_DEVICES: readonly string[] = [
  'Broadcast TV', 'Sat 1', 'Sat 2', 'Sat 3', 'Sat 4', 'Blu-ray 1', 'Blu-ray 2', 'Blu-ray 3', 'Blu-ray 4', 'Radio',
  'Bluetooth', 'Net Radio', 'USB', 'Apple TV 1', 'Apple TV 2', 'Fire TV 1', 'Fire TV 2', 'HDMI Aux 1', 'HDMI Aux 2', 'HDMI Aux 3',
  'Sound Bar 1', 'Sound Bar 2',
]

// biome-ignore format: ten to a line, so that places can be counted
const AV_ACTIONS: readonly string[] = [
  'n0', 'n1', 'n2', 'n3', 'n4', 'n5', 'n6', 'n7', 'n8', 'n9',
  'power', 'n11', 'n12', 'actstart', 'avOff', 'powerOn', 'powerOff', 'source', 'TV', 'hdmi1',
  'hdmi2', 'hdmi3', 'hdmi4', 'red', 'yellow', 'green', 'blue', 'volumeUp', 'volumeDown', 'mute',
  'dPadUp', 'dPadDown', 'dPadLeft', 'dPadRight', 'dPadOk', 'back', 'unused_0', 'channelUp', 'channelDown', 'channelPrevious',
  'rScan', 'fScan', 'play', 'pause', 'stop', 'record', 'previousTrack', 'nextTrack', 'unused_1', 'unused_2',
  'stopIR', 'Bluetooth', 'Aux', 'USB/BT', 'D-In', 'Optical', 'Analog', 'subwooferUp', 'subwooferDown', 'trebleUp',
  'trebleDown',
]

/** The numbers and names of a module that switches audio and video by itself. Lengths and sizes are in bytes. */
export const CanAvConstants = Object.freeze({
  // What it knows by its place in these lists: "Zone 0" is zone 10.
  AV_ZONES,
  AV_DEVICES,
  AV_ACTIONS,
  MAX_NUMBER_AV_ZONES: AV_ZONES.length,
  MAX_NUMBER_AV_DEVICES_PER_ZONE: AV_DEVICES.length,
  MAX_NUMBER_AV_ACTIONS_PER_DEVICE: AV_ACTIONS.length,
  ZONE_ID_UNSPECIFIED: 0xff,
  DEVICE_ID_UNSPECIFIED: 0xff,
  ACTION_ID_UNSPECIFIED: 0xff,
  /** Of a zone that the coach doesn't have. */
  ZONE_ID_COACH_MISSING_ZONE: 0xff,
  /** IR gateways have the ports 1 to 3. */
  MAX_GLOBAL_CACHE_PORT_NUMBER: 3,

  AV_MUTEX_TYPE: Object.freeze({ INVALID: 0, ACTION: 1, ACTIVITY: 2, UPDATE: 3 }),
  AV_DATABASE_SECTOR_TYPE: Object.freeze({ HEADER: 0, CONFIG: 1 }),

  // The database: sectors that are erased as a whole, and written and read in blocks
  AV_DATABASE_BLOCK_SIZE: 512,
  AV_DATABASE_SECTOR_SIZE: 4096,
  AV_DATABASE_MAXIMUM_SECTORS: 384,
  AV_DATABASE_MAXIMUM_SECTORS_HEADER: 3,
  AV_DATABASE_MAXIMUM_SECTORS_BODY: 381,
  /** What the module keeps for itself before the entries of the header. */
  AV_DATABASE_HEADER_HEADER_SIZE: 96,
  AV_DATABASE_HEADER_ENTRY_LENGTH: 32,
  AV_DATABASE_SECTOR_NUMBER_LENGTH: 2,
  AV_CONFIG_UNIQUE_ID_MAX_LENGTH: 30,

  // The zone-device map
  AV_ZONE_DEVICE_MAP_VERSION_CURRENT: 1,
  AV_ZONE_DEVICE_MAP_SIZE: 904,
  BYTES_AV_ZONE_DEVICE_MAP_VERSION: 2,
  BYTES_AV_ZONE_DEVICE_MAP_RESERVED: 1,
  MAX_NUMBER_AV_ZONES_PER_COACH: 5,
  AV_DEVICE_BUFFER_LENGTH: 8,

  // The activity list
  AV_ACTIVITY_LIST_VERSION_CURRENT: 1,
  AV_ACTIVITY_LIST_SIZE: 882,
  BYTES_AV_ACTIVITY_LIST_VERSION: 2,
  MAX_NUMBER_AV_ACTIVITIES_PER_COACH: 20,
  MAX_NUMBER_AV_ACTIONS_PER_ACTIVITY: 10,
  AV_ACTIVITY_BUFFER_LENGTH: 44,
  AV_ACTIVITY_HEADER_LENGTH: 4,
  BYTES_AV_ACTIVITY_HEADER_RESERVED: 1,
  AV_ACTIVITY_ITEM_BUFFER_LENGTH: 4,
})
