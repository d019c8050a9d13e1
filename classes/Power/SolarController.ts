import { bits } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { HvacUtilities } from '../../common/HvacUtilities'
import { Utilities } from '../../common/Utilities'
import { voltsAt } from './dcSource'
import type { PowerMeans } from './PowerMeans'
import { byteAt, cut, ifNumber, NONE, panelAmperes, product, type Reading, rounded } from './solarReadings'

/** By the low bits of a fault message. */
const statuses: Record<number, string> = { 0: 'OFF', 1: 'STANDBY', 4: 'ERROR', 5: 'ON' }
/** The class of the dot that tells each. */
const colors: Record<string, string> = { OFF: 'off', STANDBY: 'caution', ERROR: 'warning', ON: 'good' }

/** By two bits: whether it follows another charger. */
const linkageModes = ['independent', 'dependent', 'dependent']

/** What the makes of solar chargers have in common. */
export abstract class SolarController {
  abstract readonly type: string
  /** Where it speaks on the bus; undefined until it has told. */
  sourceAddress: number | undefined
  chargerStatus = 'OFF'
  /** The amber lamp of its last fault message. */
  lampOn = false
  chargingAlgorithm = 'Unknown'
  linkageMode = 'Unknown'
  /** In amperes: the most that it was set to give. */
  maxCurrent: Reading = NONE
  /** Of the charger itself, in °C. */
  boardTemp: Reading = NONE
  /** What goes into the charger. */
  chargerVolts: Reading = NONE
  chargerAmps: Reading = NONE
  /** What the panels give, where these are a DC source of their own. */
  panelVolts: Reading = NONE
  panelAmps: Reading = NONE

  constructor(
    readonly means: PowerMeans,
    readonly number: number,
  ) {}

  get displayName(): string {
    return `Charger ${this.number}`
  }

  get chargerWatts(): Reading {
    return product(this.chargerVolts, this.chargerAmps)
  }

  get panelWatts(): Reading {
    return product(this.getPanelVolts(), this.getPanelAmps())
  }

  // As the pages show it

  abstract getChargeMode(): string

  abstract getBatteryType(): string

  /** How much of what it could give it gives: "50 %". Few makes tell that. */
  getChargePercent(): string {
    return ''
  }

  getChargerVolts(): Reading {
    return cut(this.chargerVolts)
  }

  getChargerAmps(): Reading {
    return cut(this.chargerAmps)
  }

  getChargerWatts(): Reading {
    return rounded(this.chargerWatts)
  }

  getPanelVolts(): Reading {
    return cut(this.panelVolts)
  }

  getPanelAmps(): Reading {
    return cut(this.panelAmps)
  }

  getPanelWatts(): Reading {
    return rounded(this.panelWatts)
  }

  getBoardTemp(): string {
    return this.inUnit(this.boardTemp)
  }

  /** The class of the dot that tells its status. */
  getChargerColor(): string {
    return colors[this.chargerStatus] ?? 'cooling'
  }

  /** Degrees Celsius in the owner's unit: "77.0 °F". */
  protected inUnit(celsius: Reading): string {
    const { tempUnits } = this.means.units
    const isCelsius = tempUnits === 'Celsius'
    const degrees = isCelsius ? celsius : ifNumber(celsius, value => HvacUtilities.convertTemp(value, tempUnits))
    return `${degrees} °${tempUnits.charAt(0)}`
  }

  requestConfiguration(): void {
    this.request(0xb2, 0xfe, 0x01)
  }

  /** Asks for a message by its DGN. */
  protected request(...dgn: [low: number, middle: number, high: number]): void {
    if (this.sourceAddress === undefined) return
    const canID = `0x18EA${Utilities.intToHex([this.sourceAddress])}00`
    this.means.sendCAN([canID, ...dgn, 0xff, 0xff, 0xff, 0xff, 0xff])
  }

  // What it says

  SOLAR_CONFIG_STATUS(data: CanData): void {
    this.chargingAlgorithm = data[1] === 2 ? '3-stage' : 'unknown'
    this.linkageMode = linkageModes[bits(data[3], 2, 2)] ?? 'Unknown'
    this.maxCurrent = byteAt(data, 7)
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    this.panelVolts = voltsAt(data, 2) ?? NONE
    this.panelAmps = panelAmperes(data)
  }

  readDiagnosticInfo(data: CanData): void {
    this.chargerStatus = statuses[bits(data[0], 0, 4)] ?? 'UNKNOWN'
    this.lampOn = bits(data[0], 4, 2) === 1
  }
}
