import { countAt } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import type { Circuit, CvCircuit } from '../../../common/circuit'
import { readAgsSetting } from './agsSettings'
import type { PowerSvc } from './powerSvc'
import { readBreakerSize } from './shoreBreaker'

declare module '../../../common/circuit' {
  interface CvCircuit {
    /** An option that gives the coach another automatic start: the circuit that switches it, and what it is called. */
    altAGS?: string
    agsName?: string
  }
  interface Circuit {
    /** Of the sensor "shoreSense": what the coach calls the states of its automatic start. */
    disabledName?: string
    enabledName?: string
    quietTimeName?: string
    shoreName?: string
  }
}

type AgsVariable = CvCircuit & { target?: unknown }
type Flag = 'ags' | 'climateStart' | 'voltBasedStart' | 'insufShoreStart' | 'quietTime'

/** Settings that are on or off, by their numbers. */
const flags: Record<number, Flag> = {
  1: 'ags',
  46: 'climateStart',
  47: 'voltBasedStart',
  51: 'insufShoreStart',
  54: 'quietTime',
}
/** The hours until it switches itself off. */
const HOURS_LEFT = 3
const NO_DATA = 0xff

/** The starter of the engine asks for all that it goes by. */
const engineSettings = [47, 46, 51, 43, 44, 49, 12, 13, 14, 15, 22, 21, 88]
/** The controller of the engine. */
const ENGINE = 0x94
const engineStates: Record<number, string> = { 1: 'Not Running', 2: 'Starting', 3: 'Running', 4: 'Stopping' }

/** By the days that are left until it switches itself off. */
const notices = [
  'Has been auto-disabled',
  'Auto-disable in 1 day',
  'Auto-disable in 2 days',
  'Auto-disable in 3 days',
  'Auto-disable in 4 days',
  'Auto-disable in 5 days',
]

/** The automatic start of the generator, or of the engine where the coach has that. */
export const automaticStart = {
  // What is reported of it

  /** Byte 0 is a setting of the main controller, the value begins with byte 2. */
  ADVANCE_AGS_STATUS(this: PowerSvc, data: CanData): void {
    const { power, services } = this
    const [setting, , value] = data
    readAgsSetting(this, data)
    readBreakerSize(this, data)
    if (setting === HOURS_LEFT) tellHoursLeft(this, countAt(data, 2))
    else if (value === NO_DATA) return
    else if (setting in flags) readFlag(this, flags[setting], value === 1)
    else if (setting === services.RootState.circuits.prevAgEnable2?.circuit) power.agsFlag = value === 1
  },

  /** An option frame: whether it is on, and whether it may make noise now. */
  E210_POWER_STATUS(this: PowerSvc, data: CanData): void {
    if (data[1] !== NO_DATA) this.services.choices.report(this.power, { ags: data[1] === 1 })
    this.tellQuietTime(data[4])
  },

  /** It may make no noise now if that is 0. */
  tellQuietTime(this: PowerSvc, value: number): void {
    if (value !== NO_DATA) this.services.RootState.quietTimeEnabled = value === 0
  },

  /** An option frame: what it starts for. The shore power counts only with the climate; a coach may not have that at all. */
  E210_AGS_TRIGGER_STATUS(this: PowerSvc, [, , , , , climate, battery, shore]: CanData): void {
    const { power, services } = this
    if (climate !== NO_DATA) services.choices.report(power, { climateStart: climate === 1 })
    if (battery !== NO_DATA) services.choices.report(power, { voltBasedStart: battery === 1 })
    if (shore === NO_DATA) return
    services.choices.report(power, { insufShoreStart: shore !== 0 || (power.climateStart ? false : undefined) })
  },

  /** A variable says whether it is on, if "state" is its target. */
  processAgsCV(this: PowerSvc, { opposite = false, target }: AgsVariable, [, , value]: CanData): void {
    if (target === 'state') followOther(this, (value !== 0) !== opposite)
  },

  /** The circuit of another automatic start. */
  agsAltStatus(this: PowerSvc, { refName, state }: Circuit): void {
    if (refName === this.power.acPower?.ags?.altAGS) followOther(this, state === true)
  },

  /** An option says whether the coach has another automatic start. */
  processAltAgs(this: PowerSvc, option: CvCircuit, isThere: boolean): void {
    const ags = this.power.acPower?.ags
    if (!ags) return
    if (isThere) {
      const { altAGS, agsName } = option
      Object.assign(ags, { altAGS, agsName, name: agsName })
    } else if (option.state !== false) {
      // Nothing would tell any more that it is off.
      if (ags.altAGS) this.agsStateControlledByOtherCv = false
      Object.assign(ags, { altAGS: undefined, agsName: undefined, name: 'AGS' })
    }
    option.state = isThere
  },

  /** What the engine does while it may start by itself. */
  processAESStatus(this: PowerSvc, [, , state]: CanData): void {
    const { acPower } = this.power
    if (acPower?.ags?.hasAes) acPower.genText = engineStates[state] ?? acPower.genText
  },

  /** While it may not, it runs with the ignition. */
  processAes(this: PowerSvc, ignition: boolean): void {
    const { acPower, ags } = this.power
    if (acPower && !ags) acPower.genText = ignition ? 'Running' : 'Not Running'
  },

  /** The notices before it switches itself off. */
  addAgsNotifications(this: PowerSvc): void {
    const { messageCenterSvc } = this.services
    messageCenterSvc.addNotificationGroup('ags', { groupTitle: 'Auto Generator Start (AGS)' })
    for (const [days, text] of notices.entries()) {
      messageCenterSvc.addNotification('ags', String(days), {
        level: 2,
        title: 'AGS auto-disable',
        message: text,
        marquee: text,
        messageCenterDisplay: false,
      })
    }
  },

  /** What it does, as the pages call it. */
  agsState(this: PowerSvc): string {
    const { circuits, quietTimeEnabled } = this.services.RootState
    const {
      disabledName = 'Disabled',
      enabledName = 'Enabled',
      quietTimeName = 'Quiet Time',
      shoreName = 'Shore',
      state,
      watchDummy,
    } = circuits.shoreSense ?? {}
    const { ags, acPower } = this.power
    // Another automatic start has no quiet time.
    const quietName = acPower?.ags?.altAGS ? enabledName : quietTimeName
    // Some sensors tell all of it.
    if (watchDummy && typeof state === 'number') {
      return { 0: disabledName, 6: quietName, 7: shoreName }[state] ?? enabledName
    }
    if (ags) return quietTimeEnabled ? quietName : enabledName
    if (state) return shoreName
    // Until the coach has told, it may be on.
    return ags === undefined ? 'Unknown' : disabledName
  },

  // What the owner switches

  /** Switches it on or off. */
  agsToggle(this: PowerSvc): void {
    const { RootState, dgnSvc } = this.services
    const { altAGS, hasAes } = this.power.acPower?.ags ?? {}
    const { shoreSense } = RootState.circuits
    const on = !this.power.ags
    this.services.choices.choose(this.power, { ags: on })
    if (altAGS) {
      dgnSvc.configCan(altAGS, on ? 'on' : 'off', on ? 'begin' : 'end')
      return
    }
    if (!hasAes) {
      switchGenerator(this, on)
    } else if (on) {
      this.toggleCommand(0, 1)
      switchSetting(this, 1, on)
      this.requestStatus(13, ENGINE)
      for (const setting of engineSettings) this.requestStatus(setting)
    } else {
      this.requestStatus(1)
      this.toggleCommand(1, 0, 'end')
      this.toggleCommand(6, 0, 'end')
      switchSetting(this, 88, on)
      this.toggleCommand(79, 0, 'end')
      this.toggleCommand(184, 0, 'end')
    }
    if (!on && shoreSense) switchSetting(this, shoreSense.altCommand ? 172 : 174, on)
  },

  /** A generator that was stopped by hand must not start again by itself. */
  agsOff(this: PowerSvc): void {
    const { RootState, dgnSvc } = this.services
    const { altAGS } = this.power.acPower?.ags ?? {}
    if (altAGS && (this.power.ags || RootState.circuits[altAGS]?.state === true)) dgnSvc.configCan(altAGS, 'off', 'end')
    this.services.choices.choose(this.power, { ags: false })
    switchGenerator(this, false)
  },

  voltStartToggle(this: PowerSvc): void {
    toggle(this, 47)
  },

  /** Without the climate, it doesn't look at the shore power either. */
  climateStartToggle(this: PowerSvc): void {
    const { power, services } = this
    toggle(this, 46)
    if (power.climateStart) return
    if (power.insufShoreStart) services.choices.choose(power, { insufShoreStart: false })
    switchSetting(this, 51, false)
  },

  insufShoreStartToggle(this: PowerSvc): void {
    if (this.power.climateStart) toggle(this, 51)
  },

  quietTimeToggle(this: PowerSvc): void {
    toggle(this, 54)
  },

  /** Lets the climate start the generator once the owner has confirmed it; takes that back at once. */
  hvacLoadTrig(this: PowerSvc): void {
    this.hvacLoadWarning = !this.power.climateStart
    if (this.power.climateStart) this.climateStartToggle()
  },
}

function readFlag({ agsStateControlledByOtherCv, power, services }: PowerSvc, flag: Flag, isOn: boolean): void {
  if (flag === 'ags' && agsStateControlledByOtherCv) return
  // A coach that has never told it doesn't have it.
  if (flag === 'insufShoreStart' && power.insufShoreStart === undefined) return
  services.choices.report(power, { [flag]: isOn })
}

function tellHoursLeft({ services }: PowerSvc, hours: number | undefined): void {
  if (hours === undefined) return
  const { raiseError, releaseError } = services.messageCenterSvc
  const daysLeft = Math.ceil(hours / 24)
  for (const days of notices.keys()) {
    if (days === daysLeft) raiseError('ags', String(days))
    else releaseError('ags', String(days))
  }
}

function followOther(powerSvc: PowerSvc, isOn: boolean): void {
  powerSvc.services.choices.report(powerSvc.power, { ags: isOn })
  powerSvc.agsStateControlledByOtherCv = isOn
}

function switchGenerator(powerSvc: PowerSvc, on: boolean): void {
  switchSetting(powerSvc, 0, on)
  switchSetting(powerSvc, 1, on)
}

function toggle(powerSvc: PowerSvc, setting: number): void {
  const { power, services } = powerSvc
  const flag = flags[setting]
  services.choices.choose(power, { [flag]: !power[flag] })
  switchSetting(powerSvc, setting, power[flag] === true)
}

/** Has the main controller tell the new value as well. Nothing may hold back what switches a start off. */
function switchSetting(powerSvc: PowerSvc, setting: number, on: boolean): void {
  powerSvc.toggleCommand(setting, Number(on), on ? 'begin' : 'end')
  powerSvc.requestStatus(setting)
}
