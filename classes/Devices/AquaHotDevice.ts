import type { CanData } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import { AQUA_HOT, TovrikDevice } from './TovrikDevice'

/** The first that occurs in the product text is the heater's model. */
const models = [/a675d/i, /a600d/i, /a450d/i, /a400d/i, /a400lp/i, /a250p/i, /a250d/i]

/** The controller of a hydronic heater, which tells the heater's model and serial number in transport packets. */
export class AquaHotDevice extends TovrikDevice {
  model = '--'
  serialNumber = '--'

  override updatePimCan(packet: CanData): void {
    super.updatePimCan(packet)
    if (this.type === AQUA_HOT) this.#readProduct(Utilities.getStringFromDecimal2dArray(this.PimCan))
  }

  /** The serial number begins with the model. */
  #readProduct(text: string): void {
    const found = models.map(model => model.exec(text)).find(match => match)
    if (!found) return
    this.model = found[0]
    this.serialNumber = text.slice(found.index, found.index + 12)
  }
}
