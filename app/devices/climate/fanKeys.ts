import { DEFAULT_HVAC_FAN_SPEEDS, type FanSpeed, type HvacZone } from '../../../classes/Hvac/HvacZone'
import type { CommandList } from '../../../common/can'
import { hasCommands } from '../../../common/circuit'
import { isRecord } from '../../../common/records'
import { Utilities } from '../../../common/Utilities'
import { capitalize } from '../../core/filters'
import type { Services } from '../../services'
import { evaluated, holds } from '../../state/conditions'
import type { HvacPaneCtrl } from './hvacPaneCtrl'
import type { HvacSvc } from './hvacSvc'

interface FanKey {
  speed: FanSpeed
  name: string
  isOn: boolean
  /** It does nothing at present. */
  rests: boolean
}

/** In half percents, and the modes of zone and fan with it: while the zone heats or cools, and otherwise. */
const usualSpeeds: Partial<Record<FanSpeed, [level: number, running: number, resting: number]>> = {
  high: [200, 0xdf, 0xd4],
  low: [100, 0xdf, 0xd4],
  auto: [0, 0xcf, 0xc0],
}

/** The keys that set the speed of a zone's fan, or the slider in place of them. */
export const fanKeys = {
  fanKeys(this: HvacPaneCtrl, room: string): FanKey[] {
    const { hvacSvc } = this.services
    const zone = hvacSvc.climateZones[room]
    const { compressorFanSpeeds: offered = DEFAULT_HVAC_FAN_SPEEDS, hasSlider, hiddenFans = {} } = zone
    const speeds: FanSpeed[] = hasSlider ? ['auto'] : ['high', 'med', 'low', 'auto']
    const { fanSp } = hvacSvc.statusesOf(room)
    return speeds
      .filter(speed => (offered[speed] ?? speed !== 'med') && !hiddenFans[speed])
      .map(speed => ({
        speed,
        name: nameOf(this.services, zone, speed),
        isOn: fanSp === capitalize(speed),
        rests: !commandsOf(this.services, room, speed),
      }))
  },

  setFan(this: HvacPaneCtrl, room: string, speed: FanSpeed): void {
    const { choices, dgnSvc, hvacSvc } = this.services
    const zone = hvacSvc.climateZones[room]
    const name = capitalize(speed)
    const commands = commandsOf(this.services, room, speed)
    if (!commands) return
    // Nothing reports it, so that a choice between commands may ask for it.
    if (zone.fakeStatus) zone.statuses.fanSp = name
    // The choice between commands for the middle speed is one between yes and no.
    if (speed === 'med') dgnSvc.canHandler(commands)
    else send(this.services, commands)
    choices.choose(zone.statuses, { fanSp: name })
  },

  /** Whether a zone does without its slider at present. */
  disableSlider(this: HvacPaneCtrl, { canMessages, refName }: HvacZone): boolean {
    const slider = canMessages?.fanSlider
    if (!isRecord(slider)) return false
    return !evaluated(this.services, refName, () => this.services.evalSvc.processHvacConditional(slider).condition)
  },

  /** A finger is on the slider: the zone goes over to the speed that it sets. */
  fanSlide(this: HvacPaneCtrl, zone: HvacZone): void {
    if (this.disableSlider(zone)) return
    send(this.services, zone.canMessages?.fanSlider)
    this.services.choices.slide(zone.statuses, { fanSp: 'fanSlider' })
  },

  /** The finger has left the slider: sends the speed that it has set, in percent. */
  sendFanValue(this: HvacPaneCtrl, zone: HvacZone): void {
    const { RootState, choices, dgnSvc } = this.services
    const commands = zone.canMessages?.changeFan
    if (!Array.isArray(commands) || this.disableSlider(zone)) return
    choices.choose(zone, { fanValue: zone.fanValue })
    const [speed, instance] = [zone.fanValue ?? 0, RootState.QMDInstance].map(Utilities.convertToHex)
    dgnSvc.canHandler(commands.map(text => text.replaceAll('{speed}', speed).replaceAll('{instance}', instance)))
  },
}

function nameOf(
  services: Services,
  { compressorFanSpeeds, disableButton, refName }: HvacZone,
  speed: FanSpeed,
): string {
  const name = capitalize(speed)
  if (speed === 'auto' && disableButton?.fanAutoOff) {
    return holds(services, refName, disableButton.fanAutoOff) ? 'Off' : name
  }
  return compressorFanSpeeds?.[`${name as 'High' | 'Med' | 'Low' | 'Auto'}Info`]?.displayName ?? name
}

/** What a key sends now, if anything. A zone that chooses its mode by itself chooses its fan speed, too. */
function commandsOf(services: Services, room: string, speed: FanSpeed): CommandList | undefined {
  const { hvacSvc } = services
  const zone = { ...hvacSvc.climateZones[room], statuses: hvacSvc.statusesOf(room) }
  const { canMessages, dehumidStatus, disableButton, noHeatFan, refName, statuses } = zone
  const action = `fan${capitalize(speed)}`
  if (statuses.auto || (refName === 'gree' && dehumidStatus)) return undefined
  if (speed !== 'auto') {
    const heats = statuses.aquaHotStatus || statuses.heatPumpStatus
    if ((noHeatFan && heats) || holds(services, refName, disableButton?.[action])) return undefined
  }
  const commands = canMessages?.[action] ?? usualCommand(hvacSvc, zone, speed)
  return hasCommands(commands) ? commands : undefined
}

export function send({ dgnSvc, evalSvc }: Services, commands: CommandList | undefined, state?: 'on' | 'off'): void {
  if (isRecord(commands) && commands.conditional) evalSvc.processCanConditional(commands, state)
  else dgnSvc.canHandler(commands)
}

/** Hydronic heat and heat pumps run their fans themselves. */
function usualCommand(hvacSvc: HvacSvc, zone: HvacZone, speed: FanSpeed): CommandList | undefined {
  const { aquaHotStatus, coolStatus, heatPumpStatus } = zone.statuses
  const usual = usualSpeeds[speed]
  const thermostat = thermostatOf(hvacSvc, zone)
  if (!usual || Number.isNaN(thermostat) || aquaHotStatus || (heatPumpStatus && zone.heatPump)) return undefined
  const [level, running, resting] = usual
  const modes = heatPumpStatus || coolStatus ? running : resting
  return [`can,0x19FEF900,${[thermostat, modes, level].map(Utilities.convertToHex)},FF,FF,FF,FF,FF`]
}

/** The thermostat that runs the fan of a zone; NaN where there is none. */
function thermostatOf({ hasHeatPump }: HvacSvc, { AHZone, HPZone, heatPump, heatable, zone }: HvacZone): number {
  if (!hasHeatPump && heatable) return Number(AHZone ?? zone)
  return Number((heatPump ? HPZone : undefined) ?? zone)
}
