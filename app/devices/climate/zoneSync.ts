import { type HvacZone, isSame, type OpModes } from '../../../classes/Hvac/HvacZone'
import type { CanByte, CanCommandRecord } from '../../../common/can'
import { HvacUtilities } from '../../../common/HvacUtilities'
import { isRecord } from '../../../common/records'
import type { HvacSvc } from './hvacSvc'

/** The thermostats of a zone, each with the list of rooms where a sync sets it, too. */
const devices = [
  { device: 'zone', rooms: 'hvacRoomsToSync' },
  { device: 'HPZone', rooms: 'hvacHPRoomsToSync' },
  { device: 'AHZone', rooms: 'hvacAHRoomsToSync' },
] as const
type Device = (typeof devices)[number]['device']

/** What a thermostat is to be set to. */
interface Settings {
  /** "off", "cool", "heat", "heatPump", "aquaHot" or "auto". */
  mode: string
  /** "high" or "low"; any other speed leaves the fan to the thermostat. */
  fan: string
  /** Set points in the unit in use. One that is not given stays as it is. */
  heat?: number | string
  cool?: number | string
}

const AUTO = 0xff
const fanSpeeds: Record<string, number | undefined> = { high: 0xc8, low: 0x64 }
const opModes: Record<string, number | undefined> = { cool: 1, heat: 2, heatpump: 2, aquahot: 2, auto: 3 }
const [OFF, FAN_ONLY] = [0, 4]

/** Rooms that are set together. */
export const zoneSync = {
  /** Sets other rooms to the mode, the fan speed and the set point for cooling of this one. */
  syncHvacZones(this: HvacSvc, room: string): void {
    const main = this.climateZones[room]
    if (typeof main?.statuses.fanSp !== 'string' || !isRecord(main.opMode)) return
    const { fanSp: fan, coolTempSetPoint: cool } = main.statuses
    for (const target of this.hvacButtons ?? []) {
      for (const device of thermostatsToSet(this, main, target)) {
        const mode = (main.opMode as OpModes)[device]
        this.services.SocketSvc.sendCAN(this.setSyncBytes(device, target, { mode, fan, cool }))
      }
    }
  },

  /** The command that sets one thermostat of a room; an empty one, which is not sent, where the room has none. */
  setSyncBytes(this: HvacSvc, device: Device, room: string, { mode, fan, heat, cool }: Settings): CanCommandRecord {
    const instance = this.climateZones[room]?.[device]
    if (instance === undefined) return {}
    const speed = fanSpeeds[fan.toLowerCase()] ?? AUTO
    const operation = opModes[mode.toLowerCase()] ?? (speed === AUTO ? OFF : FAN_ONLY)
    const [heatHigh, heatLow] = setPointBytes(this, heat)
    const [coolHigh, coolLow] = setPointBytes(this, cool)
    return {
      canID: '0x19FEF900',
      byte0: Number(instance),
      byte1: (speed === AUTO ? 0xc0 : 0xd0) + operation,
      byte2: speed,
      byte3: heatLow,
      byte4: heatHigh,
      byte5: coolLow,
      byte6: coolHigh,
      byte7: 0xff,
    }
  },
}

/** The thermostats of a room that a sync from `main` sets; one that serves two purposes is set once. */
function thermostatsToSet({ climateZones }: HvacSvc, main: HvacZone, room: string): Device[] {
  const zone = climateZones[room]
  const isListed = main.hvacRoomsToSync?.includes(room)
  return devices
    .filter(({ device, rooms }) => zone?.[device] !== undefined && main[rooms]?.includes(room))
    .map(({ device }) => device)
    .filter(device => device === 'zone' || !isListed || !isSame(zone[device], zone.zone))
}

function setPointBytes({ tempUnits }: HvacSvc, setPoint: number | string | undefined): CanByte[] {
  return setPoint === undefined ? [0xff, 0xff] : HvacUtilities.getTemp(Number(setPoint), tempUnits)
}
