import type { CanData } from '../../common/can'
import type { PushCondition } from '../Notifications/PushNotificationFile'
import { inRange, milliamperes, NONE, volts } from './dcSource'
import type { BatteryBank } from './Power'
import { numberOf, PowerBasics } from './PowerBasics'
import type { PowerMeans } from './PowerMeans'

type MessageCenter = PowerMeans['messageCenter']

/** The messages about a low voltage, with the conditions by which the module would find out by itself. */
const lowVoltage = {
  Warning: { level: 2, below: 11.5, conditions: [byte(2, 'LessThanOrEqualTo', 230)] },
  Caution: {
    level: 1,
    below: 11.8,
    conditions: [byte(2, 'LessThanOrEqualTo', 237), byte(2, 'GreaterThan', 230)],
  },
}
type Severity = keyof typeof lowVoltage
const severities = Object.keys(lowVoltage) as Severity[]

const REMEDY =
  'Check battery connections and start the generator to charge batteries. If the problem persists, there could be a ' +
  'generator failure or batteries may need replaced. Contact your service center for assistance.'

/** A battery of the coach: the one of the house, that of the chassis, or one of several. */
export class Battery {
  /** "house", "chassis" or the name of one of several. */
  readonly type: string
  readonly hide: boolean
  /** Only one of several has a name and a number of volts. */
  readonly batteryName: string | undefined
  readonly maxVolts: number | undefined
  /** It reports in a message of its own. Then the volts of DC sources are another reading. */
  dcPowerStatus = false

  outVoltage = NONE as string
  outVoltage2 = NONE as string
  /** Out of the battery. */
  outCurrent = NONE as string
  /** Into the battery. */
  outCurrent2: number | string = NONE
  /** No message tells what another side of it measures. */
  readonly inVoltage = NONE
  readonly inVoltage2 = NONE
  readonly inCurrent = NONE
  readonly inCurrent2 = NONE

  constructor(
    { type, hide = false, display, maxVolts }: BatteryBank,
    readonly messageCenter: MessageCenter,
  ) {
    this.type = type
    this.hide = hide
    this.batteryName = display
    this.maxVolts = maxVolts
    for (const severity of severities) this.#addMessage(severity)
  }

  DC_POWER_STATUS(data: CanData): void {
    this.dcPowerStatus = true
    this.outVoltage = volts(data)
    this.outCurrent = PowerBasics.getCurrent(data[5], data[4])
    this.#checkVoltage(this.outVoltage)
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    const reading = this.dcPowerStatus ? 'outVoltage2' : 'outVoltage'
    const amperes = Math.trunc((-milliamperes(data) - 500) / 1000)
    this[reading] = volts(data)
    // No charger gives that much.
    this.outCurrent2 = amperes > 9000 ? 0 : inRange(amperes)
    this.#checkVoltage(this[reading])
  }

  #checkVoltage(reading: string): void {
    const { hide, messageCenter, type } = this
    const voltage = numberOf(reading)
    if (hide || !messageCenter.showChassisError || Number.isNaN(voltage)) return
    const found = severities.find(severity => voltage < lowVoltage[severity].below)
    for (const severity of severities) {
      if (severity === found) messageCenter.raiseError('batteries', type + severity)
      else messageCenter.releaseError('batteries', type + severity)
    }
  }

  #addMessage(severity: Severity): void {
    const { level, below, conditions } = lowVoltage[severity]
    const title = `${this.type} Battery`
    this.messageCenter.addNotification('batteries', this.type + severity, {
      level,
      title,
      message: `below ${below} volts.`,
      marquee: `${title}: ${severity}`,
      remedy: REMEDY,
      messageCenterDisplay: false,
      pushNotifications: [
        {
          ID: 1000020001,
          Severity: severity,
          DGN: '0x1AAFD',
          NotificationIntervalMinutes: 200,
          Conditions: [byte(0, 'EqualTo', 1), ...conditions, byte(3, 'EqualTo', 0)],
        },
      ],
    })
  }
}

function byte(ByteOffset: number, ComparisonType: string, ComparisonValue: number): PushCondition {
  return { DataType: 'uint8', ByteOffset, ComparisonType, ComparisonValue }
}
