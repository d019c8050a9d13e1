import type { AvDeviceRecord } from '../../classes/AV/AvDeviceRecord'
import type { Platform } from '../../platform/Platform'

const device = (deviceKey: string, type: string, deviceLocation: string, GCPort: string): AvDeviceRecord => ({
  deviceKey,
  deviceName: deviceKey,
  type,
  deviceLocation,
  irCodeLocation: `${deviceKey}.json`,
  GCAddress: '192.168.124.104',
  GCPort,
})

export const tv = device('tv', 'display', 'front', '1')
export const sat = device('sat', 'satellite', 'front', '2')
export const bar = { ...device('bar', 'switch', 'front', '3'), image: 'soundBar' }
export const dvd = device('dvd', 'bluray', 'bedroom', '1')

const plugged = (deviceKey: string) => ({ deviceKey })

/** A display with a sound bar and a satellite receiver, and a player that stands alone in the bedroom. */
export const installation = {
  deviceList: { tv, sat, bar, dvd },
  zones: {
    front: {
      name: 'Salon',
      tv: { ...tv, input: { hdmi1: '', hdmi2: plugged('sat') }, audioConnection: { Source: plugged('bar') } },
      bar: { ...bar, audioConnection: { Analog: '', TV: plugged('tv') } },
    },
    bedroom: {},
    Rero: {},
  },
}

/** Gives every device its commands; of one they tell how long it takes to be turned on. */
export function addCommands(platform: Platform): void {
  const read = platform.dataFile
  platform.dataFile = async name => {
    if (!name.startsWith('avSetup/irCodes/')) return read(name)
    return { IR: { type: {}, powerOn: name.endsWith('/tv.json') ? { delay: 26_000 } : {} } }
  }
}
