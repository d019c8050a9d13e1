import type { Circuit } from '../../common/circuit'

/**
 * Something that moves, with a button for each of its circuits. So far it keeps only what it is called and its circuits.
 *
 * The refName of a button ends in its direction: "frontSlideExtend" and "frontSlideRetract" belong to "frontSlide".
 */
export class ButtonGroup {
  readonly refName: string
  name: string
  type: Circuit['type']
  priority: number
  hide: boolean
  readonly buttons: Record<string, Circuit> = Object.create(null)

  constructor(
    readonly directions: string[],
    circuit: Circuit,
  ) {
    this.refName = this.#withoutDirection(circuit.refName)
    this.name = this.#withoutDirection(circuit.name ?? '')
    this.type = circuit.type
    this.priority = circuit.priority as number
    this.hide = circuit.hide ?? false
  }

  /** Whether a circuit is one of its buttons. */
  includes(circuit: Circuit): boolean {
    return this.#withoutDirection(circuit.refName) === this.refName
  }

  /** Adds a button. */
  initialize(circuit: Circuit): void {
    this.buttons[circuit.refName] = circuit
  }

  /** Shows or hides a button. */
  modifyButton(refName: string, hide: boolean): void {
    this.buttons[refName].hide = hide
  }

  #withoutDirection(text: string): string {
    const direction = this.directions.find(word => text.includes(word))
    return direction ? text.replace(direction, '') : text
  }
}
