import { Service } from './Service'

/** What a screen asks for with a wheel picker. */
export interface WheelDefinition {
  /** Groups of columns, shown side by side. */
  wheels: { data: (string | number)[] }[][]
  /** Called however the picker closes; it does nothing while `cancelled` of `scrollerSvc` is set. May take its own time. */
  onClose(event: WheelEvent, picker: WheelPicker): unknown
  /** Called just before `onClose`. */
  onBeforeClose?(event: WheelEvent, picker: WheelPicker): void
  /** "Cancel" and "Set" unless given; any other than "Cancel" confirms. */
  buttons?: string[]
}

export interface WheelEvent {
  /** The chosen value of every column, with spaces between them. */
  valueText: string
  /** The button that closes the picker. */
  button: string
}

/** An opened picker. */
export interface WheelPicker {
  definition: WheelDefinition
  columns: { data: (string | number)[] }[]
  /** The position of the chosen value in each column; a new list turns the columns there. */
  chosen: number[]
  shown: boolean
}

/** The wheel pickers that screens can open. */
export class ScrollerSvc extends Service {
  /** The pickers by the key that a screen gives to `openWheel`. */
  readonly wheels: Record<string, WheelDefinition> = {}
  /** The picker that was opened last was cancelled. */
  cancelled = false
  /** The value key with which the last picker was opened. */
  currentSelector = ''
  readonly #opening = this.services.timers.create()

  // Value members: a value key names the one whose text a picker starts with.
  startTime = this.services.platform.storage.get('startTime') ?? '10:00 pm'
  /** Of an audio-video device that is being set up, what the picker is to change. */
  deviceChoice = ''

  /** Opens the picker that `wheels` has under the wheel key, on the value that this service has under the value key. */
  openWheel(valueKey: string, wheelKey: string): void {
    const { RootState, navSvc } = this.services
    this.cancelled = false
    const definition = this.wheels[wheelKey]
    if (!definition) return
    const columns = definition.wheels.flat()
    RootState.scroller = { definition, columns, chosen: columns.map(() => 0), shown: false }
    this.currentSelector = valueKey
    const { currentScreen } = navSvc
    this.#opening.after(500, () => {
      if (navSvc.currentScreen === currentScreen) this.#show(valueKey)
      else this.forget()
    })
  }

  /** The page that has asked for a picker is gone before that has opened. */
  forget(): void {
    this.services.RootState.scroller = undefined
  }

  /** Closes the open picker by one of its buttons. */
  closeWheel(button: string): unknown {
    const picker = this.services.RootState.scroller
    if (!picker) return undefined
    picker.shown = false
    const { definition, columns, chosen } = picker
    const event = { valueText: columns.map(({ data }, column) => data[chosen[column]]).join(' '), button }
    definition.onBeforeClose?.(event, picker)
    if (button === 'Cancel') this.cancelled = true
    return definition.onClose(event, picker)
  }

  #show(valueKey: string): void {
    const picker = this.services.RootState.scroller
    if (!picker) return
    const value: unknown = Reflect.get(this, valueKey)
    const isValue = typeof value === 'string' || typeof value === 'number'
    picker.chosen = positions(picker.columns, String((isValue && value) || 'Default').replace(':', ' '))
    picker.shown = true
  }
}

/** Where the columns hold the words of a text, or the only column all of it. A column without its word begins with its first value. */
function positions(columns: WheelPicker['columns'], text: string): number[] {
  const words = columns.length === 1 ? [text] : text.split(' ')
  return columns.map(({ data }, column) => Math.max(0, data.map(String).indexOf(words[column])))
}
