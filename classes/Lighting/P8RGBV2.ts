import type { Choices } from '../../common/Choices'
import type { CanCommand } from '../../common/can'
import type { ConfigRecord } from '../../common/circuit'
import { isSendable, P8RGB, type Rgb } from './P8RGB'
import type { Parts } from './rgbColors'

const DIMMER = '0x19FEDB00'

/** A zone on the second version of the controller. Its speeds may be configured, and its strips dimmed together. */
export class P8RGBV2 extends P8RGB {
  /** In seconds. */
  readonly freqArr: number[]
  protected readonly halfSeconds: number[]
  protected readonly depths: Rgb = [5, 5, 5]
  protected readonly codeBit = 3
  frequency: number
  /** While false, settings that the module reports are ignored. */
  receiveSpeedStatus = true
  /** The circuits that dim the zone; those of its strips unless given. */
  readonly brightnessSliderCircuits: number[] | false
  /** Where the brightness slider stands: 0 is brightest, 19 darkest. */
  dimmingValue = 0

  constructor(zone: ConfigRecord, sendCan: (command: CanCommand) => void, choices: Choices) {
    super(zone, sendCan, choices)
    const { brightnessSliderCircuits = false, customSpeedArray } = zone
    this.brightnessSliderCircuits = brightnessSliderCircuits as number[] | false
    this.freqArr = (customSpeedArray as number[]) ?? [0.5, 1, 2, 3, 4, 5, 10, 15, 30, 60, 90, 120]
    this.halfSeconds = this.freqArr.map(seconds => seconds * 2)
    this.frequency = this.freqArr.length - 1
  }

  override processSettings(value: number, variable: number): void {
    if (this.receiveSpeedStatus) super.processSettings(value, variable)
  }

  /** Its "Brightness" dims the strips and is no part of the colour. */
  protected slidersFor({ rgb, lightened }: Parts): Partial<P8RGB['sliders']> {
    return { rgb, saturation: lightened }
  }

  /** In half percents. */
  sendBrightnessVal(circuit: number, level: number): void {
    if (isSendable(level)) this.sendCan([DIMMER, circuit, 0xff, level, 0, 0xff, 0, 0xff, 0xff])
  }
}
