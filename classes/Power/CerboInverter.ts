import { countIn } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { amperesAt, voltsAt } from './dcSource'
import { Inverter, type InverterLeg } from './Inverter'
import type { CerboSettings } from './Power'
import { PowerBasics } from './PowerBasics'
import type { PowerMeans } from './PowerMeans'

const [PASSTHROUGH, NO_DATA] = [2, 0xff]
const inverterStates = ['Disabled', 'Invert', 'Passthru', 'APS Only', 'Standby', 'Waiting']
const chargerStates = [
  'Disabled',
  'No Charge',
  'Bulk',
  'Absorb',
  'Overcharge',
  'Equalize',
  'Float',
  'Constant Volts./Curr.',
]

/** What the owner can take from shore, in amperes. */
const breakerSizes = [10, 15, 20, 25, 30, 35, 40, 45, 50]

/** An inverter with its charger behind a Victron Cerbo. It has two lines of its own. */
export class CerboInverter extends Inverter {
  override readonly name: string
  readonly instance: 1 | 2
  hide: boolean
  /** In amperes: what it takes from shore at most. */
  currentLimit: number | undefined
  dcVoltage: number | undefined
  dcCurrent: number | undefined
  _chargerStatus = 'N/A'
  #inverterState: number | undefined

  /** The `refName` says which of its controls are shown, "charger2" or "invertAlt" for one. */
  constructor(
    readonly refName: string,
    readonly settings: CerboSettings,
    means: PowerMeans,
  ) {
    super(means)
    this.name = settings.name ?? ''
    this.hide = settings.hide ?? false
    this.instance = refName.endsWith('2') ? 2 : 1
    for (const { in: input, out } of [this.leg1, this.leg2]) input._current = out._current = '0.0'
  }

  get _inverterStatus(): string {
    if (this.#inverterState === undefined) return 'N/A'
    // It adds to what comes in.
    if (this.#inverterState === PASSTHROUGH && Number(this.dcCurrent) < 0) return 'Power Assist'
    return inverterStates[this.#inverterState] ?? 'Enabled'
  }

  /** The second line has 16 more than the first, and the output 64 more than the input. */
  protected override _getCurrentLeg(instance: number): InverterLeg | undefined {
    return { [this.instance]: this.leg1, [this.instance + 16]: this.leg2 }[instance & ~64]
  }

  override CHARGER_AC_STATUS_1(data: CanData): void {
    super.CHARGER_AC_STATUS_1(data)
    const leg = this._getCurrentLeg(data[0])
    if (leg) leg.in._current = PowerBasics.getCurrent(data[4], data[3])
  }

  override INVERTER_AC_STATUS_1(data: CanData): void {
    super.INVERTER_AC_STATUS_1(data)
    const leg = this._getCurrentLeg(data[0])
    if (leg) leg.out._current = PowerBasics.getCurrent(data[4], data[3])
  }

  CHARGER_AC_STATUS_2(data: CanData): void {
    this.#reportLimit(data[0], data[7])
  }

  override CHARGER_CONFIGURATION_STATUS_2(data: CanData): void {
    this.#reportLimit(data[0], data[3])
  }

  #reportLimit(instance: number, amperes: number): void {
    if (instance !== this.instance || countIn(amperes) === undefined) return
    this.means.choices.report(this as CerboInverter, { currentLimit: amperes })
  }

  override CHARGER_STATUS(data: CanData): void {
    if (data[0] !== this.instance) return
    this.#showCharger(chargerStates[data[6]] ?? 'Unknown')
    this.awaitSilence(this.chargerSilence, () => this.#showCharger('No Charge'))
  }

  #showCharger(state: string): void {
    this._chargerStatus = state
    this.means.choices.report(this.leg1, { isChargerOn: state !== 'Disabled' })
  }

  /** The battery's side. */
  CHARGER_STATUS_2(data: CanData): void {
    if (data[0] !== this.instance) return
    const amperes = amperesAt(data, 5)
    this.dcVoltage = voltsAt(data, 3)
    this.dcCurrent = amperes === undefined ? undefined : Math.ceil(amperes)
  }

  override INVERTER_STATUS(data: CanData): void {
    if (data[0] !== this.instance) return
    this.#showInverter(data[1] === NO_DATA ? undefined : data[1])
    this.awaitSilence(this.inverterSilence, () => this.#showInverter(0))
  }

  #showInverter(state: number | undefined): void {
    this.#inverterState = state
    this.means.choices.report(this.leg1, { isOn: state === undefined ? undefined : state > 0 })
  }

  /** Goes on to the next size of the shore breaker, and from the last to the first. */
  changeBreakerSize(): void {
    if (this.currentLimit === undefined) return
    const next = breakerSizes[breakerSizes.indexOf(this.currentLimit) + 1] ?? breakerSizes[0]
    this.means.choices.choose(this as CerboInverter, { currentLimit: next })
    this.updateShore()
  }

  updateShore(): void {
    this.send('0x19FF9500', [this.instance, 0xff, 0xff, this.currentLimit ?? NO_DATA])
  }

  /** Switches the inverter on or off. */
  updateInverter(): void {
    const isOn = this.leg1.isOn === false
    this.means.choices.choose(this.leg1, { isOn })
    this.send('0x19FFD300', [this.instance, isOn ? 0xfd : 0xfc])
  }

  /** Switches the charger on or off. */
  updateCharger(): void {
    const isChargerOn = this.leg1.isChargerOn === false
    this.means.choices.choose(this.leg1, { isChargerOn })
    this.send('0x19FFC500', [this.instance, Number(isChargerOn)])
  }
}
