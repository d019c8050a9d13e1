import { type Feedback, FeedbackProtocol, type FeedbackReport, type FeedbackText } from './FeedbackProtocol'

const MAIN = 'IntegraReceiver'

/** Which zone of the receiver a message is about, and what it tells of it. */
const messages: Record<string, [protocol: string, item: string]> = {
  MVL: [MAIN, 'volume'],
  SLI: [MAIN, 'input'],
  TUN: [MAIN, 'tuner'],
  NTM: [MAIN, 'NTM'],
  NTI: [MAIN, 'NTI'],
  ZVL: ['IntegraReceiverZone2', 'volume'],
  SLZ: ['IntegraReceiverZone2', 'input'],
  TUZ: ['IntegraReceiverZone2', 'tuner'],
  ZMT: ['IntegraReceiverZone2', 'mute'],
  VL3: ['IntegraReceiverZone3', 'volume'],
  SL3: ['IntegraReceiverZone3', 'input'],
  TU3: ['IntegraReceiverZone3', 'tuner'],
  MT3: ['IntegraReceiverZone3', 'mute'],
}

const inputs: Record<string, string> = {
  '01': 'CBL/SAT',
  '02': 'Game',
  '03': 'AUX',
  '05': 'PC',
  '10': 'BD/DVD',
  '11': 'STRM Box',
  '12': 'TV',
  '22': 'Phono',
  '23': 'CD',
  '24': 'FM',
  '25': 'AM',
  '2B': 'NET',
}

/** What a message says of each item; nothing where it cannot be read. */
const readers: Record<string, (value: string) => string | number | undefined> = {
  volume(value) {
    const [halves] = /^[\da-f]+/i.exec(value) ?? []
    if (!halves) return undefined
    const level = Number.parseInt(halves, 16) / 2
    return level === 100 ? level : level.toFixed(1)
  },

  input: value => (value.length < 2 ? undefined : (inputs[value.slice(0, 2)] ?? '')),

  /** FM stations have two decimals. */
  tuner(value) {
    const [digits] = /^\d{5}/.exec(value) ?? []
    const station = digits?.replace(/^0+/, '')
    return Number(digits) > 2000 ? station?.replace(/..$/, '.$&') : station
  },

  /** The time that has passed, "01:23/04:56". */
  NTM: value => /^(.*)\//.exec(value)?.[1],

  NTI: withoutEndMark,
}

/** The list of the network player: how many lines it has, and the text of an empty one. */
const LINES = 12
const EMPTY = '--'

/** What a list says for itself, by its kind. */
const notices: Record<string, string> = { 2: 'Press OK for Possible Menu Options', 4: 'Keyboard' }

/** In ms: lines that follow each other so fast belong to one list. */
const GAP = 100

/** The receiver under whose address other panels look for the side menu. */
const MENU_ADDRESS = '10.100.254.50'
/** The lines of the side menu that a title empties, by its layer. */
const closedLines: Record<string, number[]> = { '00': [1, 2, 3], '01': [2, 3], '02': [3, 4], '03': [4], '04': [] }

/**
 * A receiver with three zones and a network player. It reports in messages such as "!1MVL38": a code of three characters, its
 * value, and an end mark.
 */
export class IntegraReceiver extends FeedbackProtocol {
  readonly name = MAIN
  /** While it runs, the volume stays as it is. */
  readonly #volumePause = this.timers.create()
  /** Which part of the list a phone shows: lines 1 to 5, 6 to 10, or 11 and 12. */
  #page = 0
  /** When the last line of a list came, and when the last eleventh line. */
  #lineTime = -Infinity
  #eleventhTime = -Infinity

  cb({ device, feedback }: FeedbackReport): void {
    if (!device || !Array.isArray(feedback)) return
    for (const message of feedback) this.#read(String(device.address), String(message))
  }

  /** Holds the volume back that the receiver reports: it lags behind a finger on the volume keys. */
  pauseIntegraVolume(): void {
    this.#volumePause.after(5000, () => {})
  }

  cancelVolumeBlock(): void {
    this.#volumePause.stop()
  }

  #read(address: string, message: string): void {
    const [, code, value] = /!1([A-Za-z\d]{1,3})(.*)/.exec(message) ?? []
    if (!code) return
    const [protocol, item] = messages[code] ?? [MAIN, '']
    const zone = this.feedbackOf(address, protocol)
    if (code === 'NLT') this.#readTitle(zone, value)
    else if (code === 'NLS') this.#readLine(zone, value)
    else if (item !== 'volume' || !this.#volumePause.running) {
      const told = readers[item]?.(value)
      if (told !== undefined) zone[item] = told
    }
    Object.assign(zone, this.#shown(zone))
  }

  /** A line of the list: "U3-Internet Radio". */
  #readLine(zone: Feedback, value: string): void {
    const [number] = /^U\d{1,2}/.exec(value) ?? []
    if (!number) return
    const line = `NLS${this.#lineNumber(number)}`
    const text = withoutEndMark(value.replace(/^[A-Za-z\d?:]*-?/, ''))
    zone[line] = text
    if (line === 'NLSU0' || text === 'Popup cannot be supported') clearLines(zone, 1)
  }

  /** The receiver counts lines 11 and 12 as 0 and 1 again. */
  #lineNumber(number: string): string {
    const now = performance.now()
    const isSameList = now - this.#lineTime < GAP
    this.#lineTime = now
    if (isSameList && number === 'U0') {
      this.#eleventhTime = now
      return 'U10'
    }
    return isSameList && number === 'U1' && now - this.#eleventhTime < GAP ? 'U11' : number
  }

  /** The title of the list, after its kind, the line that is marked, the layer of the menu and more. */
  #readTitle(zone: Feedback, value: string): void {
    const [, kind, marked, layer, rest] = /^..(.).([\da-f]{4}).{4}(..).{8}(.*)/i.exec(value) ?? []
    if (!kind) return
    if (notices[kind]) {
      clearLines(zone, 0)
      zone.NLSU0 = notices[kind]
    }
    const line = Number.parseInt(marked, 16)
    this.#page = line < 5 ? 0 : line < 10 ? 1 : 2
    zone.lineSelected = `line${line < 10 ? line : line - 10}`
    const title = withoutEndMark(rest)
    if (!title) return
    zone.layerData = title
    const menu = this.service.savedFeedbacks[MAIN][MENU_ADDRESS]
    if (!menu || !closedLines[layer]) return
    const closed = closedLines[layer].map(number => [`line${number}`, { text: '' }])
    const opened = { [`line${Number(layer)}`]: { text: title } }
    menu.sideMenu = { ...(menu.sideMenu as object), ...Object.fromEntries(closed), ...opened }
  }

  /** What remotes show, on a wide screen in two pages and on a phone in three. */
  #shown(zone: Partial<Feedback>) {
    const { volume, input, tuner } = zone
    const isRadio = input === 'FM' || input === 'AM'
    const rest = lines(zone, 10, 12)
    return {
      0: { display: 'VOLUME', text: volume || EMPTY },
      1: { display: isRadio ? input : 'Input', text: (isRadio ? tuner : input) || EMPTY },
      popup: lines(zone, 0, 10),
      popupSecondPage: rest,
      popupFirstPagePhone: lines(zone, 0, 5),
      popupSecondPagePhone: lines(zone, 5, 10),
      popupThirdPagePhone: rest,
      showSecondPage: this.#page === 2,
      showPopupFirstPagePhone: this.#page === 0,
      showPopupSecondPagePhone: this.#page === 1,
      showPopupThirdPagePhone: this.#page === 2,
    }
  }

  protected blank(): Feedback {
    const sideMenu = Object.fromEntries([0, 1, 2, 3, 4].map(number => [`line${number}`, { text: '' }]))
    return { ...this.#shown({}), sideMenu }
  }
}

/** The lines of the list from one number up to another. Lines 11 and 12 are called "line0" and "line1". */
function lines(zone: Partial<Feedback>, from: number, to: number): Record<string, FeedbackText> {
  const numbers = Array.from({ length: to - from }, (_, index) => from + index)
  return Object.fromEntries(numbers.map(number => [`line${number % 10}`, { text: zone[`NLSU${number}`] || EMPTY }]))
}

function clearLines(zone: Feedback, from: number): void {
  for (let number = from; number < LINES; number++) zone[`NLSU${number}`] = EMPTY
}

function withoutEndMark(value: string): string {
  return value.slice(0, -1)
}
