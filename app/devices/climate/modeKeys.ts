import { type HvacZone, isSame, type OpModes, type ZoneStatuses } from '../../../classes/Hvac/HvacZone'
import type { CommandList } from '../../../common/can'
import { hasCommands } from '../../../common/circuit'
import { isRecord } from '../../../common/records'
import { isPicture } from '../../core/markup'
import type { Services } from '../../services'
import { holds } from '../../state/conditions'
import { send } from './fanKeys'
import type { HvacPaneCtrl } from './hvacPaneCtrl'
import type { HvacSvc } from './hvacSvc'

/** What the owner can switch on and off in a zone; its commands are in `canMessages` under the same name. */
type ZoneMode = 'cool' | 'heatPump' | 'varioHeat' | 'custom' | 'night' | 'dehumid' | 'aquaHot' | 'auto'

interface ModeKey {
  mode: ZoneMode | 'off'
  name: unknown
  icon: string
  isOn: boolean
  /** It does nothing at present. */
  rests: boolean
  /** It works, but another room cools meanwhile. */
  isOverridden?: boolean
}

interface Mode {
  name: (zone: HvacZone, hvacSvc: HvacSvc) => unknown
  icon: string
  isThere: (zone: HvacZone, services: Services) => unknown
  isOn: (zone: HvacZone) => unknown
  /** What of the zone's statuses is on with it. */
  status?: keyof typeof allOff
  /** The name by which a zone lists it among those that the generator locks. */
  lock: string
  /** What is shown before the commands go out, which may depend on it, and what once they have. */
  before?: (zone: HvacZone, on: boolean) => void
  after?: (zone: HvacZone, on: boolean, hvacSvc: HvacSvc) => void
}

const modes: Record<ZoneMode, Mode> = {
  cool: {
    name: ({ coolText }) => coolText,
    icon: 'img/vardane/cool.svg',
    isThere: ({ coolable }) => coolable,
    isOn: ({ statuses }) => statuses.coolStatus,
    status: 'coolStatus',
    lock: 'cool',
    before(zone, on) {
      if (zone.customButton) zone.statuses.heatPumpStatus = false
      zone.delayStatus = false
      zone.statuses.coolStatus = on
    },
  },

  heatPump: {
    name: ({ heatPumpText }) => heatPumpText,
    icon: 'img/vardane/heat.svg',
    isThere: (zone, { hvacSvc }) => hasHeatPump(hvacSvc, zone),
    isOn: ({ statuses }) => statuses.heatPumpStatus && !statuses.off,
    status: 'heatPumpStatus',
    lock: 'heatPump',
    before(zone) {
      if (zone.customButton) zone.statuses.coolStatus = false
      awaitHeat(zone)
    },
    after({ statuses }, on) {
      if (on) statuses.off = false
    },
  },

  varioHeat: {
    name: () => 'VarioHeat',
    icon: 'img/vardane/FurnaceWhite.svg',
    isThere: ({ varioHeatButton }, { RootState: { circuits } }) =>
      varioHeatButton && (!circuits.varioHeatOpt || circuits.varioHeatOpt.state),
    isOn: ({ varioHeatStatus }) => varioHeatStatus,
    lock: 'varioHeat',
  },

  custom: {
    name: ({ customButton }) => customButton?.name,
    icon: 'img/vardane/auto.svg',
    isThere: ({ customButton }) => customButton && !customButton.hide,
    isOn: ({ customButton }) => customButton?.state,
    lock: 'customButton',
    before: delay,
    after({ customButton: own }, on, { climateZones, services: { choices } }) {
      for (const { customButton } of Object.values(climateZones)) {
        if (customButton && (customButton === own || isSame(customButton.custZone, own?.custZone))) {
          choices.choose(customButton, { state: on })
        }
      }
    },
  },

  night: {
    name: () => 'Night',
    icon: 'img/vardane/night.svg',
    isThere: ({ trumaNight }) => trumaNight,
    isOn: ({ nightStatus }) => nightStatus,
    lock: 'customButton',
    before: delay,
  },

  dehumid: {
    name: () => 'Dehumid',
    icon: 'img/vardane/dehumid.svg',
    isThere: ({ trumaDehumid }) => trumaDehumid,
    isOn: ({ dehumidStatus }) => dehumidStatus,
    lock: 'customButton',
    before: delay,
  },

  aquaHot: {
    name: (zone, hvacSvc) => zone.furnaceName ?? hvacSvc.checkFurnaceText(zone) ?? hvacSvc.heaterName(),
    icon: 'img/vardane/tankHeater.svg',
    isThere: ({ AHOnly, AHZone, aquaHot, heatable, overrideAquaHotOption }) =>
      AHZone !== undefined && (AHOnly || (heatable && (aquaHot !== false || overrideAquaHotOption))),
    isOn: ({ statuses }) => statuses.aquaHotStatus,
    status: 'aquaHotStatus',
    lock: 'AH',
    before: awaitHeat,
  },

  auto: {
    name: () => 'Auto',
    icon: 'img/vardane/auto.svg',
    isThere: ({ AHZone, aquaHot, aquaHotInAuto, autoOrOff, coolable, heatPump, heatable }) =>
      ['auto', 'both'].includes(String(autoOrOff)) &&
      coolable &&
      heatable &&
      (heatPump || (AHZone !== undefined && aquaHot !== false && aquaHotInAuto !== false)),
    isOn: ({ statuses }) => statuses.auto,
    status: 'auto',
    lock: 'auto',
    before(zone, on) {
      zone.delayStatus = false
      zone.statuses.auto = on
    },
  },
}

/** The keys that bring a zone into a mode. */
export const modeKeys = {
  modeKeys(this: HvacPaneCtrl, room: string): ModeKey[] {
    const { services } = this
    const zone = services.hvacSvc.climateZones[room]
    const names = zone.AHOnly ? (['aquaHot'] as const) : (Object.keys(modes) as ZoneMode[])
    const keys = names
      .filter(mode => modes[mode].isThere(zone, services))
      .map((mode): ModeKey => {
        const picture = mode === 'custom' ? zone.customButton?.image : zone.images?.[mode]?.button
        return {
          mode,
          name: modes[mode].name(zone, services.hvacSvc),
          icon: isPicture(picture) ? picture : modes[mode].icon,
          isOn: isOn(services, room, mode),
          rests: !commandsOf(services, room, mode),
          isOverridden: mode === 'heatPump' && this.acOverride(zone),
        }
      })
    if (zone.AHOnly || !['off', 'both'].includes(String(zone.autoOrOff))) return keys
    const isIdle = isOff(services.hvacSvc.statusesOf(room))
    return [...keys, { mode: 'off', name: 'Off', icon: 'img/vardane/power.svg', isOn: isIdle, rests: false }]
  },

  pressMode(this: HvacPaneCtrl, room: string, mode: ZoneMode | 'off'): void {
    const { dgnSvc, hvacSvc } = this.services
    const zone = hvacSvc.climateZones[room]
    if (mode === 'off') {
      dgnSvc.canHandler(zone.canMessages?.roomOff)
      showModes(hvacSvc, zone, { ...allOff, fanSp: 'Auto' }, { zone: 'off', AHZone: 'off', HPZone: 'off' })
      return
    }
    const commands = zone && commandsOf(this.services, room, mode)
    if (!commands) return
    const on = !isOn(this.services, room, mode)
    const { after, before, status } = modes[mode]
    before?.(zone, on)
    send(this.services, commands, on ? 'on' : 'off')
    after?.(zone, on, hvacSvc)
    if (status) showModes(hvacSvc, zone, { ...(on && endedBy(zone, status)), [status]: on }, opModesBy(zone, mode, on))
  },

  /** Whether a zone or floor gives way to the air conditioners, and one of them cools. */
  acOverride(this: HvacPaneCtrl, { override }: { override?: string }): boolean {
    const zones = Object.values(this.services.hvacSvc.climateZones)
    return override?.toLowerCase() === 'ac' && zones.some(({ statuses }) => statuses.coolStatus)
  },
}

const hasHeatPump = (hvacSvc: HvacSvc, { heatPump }: HvacZone) => Boolean(hvacSvc.hasHeatPump && heatPump)

const isOn = ({ hvacSvc }: Services, room: string, mode: ZoneMode) =>
  Boolean(modes[mode].isOn({ ...hvacSvc.climateZones[room], statuses: hvacSvc.statusesOf(room) }))

const isOff = ({ aquaHotStatus, auto, coolStatus, fanSp, heatPumpStatus }: ZoneStatuses) =>
  !aquaHotStatus && !heatPumpStatus && !coolStatus && !auto && fanSp === 'Auto'

/** What a touch sends now, if anything. Some modes have other commands in a zone without a heat pump. */
function commandsOf(services: Services, room: string, mode: ZoneMode): CommandList | undefined {
  const { hvacSvc } = services
  const zone = hvacSvc.climateZones[room]
  const isLocked = zone.disabledOpModes?.includes(modes[mode].lock) && hvacSvc.isLocked(room)
  if (isLocked || holds(services, room, zone.disableButton?.[mode])) return undefined
  const { [mode]: usual, [`${mode}NoHP`]: withoutPump } = zone.canMessages ?? {}
  const commands = ((!hasHeatPump(hvacSvc, zone) && withoutPump) || usual) as StateCommands | undefined
  const own = commands?.[isOn(services, room, mode) ? 'off' : 'on']
  const sent = [own, commands].find(commands => isRecord(commands) && commands.conditional) ?? own
  return hasCommands(sent) ? sent : undefined
}

const allOff = { aquaHotStatus: false, auto: false, coolStatus: false, heatPumpStatus: false }

/** The modes that end as another one begins: a thermostat has one at a time. Hydronic heat may have its own. */
function endedBy({ AHZone, zone }: HvacZone, status: keyof typeof allOff): Partial<typeof allOff> {
  const hasOwn = !isSame(AHZone, zone)
  if (status === 'aquaHotStatus' && hasOwn) return {}
  const ended = { auto: false, coolStatus: false }
  // Whichever heat it is, a thermostat may tell both.
  if (status === 'aquaHotStatus' || status === 'heatPumpStatus') return ended
  return { ...ended, heatPumpStatus: false, ...(!hasOwn && { aquaHotStatus: false }) }
}

/** What the thermostats of a zone are set to by a touch. */
function opModesBy({ AHZone, HPZone, zone }: HvacZone, mode: ZoneMode, on: boolean): Partial<OpModes> {
  const set = on ? mode : 'off'
  if (mode === 'aquaHot' && !isSame(AHZone, zone)) return { AHZone: set }
  return { zone: set, HPZone: HPZone !== undefined && mode === 'heatPump' ? set : 'off' }
}

function showModes(
  { services: { choices } }: HvacSvc,
  { opMode, statuses }: HvacZone,
  shown: Partial<ZoneStatuses>,
  opModes: Partial<OpModes>,
): void {
  choices.choose(statuses, shown)
  if (isRecord(opMode)) choices.choose(opMode as OpModes, opModes)
}

/** The next status may be older than the touch. */
function delay(zone: HvacZone): void {
  zone.delayStatus = true
}

/** Where a zone has both kinds of heat, its thermostat says only later which one it has taken. */
function awaitHeat(zone: HvacZone): void {
  if (!zone.hpToggle) return
  Object.assign(zone.statuses, allOff, { off: false })
  delay(zone)
}

/** What a mode is sent to go on and off, or a choice between commands for both. */
type StateCommands = Partial<Record<'on' | 'off' | 'conditional', CommandList>>
