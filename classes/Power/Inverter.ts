import { countAt, countIn, twoBytes } from '../../common/bytes'
import type { CanData } from '../../common/can'
import type { Timer } from '../../common/timers'
import type { NotificationInit } from '../Notifications/Notification'
import { faults, voltageWarnings } from './inverterFaults'
import { numberOf, PowerBasics } from './PowerBasics'
import type { PowerMeans } from './PowerMeans'

/** In ms: after that a unit counts as off. */
const LONGEST_SILENCE = 120_000

const chargerStates = ['Disabled', 'No Charge', 'Bulk', 'Absorb', 'Unknown', 'Equalize', 'Float']
const inverterStates: Record<number, string> = { 0: 'Disabled', 2: 'Passthru', 4: 'Standby' }
const batteryTypes: Record<number, string> = {
  0: 'Flooded',
  1: 'Gel',
  2: 'AGM',
  3: 'Lithium',
  13: 'AGM2',
  18: 'Custom',
  19: 'Custom',
}
/** Of those that it can be told. */
const codes: Record<string, number> = { Flooded: 0, Gel: 1, AGM: 2, Lithium: 3, AGM2: 13 }

/** Nobody adds this group, on purpose: every inverter that is off would tell the owner of a low voltage. */
const GROUP = 'inverters'
const NO_DATA = 0xff
const NO_DATA_16 = 0xffff

/** One unit: an inverter with its charger. */
export class InverterLeg {
  /** The charger's side. */
  readonly in = { _volts: '0.0', _current: '5.0', _frequency: '0.0' }
  /** The inverter's side. */
  readonly out = { _volts: '0.0', _current: '5.0', _frequency: '0.0' }
  _inverterStatus = 'Unknown'
  /** Whether its inverter is on, as that was last switched, here or elsewhere. */
  isOn: boolean | undefined
  _chargerStatus = 'Unknown'
  /** Whether its charger is on, as that was last switched, here or elsewhere. */
  isChargerOn: boolean | undefined
  _dcVoltage = '----'
  _dcCurrent: number | string = '----'
  _icModel: string | undefined = 'Unknown'
  _icFirmwareRev: string | number = '----'
}

/** An inverter with its charger, or two of one make. Makes with messages of their own derive from it. */
export class Inverter {
  readonly name: string = ''
  readonly leg1 = new InverterLeg()
  readonly leg2 = new InverterLeg()
  /** The make, or both, as the configuration names it. */
  inverterName: string | string[] = ''
  /** Its charger takes commands only with a byte of 255. */
  charger255 = false
  /** In percent, of the first and of the second unit. */
  chargeRate: number | string = 0
  chargeRate2: number | string = 0
  faultStatus = 'No Faults Reported'
  modelNumber: CanData | undefined
  _bridgeFirmware = ''

  // What the owner can set, as it was chosen or reported last. Nothing is sent of what is not known.
  batteryType = 'Not Reported'
  ampHours: number | '---' = '---'
  searchWatts: number | undefined
  /** It stops below this voltage of the battery. */
  cutoutVolts: number | undefined
  /** Its charger lets go of a source below this voltage. */
  vacDropOut: number | undefined

  protected readonly means: PowerMeans
  /** One for both units: only the one that spoke last is missed. */
  protected readonly inverterSilence: Timer
  protected readonly chargerSilence: Timer

  constructor(means: PowerMeans) {
    this.means = means
    this.inverterSilence = means.timers.create()
    this.chargerSilence = means.timers.create()
  }

  get status(): string[] {
    return this.both(leg => leg._inverterStatus)
  }

  get chargerStatus(): string[] {
    return this.both(leg => leg._chargerStatus)
  }

  get inVolts(): string[] {
    return this.both(leg => leg.in._volts)
  }

  get inCurrent(): string[] {
    return this.both(leg => leg.in._current)
  }

  get inFrequency(): string[] {
    return this.both(leg => leg.in._frequency)
  }

  get outVolts(): string[] {
    return this.both(leg => leg.out._volts)
  }

  get outCurrent(): string[] {
    return this.both(leg => leg.out._current)
  }

  get outFrequency(): string[] {
    return this.both(leg => leg.out._frequency)
  }

  get icModel(): (string | undefined)[] {
    return this.both(leg => leg._icModel)
  }

  get icFirmwareRev(): (string | number)[] {
    return this.both(leg => leg._icFirmwareRev)
  }

  protected both<Reading>(read: (leg: InverterLeg) => Reading): Reading[] {
    return [this.leg1, this.leg2].map(read)
  }

  /** Each unit has two instances, one for either side. */
  protected _getCurrentLeg(instance: number): InverterLeg | undefined {
    return { 1: this.leg1, 65: this.leg1, 2: this.leg2, 66: this.leg2 }[instance]
  }

  // Statuses

  CHARGER_AC_STATUS_1(data: CanData): void {
    const leg = this._getCurrentLeg(data[0])
    if (!leg) return
    leg.in._volts = PowerBasics.getVolts(data[2], data[1])
    leg.in._frequency = PowerBasics.getFrequency(data[6], data[5])
  }

  INVERTER_AC_STATUS_1(data: CanData): void {
    const leg = this._getCurrentLeg(data[0])
    if (!leg) return
    const current = PowerBasics.getCurrent(data[4], data[3])
    leg.out._volts = PowerBasics.getVolts(data[2], data[1])
    leg.out._current = numberOf(current) > 30 ? current : '--'
    leg.out._frequency = PowerBasics.getFrequency(data[6], data[5])
    this.checkVoltage(leg)
  }

  CHARGER_STATUS(data: CanData): void {
    const leg = this._getCurrentLeg(data[0])
    if (!leg) return
    leg.in._current = PowerBasics.getCurrent(data[4], data[3])
    this.#showCharger(leg, chargerStates[data[6]] ?? 'Unknown')
    this.awaitSilence(this.chargerSilence, () => this.#showCharger(leg, 'No Charge'))
  }

  #showCharger(leg: InverterLeg, state: string): void {
    leg._chargerStatus = state
    this.means.choices.report(leg, { isChargerOn: state === 'Unknown' ? undefined : state !== 'Disabled' })
  }

  INVERTER_STATUS(data: CanData): void {
    const leg = this._getCurrentLeg(data[0])
    if (!leg) return
    this.#showState(leg, data[1] === NO_DATA ? 'Unknown' : (inverterStates[data[1]] ?? 'Enabled'))
    this.awaitSilence(this.inverterSilence, () => this.#showState(leg, 'Disabled'))
  }

  /** With power from shore, some go on saying "Passthru" while they are off. It means that one is on only when it is new. */
  #showState(leg: InverterLeg, state: string): void {
    const isRepeated = state === 'Passthru' && state === leg._inverterStatus
    leg._inverterStatus = state
    if (!isRepeated && state !== 'Unknown') this.means.choices.report(leg, { isOn: state !== 'Disabled' })
  }

  INVERTER_DC_STATUS(data: CanData): void {
    const leg = this._getCurrentLeg(data[0])
    if (!leg) return
    const volts = (data[1] / 2 / 10 + data[2] * 12.8).toFixed(1)
    const amperes = 1600 - Math.round(data[4] * 12.8 + data[3] * 0.05)
    leg._dcVoltage = numberOf(volts) < 100 ? volts : '----'
    leg._dcCurrent = amperes > -1000 ? amperes : '----'
  }

  CHARGER_CONFIGURATION_STATUS_2([unit, halves]: CanData): void {
    const count = countIn(halves)
    const percent = count === undefined ? '--' : count / 2
    if (unit === 1) this.chargeRate = percent
    if (unit === 2) this.chargeRate2 = percent
  }

  CHARGER_CONFIGURATION_STATUS(data: CanData): void {
    this.#report({ batteryType: batteryTypes[data[3]] ?? 'Unknown', ampHours: countAt(data, 4) ?? '---' })
  }

  CHARGER_ACFAULT_CONFIGURATION_STATUS_1([, , volts]: CanData): void {
    this.#report({ vacDropOut: countIn(volts) })
  }

  INVERTER_CONFIGURATION_STATUS_1(data: CanData): void {
    const tenths = countAt(data, 5)
    this.#report({ searchWatts: countAt(data, 1), cutoutVolts: tenths && tenths / 10 })
  }

  /** The owner may have changed a setting since it was reported. */
  #report(settings: Partial<Inverter>): void {
    if (!this.means.choices.isOutdated(this)) Object.assign(this, settings)
  }

  protected awaitSilence(timer: Timer, action: () => void): void {
    this.means.awaitSilence(timer, LONGEST_SILENCE, action)
  }

  // What only some makes read

  INVERTER_CONFIGURATION_STATUS_3(_data: CanData): void {}

  /** Takes the packets of text in which all devices tell of themselves. */
  INVERTER_FIRMWARE(_packet: CanData): void {}

  MAGNUM_PROPRIETARY_DGN(_data: CanData): void {}

  XANTREX_PROPRIETARY_DGN(_data: CanData): void {}

  MODEL_NUMBER_STATUS(data: CanData): void {
    this.modelNumber = data
  }

  FAULT_STATUS(code: number): void {
    this.faultStatus = faults[code] ?? 'No Faults Reported'
    this.#raiseOnly(Object.keys(faults), String(code))
  }

  protected checkVoltage({ out }: InverterLeg): void {
    const volts = numberOf(out._volts)
    const warning = voltageWarnings.find(({ isWrong }) => isWrong(volts))
    this.#raiseOnly(
      voltageWarnings.map(({ name }) => name),
      warning?.name,
    )
  }

  #raiseOnly(names: string[], raised: string | undefined): void {
    const { messageCenter } = this.means
    for (const name of names) {
      if (name === raised) messageCenter.raiseError(GROUP, name)
      else messageCenter.releaseError(GROUP, name)
    }
  }

  /** What it can tell the owner, for a group "inverters". */
  initializeNotifications(): void {
    const { messageCenter } = this.means
    const add = (name: string, init: NotificationInit) =>
      messageCenter.addNotification(GROUP, name, { ...init, messageCenterDisplay: false })
    for (const [code, text] of Object.entries(faults))
      add(code, { level: 1, title: text, message: text, marquee: text })
    for (const { name, isWrong, ...texts } of voltageWarnings) add(name, texts)
  }

  // Commands

  inverterOneToggle(): void {
    this.#toggle(1)
  }

  inverterTwoToggle(): void {
    this.#toggle(2)
  }

  #toggle(unit: 1 | 2): void {
    const leg = this[`leg${unit}`]
    // Until it has told anything, a Xantrex counts as off and any other make as on.
    this.means.choices.choose(leg, { isOn: !(leg.isOn ?? this.inverterName !== 'xantrex') })
    this.means.sendCAN(['0x19FFD300', unit, leg.isOn ? 0xfd : 0xfc, 0, 0, 0, 0, 0, 0])
  }

  /** Switches a charger on or off. */
  charger(unit: 1 | 2): void {
    const leg = this[`leg${unit}`]
    const { isChargerOn } = leg
    if (isChargerOn !== undefined) this.means.choices.choose(leg, { isChargerOn: !isChargerOn })
    const enable = isChargerOn === undefined ? NO_DATA : Number(!isChargerOn)
    this.send('0x19FFC500', [unit, enable, this.charger255 ? 0xff : 0xf7])
  }

  /** The charger tells its charge rate in answer to a command that changes nothing. */
  requestChargeRate(): void {
    this.send('0x19FF9500', [1])
  }

  sendVacDropOut(): void {
    this.#sendToBoth('0x19FF8700', [0xff, this.vacDropOut ?? NO_DATA])
  }

  sendSearchWattAndCutoutVoltage(): void {
    const { cutoutVolts, searchWatts = NO_DATA_16 } = this
    const tenths = cutoutVolts === undefined ? NO_DATA_16 : Math.round(cutoutVolts * 10)
    this.#sendToBoth('0x19FFD000', [...twoBytes(searchWatts), 0xff, 0xff, ...twoBytes(tenths)])
  }

  sendBatteryAndAmps(): void {
    const ampHours = this.ampHours === '---' ? NO_DATA_16 : this.ampHours
    this.#sendToBoth('0x19FFC400', [0xff, 0xff, 0xff, ...twoBytes(ampHours), codes[this.batteryType] ?? NO_DATA])
  }

  #sendToBoth(canID: string, bytes: number[]): void {
    for (const unit of [1, 2]) this.send(canID, [unit, ...bytes])
  }

  /** What is not said stays as it is. */
  protected send(canID: string, bytes: number[]): void {
    this.means.sendCAN([canID, ...Array.from({ length: 8 }, (_, i) => bytes[i] ?? 0xff)])
  }
}
