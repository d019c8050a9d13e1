import type { CanCommand } from '../../common/can'
import type { ConfigRecord } from '../../common/circuit'

/** An RGB zone on the module's own controller. So far it keeps only what the configuration says. */
export class P8RGB {
  hide: boolean
  displayName: unknown
  refName: unknown
  /** By name, with the circuits that switch them. */
  strips: Record<string, { powerRefName: string }>
  /** While false, colours that the module reports are ignored. */
  receiveColorStatus = true

  constructor(
    { hide, name, refName, strips }: ConfigRecord,
    readonly sendCan: (command: CanCommand) => void,
  ) {
    this.hide = Boolean(hide)
    this.displayName = name
    this.refName = refName
    this.strips = (strips ?? {}) as typeof this.strips
  }

  /** Takes the value of the variable for commands, and the number of that variable. */
  processCommand(_value: number, _variable: number): void {}
  /** The same for the variable with its settings. */
  processSettings(_value: number, _variable: number): void {}
  /** The same for the variable with its colour. */
  processColorStatus(_value: number, _variable: number): void {}
}
