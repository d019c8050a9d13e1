import type { BusNode, Frame } from './bus'
import { hex } from './bytes'
import { DGN } from './coach/DGN'

/** What the relay server tells phones of the coach's devices: which there are, and what is wrong with them. */
export class Diagnostics implements BusNode {
  /** Both by the address of the device; a fault is a list of eleven values. */
  readonly report = {
    productList: {} as Record<number, string[]>,
    errorList: {} as Record<number, Record<string, { currentData: number[] }>>,
  }
  /** What each device said last. */
  readonly #said = new Map<number, string>()

  /** `changed` is called whenever a device fails or is well again. */
  constructor(readonly changed: () => void) {}

  hear({ dgn, source, data }: Frame): void {
    if (dgn !== DGN.DM_RV || this.#said.get(source) === String(data)) return
    this.#said.set(source, String(data))
    const { productList, errorList } = this.report
    productList[source] = ['', `Device ${hex(source)}`]
    errorList[source] = hasFailed(data) ? { latest: { currentData: faultIn(data, source) } } : {}
    this.changed()
  }
}

/** The yellow lamp or the red one is on. */
const hasFailed = ([status]: readonly number[]) => (status & 0x50) !== 0

/** Two states and two lamps, the part, how it fails, how often, the kind of device, its address, and since when. */
function faultIn([status, kind, high, middle, low]: readonly number[], source: number): number[] {
  const lamps = [0, 2, 4, 6].map(bit => (status >> bit) & 3)
  const part = (high << 11) | (middle << 3) | (low >> 5)
  return [...lamps, part, low & 0x1f, 1, kind, 0, source, Date.now()]
}
