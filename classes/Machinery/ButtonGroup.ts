import type { Circuit } from '../../common/circuit'

/** What the buttons of a group can be called, the first word that a refName holds counts. */
export type ButtonNames = [word: string, name: string][]

/**
 * Something that moves, with a button for each of its circuits.
 *
 * The refName of a button ends in its direction: "frontSlideExtend" and "frontSlideRetract" belong to "frontSlide".
 */
export abstract class ButtonGroup {
  readonly refName: string
  name: string
  displayName: string
  type: Circuit['type']
  priority: number
  hide: boolean
  /** By refName. */
  readonly buttons: Record<string, Circuit> = Object.create(null)

  constructor(
    readonly directions: string[],
    readonly buttonNames: ButtonNames,
    circuit: Circuit,
    displayName: string | undefined,
  ) {
    this.refName = this.#withoutDirection(circuit.refName)
    this.name = this.#withoutDirection(circuit.name ?? '')
    this.displayName = displayName || this.name
    this.type = circuit.type
    this.priority = circuit.priority ?? 0
    this.hide = circuit.hide ?? false
  }

  /** How many of its buttons are shown. */
  get buttonCount(): number {
    return Object.values(this.buttons).filter(({ hide }) => !hide).length
  }

  /** Whether a circuit is one of its buttons. */
  includes(circuit: Circuit): boolean {
    return this.#withoutDirection(circuit.refName) === this.refName
  }

  /** Adds a button. */
  initialize(circuit: Circuit): void {
    const { refName, buttonText } = circuit
    if (!this.directions.some(word => refName.includes(word))) {
      console.warn(`Not supported: ${refName}`)
      return
    }
    circuit.displayName ||= buttonText || this.buttonNames.find(([word]) => refName.includes(word))?.[1] || ''
    // Configurations lock it by its path, "dgnSvc.slides.bedSlide.bedSlideRetract". It takes the place of no other field.
    if (refName in this.buttons || !(refName in this)) Object.assign(this, { [refName]: circuit })
    this.buttons[refName] = circuit
    // What is hidden as a whole may be shown as a whole, and then needs its buttons.
    if (this.hide) circuit.hide = false
  }

  /** Shows or hides a button. */
  modifyButton(refName: string, hide: boolean): void {
    const button = this.buttons[refName]
    if (button) button.hide = hide
  }

  #withoutDirection(text: string): string {
    const direction = this.directions.find(word => text.includes(word))
    return direction ? text.replace(direction, '') : text
  }
}
