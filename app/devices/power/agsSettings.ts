import type { AgsSettings } from '../../../classes/Power/Power'
import { numberOf } from '../../../classes/Power/PowerBasics'
import { countAt } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import { settingCommand } from './controllerSettings'
import type { PowerSvc } from './powerSvc'

type Amount = Extract<keyof AgsSettings, `voltBased${string}`>

/** Settings of two bytes by their numbers, with how many of their units are one of the panel's. */
const amounts: Record<number, [field: Amount, scale: number]> = {
  12: ['voltBasedStartTime', 1],
  13: ['voltBasedShutoffVoltage', 20],
  14: ['voltBasedShutoffTime', 60],
  15: ['voltBasedMinRunTime', 60],
  22: ['voltBasedMaxRunTime', 60],
  49: ['voltBasedStartVoltage', 20],
}
const quietTimes: Record<number, 'quietTimeStartValue' | 'quietTimeEndValue'> = {
  43: 'quietTimeStartValue',
  44: 'quietTimeEndValue',
}
/** How often it tries to start the generator, and how long it waits before it tries again. */
const ATTEMPTS = 21

/** The controller that keeps the settings of the automatic start. */
const CONTROLLER = 0x81
/** In a report: it says nothing of it. */
const UNCHANGED = 0xff

/** Takes a setting from its report: byte 0 is its number, bytes 2 and 3 are its value. */
export function readAgsSetting({ power, services: { choices } }: PowerSvc, data: CanData): void {
  const ags = power.acPower?.ags
  const [setting, , first, second] = data
  const count = countAt(data, 2)
  if (!ags || count === undefined) return
  if (setting in amounts) {
    const [field, scale] = amounts[setting]
    choices.report(ags, { [field]: count / scale })
  } else if (setting in quietTimes) {
    choices.report(ags, { [quietTimes[setting]]: { value: clockTime(first, second), hour: first, minutes: second } })
  } else if (setting === ATTEMPTS) {
    if (first !== UNCHANGED) choices.report(ags, { numberOfRetries: first })
    if (second !== UNCHANGED) choices.report(ags, { timeBetweenRetries: second })
  }
}

/** When the automatic start runs the generator, and for how long: these send what a page has put into its field. */
export const agsSettings = {
  GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_START_TIME(this: PowerSvc): void {
    sendAmount(this, 12)
  },

  GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_SHUTOFF_VOLTS(this: PowerSvc): void {
    sendAmount(this, 13)
  },

  GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_SHUTOFF_TIME(this: PowerSvc): void {
    sendAmount(this, 14)
  },

  GENERIC_INDICATOR_COMMAND_MIN_RUNTIME(this: PowerSvc): void {
    sendAmount(this, 15)
  },

  GENERIC_INDICATOR_COMMAND_MAX_RUNTIME(this: PowerSvc): void {
    sendAmount(this, 22)
  },

  GENERIC_INDICATOR_COMMAND_VOLTAGE_BASED_START_VOLTS(this: PowerSvc): void {
    sendAmount(this, 49)
  },

  GENERIC_INDICATOR_COMMAND_NUM_RETRIES(this: PowerSvc): void {
    const attempts = numberOf(this.power.acPower?.ags?.numberOfRetries)
    send(this, ATTEMPTS, 'numberOfRetries', [attempts, UNCHANGED])
  },

  GENERIC_INDICATOR_COMMAND_TIME_BETWEEN_RETRIES(this: PowerSvc): void {
    const pause = numberOf(this.power.acPower?.ags?.timeBetweenRetries)
    send(this, ATTEMPTS, 'timeBetweenRetries', [UNCHANGED, pause])
  },

  QUIET_TIME_START_TIME_COMMAND(this: PowerSvc): void {
    sendQuietTime(this, 43)
  },

  QUIET_TIME_END_TIME_COMMAND(this: PowerSvc): void {
    sendQuietTime(this, 44)
  },
}

function sendAmount(powerSvc: PowerSvc, setting: number): void {
  const [field, scale] = amounts[setting]
  const count = Math.round(numberOf(powerSvc.power.acPower?.ags?.[field]) * scale)
  send(powerSvc, setting, field, [count % 256, Math.floor(count / 256)])
}

function sendQuietTime(powerSvc: PowerSvc, setting: number): void {
  const field = quietTimes[setting]
  const { hour = NaN, minutes = NaN } = powerSvc.power.acPower?.ags?.[field] ?? {}
  send(powerSvc, setting, field, [hour, minutes])
}

function send(powerSvc: PowerSvc, setting: number, field: keyof AgsSettings, bytes: [low: number, high: number]): void {
  const { power, services } = powerSvc
  const ags = power.acPower?.ags
  // Without a value, or with one that is too large, the coach would be given another.
  if (!ags || !bytes.every(byte => byte >= 0 && byte <= 0xff)) return
  services.choices.choose(ags, { [field]: ags[field] })
  services.SocketSvc.delayedCAN(settingCommand(powerSvc, CONTROLLER, setting, ...bytes))
  powerSvc.requestStatus(setting)
}

/** "9:30 pm" */
function clockTime(hour: number, minutes: number): string {
  return `${hour % 12 || 12}:${String(minutes).padStart(2, '0')} ${hour < 12 ? 'am' : 'pm'}`
}
