import { bits, countAt } from '../../common/bytes'
import type { CanData, CanRxFrame } from '../../common/can'
import { HvacUtilities } from '../../common/HvacUtilities'
import { BatteryMonitor } from './BatteryMonitor'
import { duration, inRange, milliamperes, NONE, percent, volts, warmth } from './dcSource'
import type { DcPower } from './Power'
import type { PowerMeans } from './PowerMeans'

/** The faults that a shunt tells, by pairs of bits from the lowest of byte 2 on. */
const faultList = [
  'High Voltage Limit',
  'High Voltage Disconnect',
  'Low Voltage Limit',
  'Low Voltage Disconnect',
  'Low SoC Limit',
  'Low SoC Disconnect',
  'Low DC Source Temp. Limit',
  'Low DC Source Temp. Disconnect',
  'High DC Source Temp. Limit',
  'High DC Source Temp. Disconnect',
  'High Current DC Source limit',
  'High Current DC Source Disconnect',
]

const systemVoltages: Record<number, string> = { 1: '12V', 2: '24V', 3: '36V', 4: '48V' }
const batteryTypes: Record<number, string> = {
  0: 'Flooded',
  1: 'Gel',
  2: 'AGM',
  3: 'LFP',
  12: 'Custom 1',
  13: 'Custom 2',
}

/** How a message about the battery of a shunt begins. */
const SETTINGS = [0x50, 0x47, 0x06]
const noSettings = { systemVoltage: 'N/A', batteryType: 'Unknown' }

/** Where two shunts usually are on the bus: the first, and the second beside it. */
const usualPairs = [
  [0x45, 0xaf],
  [0xaf, 0xae],
]
const addresses = usualPairs.flat()

/** How the names of a shunt's readings end, by its DC instance. */
const endings = { 1: '', 2: '2' } as const
export type Shunt = (typeof endings)[keyof typeof endings]

/** One or two shunts of Go Power!, each of which measures a battery. The readings of the second one end in 2. */
export class GoPowerShunt extends BatteryMonitor {
  _voltage = NONE as string
  _voltage2 = NONE as string
  /** Into the battery. */
  _current: number | string = NONE
  _current2: number | string = NONE
  _stateOfCharge: number | string = NONE
  _stateOfCharge2: number | string = NONE
  /** Until it is empty, or full while it is charged. */
  _timeRemaining = '----hrs --mins'
  _timeRemaining2 = '----hrs --mins'
  /** In ampere-hours. */
  _capacity: number | string = NONE
  _capacity2: number | string = NONE
  _instanceFault = false
  _instanceFault2 = false
  /** As the bus counts it. */
  readonly #temperatures: Partial<Record<Shunt, number>> = {}
  /** By the address that told them. Which of the two is there, only other messages say for certain. */
  readonly #settings = new Map<number, typeof noSettings>()
  /** Where each shunt has told of its battery from, by its DC instance. */
  readonly #addresses: Record<number, number> = {}
  /** The message center has the messages of these faults. */
  readonly #known = new Set<string>()

  constructor(
    means: PowerMeans,
    readonly dcPower: DcPower,
  ) {
    super(means)
  }

  /** A shunt is at this address. */
  static isAt(address: number): boolean {
    return addresses.includes(address)
  }

  /** It begins as a message about the battery of a shunt does. */
  static isAbout(data: CanData): boolean {
    return SETTINGS.every((byte, i) => data[i] === byte)
  }

  /** Two of them share the house battery. */
  get areTwo(): boolean {
    return (this.dcPower.numOfShunts ?? 1) > 1
  }

  /** Of the house battery, which the first one measures. */
  get stateOfCharge(): string | number {
    return this._stateOfCharge
  }

  /** Where it is on the bus; 0 while that is not known. */
  get _instance1(): number {
    return this.#addresses[1] ?? this.#usualAddress(0)
  }

  get _instance2(): number {
    return this.#addresses[2] ?? this.#usualAddress(1)
  }

  get _temperature(): string | number {
    return this.#degrees('')
  }

  get _temperature2(): string | number {
    return this.#degrees('2')
  }

  get _systemVoltage(): string {
    return this.#settingsOf('').systemVoltage
  }

  get _systemVoltage2(): string {
    return this.#settingsOf('2').systemVoltage
  }

  get _batteryType(): string {
    return this.#settingsOf('').batteryType
  }

  get _batteryType2(): string {
    return this.#settingsOf('2').batteryType
  }

  get isDischarge(): string {
    return this.#state('')
  }

  get isDischarge2(): string {
    return this.#state('2')
  }

  DC_SOURCE_STATUS_1(data: CanData, frame?: CanRxFrame): void {
    const shunt = this.#speaker(data, frame)
    if (shunt === undefined) return
    this[`_voltage${shunt}`] = volts(data)
    this[`_current${shunt}`] = inRange(Math.trunc((500 - milliamperes(data)) / 1000))
  }

  DC_SOURCE_STATUS_2(data: CanData, frame?: CanRxFrame): void {
    const shunt = this.#speaker(data, frame)
    if (shunt === undefined) return
    if (shunt === '') this.hearStateOfCharge()
    this.#temperatures[shunt] = warmth(data)
    this[`_stateOfCharge${shunt}`] = percent(data[4])
    this[`_timeRemaining${shunt}`] = duration(countAt(data, 5))
  }

  DC_SOURCE_STATUS_6(data: CanData, frame?: CanRxFrame): void {
    const shunt = this.#speaker(data, frame)
    if (shunt === undefined) return
    const flags = faultList.map((_, i) => bits(data[2 + (i >> 2)], 2 * (i & 3), 2) > 0)
    this[`_instanceFault${shunt}`] = flags.includes(true)
    for (const [i, fault] of faultList.entries()) this.#tell(shunt, fault, flags[i])
  }

  DC_SOURCE_CONFIGURATION_STATUS_1(data: CanData, frame?: CanRxFrame): void {
    const shunt = this.#speaker(data, frame)
    if (shunt !== undefined) this[`_capacity${shunt}`] = countAt(data, 5) ?? NONE
  }

  GOPOWER_SHUNT_PROPRIETARY_DGN(data: CanData, { SA }: CanRxFrame): void {
    // One alone is known without its address.
    if (!GoPowerShunt.isAbout(data) || (SA === undefined && this.areTwo)) return
    this.#settings.set(SA ?? 0, {
      systemVoltage: systemVoltages[data[7] >> 4] ?? 'N/A',
      batteryType: batteryTypes[data[7] & 0xf] ?? 'Unknown',
    })
  }

  /** Which one speaks. From where is remembered. */
  #speaker([instance]: CanData, { SA = 0 }: Partial<CanRxFrame> = {}): Shunt | undefined {
    if (instance !== 1 && instance !== 2) return undefined
    if (GoPowerShunt.isAt(SA)) this.#addresses[instance] = SA
    return endings[instance]
  }

  /** Where the first or the second one must be, as long as only settings have been heard of it. */
  #usualAddress(place: number): number {
    const pair = usualPairs.find(([first]) => this.#settings.has(first)) ?? [0, 0]
    return Object.values(this.#addresses).includes(pair[place]) ? 0 : pair[place]
  }

  #settingsOf(shunt: Shunt): typeof noSettings {
    return this.#settings.get(shunt ? this._instance2 : this._instance1) ?? noSettings
  }

  #degrees(shunt: Shunt): string | number {
    const { tempUnits } = this.means.units
    const count = this.#temperatures[shunt]
    if (count === undefined) return NONE
    if (tempUnits !== 'Celsius') return HvacUtilities.hexToTemp(count >> 8, count & 0xff, tempUnits)
    return (Math.trunc((count / 32 - 273) * 10) / 10).toFixed(1)
  }

  #state(shunt: Shunt): string {
    const current = Number(this[`_current${shunt}`])
    if (this[`_instanceFault${shunt}`]) return 'Fault'
    return current > 0 ? 'Charging' : current < 0 ? 'Discharging' : NONE
  }

  /** Each fault of each shunt has a group of its own, which is made when it first occurs. */
  #tell(shunt: Shunt, fault: string, isActive: boolean): void {
    const { messageCenter } = this.means
    const title = `Go Power! Shunt ${shunt || (this.dcPower.numOfShunts === 1 ? '' : '1')}`
    const group = `${title} - ${fault}`
    if (isActive && !this.#known.has(group)) {
      this.#known.add(group)
      messageCenter.addNotificationGroup(group, { groupTitle: 'Go Power! Shunts' })
      messageCenter.addNotification(group, 'warning', { level: 2, title, message: fault, messageCenterDisplay: false })
    }
    if (isActive) messageCenter.raiseError(group, 'warning')
    else messageCenter.releaseError(group, 'warning')
  }
}
