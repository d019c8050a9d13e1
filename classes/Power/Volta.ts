import { countAt, countIn } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { DcMonitor } from './DcMonitor'
import { duration, NONE } from './dcSource'
import type { DcPower } from './Power'
import type { PowerMeans } from './PowerMeans'

const inverterStatuses = ['Disabled', 'Enabled', 'Passthru']
const [ENABLE, DISABLE] = [0x3d, 0x3c]

/** In amperes. */
const usualBreakers = [5, 10, 15, 20, 25, 30]

/** In degrees from the middle of the gauge: where its needle stands while the battery is full. */
const FULL = 132

/** A Volta battery with an inverter and a charger of its own. */
export class Volta extends DcMonitor {
  override stateOfCharge: number | string = 0
  /** As a page turns the needle of its gauge. */
  socNeedlePosition = `${-FULL}deg`
  time = duration(0)
  timeText = 'Time Remaining'
  /** In watts. */
  power: number | string = 0
  capacity: number | string = 0
  /** In amperes: what the charger may take from the shore, and the steps to choose from. */
  breakerSize = 0
  readonly breakerArray: number[]
  inverterStatus = 'Disabled'
  /** As its inverter was last switched, here or elsewhere. */
  isInverterOn = false

  constructor(means: PowerMeans, { voltaBreakerSize = usualBreakers }: DcPower) {
    super(means)
    this.breakerArray = voltaBreakerSize
  }

  override DC_SOURCE_STATUS_2(data: CanData): void {
    super.DC_SOURCE_STATUS_2(data)
    const percent = Math.min(Math.floor(data[4] / 2), 100)
    this.socNeedlePosition = `${(FULL * (percent - 50)) / 50}deg`
    this.time = duration(countAt(data, 5))
    this.timeText = data[7] === 0 ? 'Time Remaining' : 'Time Till Full'
  }

  DC_SOURCE_STATUS_11(data: CanData): void {
    this.capacity = countAt(data, 3) ?? NONE
    this.power = countAt(data, 5) ?? NONE
  }

  CHARGER_CONFIGURATION_STATUS_2(data: CanData): void {
    const breakerSize = countIn(data[3])
    if (breakerSize !== undefined) this.means.choices.report(this as Volta, { breakerSize })
  }

  INVERTER_STATUS(data: CanData): void {
    this.inverterStatus = inverterStatuses[data[1]] ?? 'N/A'
    this.means.choices.report(this as Volta, { isInverterOn: this.inverterStatus !== 'Disabled' })
  }

  /** Steps the size of the shore breaker, "down" or up. */
  changeBreakerSize(action: string): void {
    const { breakerArray, breakerSize, means } = this
    const place = Math.max(0, breakerArray.indexOf(breakerSize)) + (action === 'down' ? -1 : 1)
    const size = breakerArray[Math.min(Math.max(0, place), breakerArray.length - 1)]
    means.choices.choose(this as Volta, { breakerSize: size })
    means.sendCAN(['0x19FF9500', 1, 0xff, 0xff, size, 0xff, 0xff, 0xff, 0xff])
  }

  inverterToggle(): void {
    this.means.choices.choose(this as Volta, { isInverterOn: !this.isInverterOn })
    const command = this.isInverterOn ? ENABLE : DISABLE
    this.means.sendCAN(['0x19FFD300', 1, command, 0xff, 0xff, 0xff, 0xff, 0xff, 0xff])
  }
}
