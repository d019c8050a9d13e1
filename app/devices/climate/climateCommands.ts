import { type HvacZone, isSame, type OpModes } from '../../../classes/Hvac/HvacZone'
import type { CanByte, CanCommandRecord, CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { HvacUtilities } from '../../../common/HvacUtilities'
import { isRecord } from '../../../common/records'
import { initialCaps } from '../../core/filters'
import { entryOf, writeField } from '../../state/fields'
import type { HvacSvc } from './hvacSvc'

/** The thermostats of a zone, each with the mode that it is set to and the list of rooms where a sync sets it, too. */
const devices = [
  { device: 'zone', rooms: 'hvacRoomsToSync' },
  { device: 'HPZone', rooms: 'hvacHPRoomsToSync' },
  { device: 'AHZone', rooms: 'hvacAHRoomsToSync' },
] as const
type Device = (typeof devices)[number]['device']

/** High byte first. */
type SetPointBytes = CanByte[]
const UNCHANGED: SetPointBytes = [0xff, 0xff]

const AUTO = 0xff
const fanSpeeds: Record<string, number> = { auto: AUTO, high: 0xc8, low: 0x64 }
const opModes: Record<string, number> = { off: 0, cool: 1, heat: 2, heatpump: 2, aquahot: 2, auto: 3 }
const FAN_ONLY = 4

/** What the owner sets in several rooms at once, and zones whose state is told by loads. */
export const climateCommands = {
  /** Sets other rooms to the mode, the fan speed and the set point for cooling of this one. */
  syncHvacZones(this: HvacSvc, room: string): void {
    const main = this.climateZones[room]
    if (typeof main?.statuses.fanSp !== 'string' || !isRecord(main.opMode)) return
    const { fanSp, coolTempSetPoint } = main.statuses
    const cool =
      coolTempSetPoint === undefined ? UNCHANGED : HvacUtilities.getTemp(Number(coolTempSetPoint), this.tempUnits)
    const fanSpeed = this.fanSpeedToHex(fanSp)
    for (const target of this.hvacButtons ?? []) {
      for (const device of thermostatsToSet(this, main, target)) {
        const mode = (main.opMode as OpModes)[device]
        this.services.SocketSvc.sendCAN(this.setSyncBytes(device, target, UNCHANGED, cool, fanSpeed, mode))
      }
    }
  },

  /** The command that sets one thermostat of a room; an empty one, which is not sent, where the room has none. */
  setSyncBytes(
    this: HvacSvc,
    device: Device,
    room: string,
    heat: SetPointBytes,
    cool: SetPointBytes,
    fanSpeed: number,
    opMode: string,
  ): CanCommandRecord {
    const instance = this.climateZones[room]?.[device]
    if (instance === undefined) return {}
    return {
      canID: '0x19FEF900',
      byte0: Number(instance),
      byte1: (fanSpeed === AUTO ? 0xc0 : 0xd0) + opModeByte(opMode, fanSpeed),
      byte2: fanSpeed,
      byte3: heat[1],
      byte4: heat[0],
      byte5: cool[1],
      byte6: cool[0],
      byte7: 0xff,
    }
  },

  /** A speed that thermostats don't know leaves the fan to them. */
  fanSpeedToHex(fanSpeed: string): number {
    return fanSpeeds[fanSpeed.toLowerCase()] ?? AUTO
  },

  /** Shows a zone without any mode, until its thermostat reports the one that it is about to take. */
  clearHvacStatus({ statuses }: HvacZone): void {
    const off = { aquaHotStatus: false, heatPumpStatus: false, coolStatus: false, customStatus: false }
    Object.assign(statuses, off, { auto: false, off: false })
  },

  /** Takes the state of a zone without a thermostat, or of a key of another maker's device, from a load. */
  hvacStatus(this: HvacSvc, [, , level]: CanData, { refName, room = '' }: Circuit): void {
    if (showDeviceKey(this, room, refName, level)) return
    const statuses = this.climateZones[room]?.statuses
    if (!statuses) return
    if (!/fan/i.test(refName)) {
      writeField(statuses, refName, level > 0)
      return
    }
    const speed = initialCaps(refName.toLowerCase().replace('fan', ''))
    if (level > 0) statuses.fanSp = speed
    // Each speed has a load of its own, so those of the others are off.
    else if (!statuses.fanSp || statuses.fanSp === speed) statuses.fanSp = 'off'
  },
}

/** Shows the state of a key of another maker's device, "coolStatus" for its key "cool"; tells whether it has that key. */
export function showDeviceKey({ Hvac }: HvacSvc, room: string, statusName: string, value: number): boolean {
  const { buttons = {} } = (Hvac[room] ?? {}) as Partial<HvacZone>
  const key = entryOf(buttons, statusName.replace('Status', ''))
  if (!key) return false
  key.state = value > 0
  if ('canState' in key) key.canState = value
  return true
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

function opModeByte(opMode: string, fanSpeed: number): number {
  const mode = opModes[opMode.toLowerCase()] ?? 0
  return mode === 0 && fanSpeed !== AUTO && fanSpeed !== 0 ? FAN_ONLY : mode
}
