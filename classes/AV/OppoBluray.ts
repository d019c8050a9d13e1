import { FadingFeedback } from './FadingFeedback'
import type { Feedback, FeedbackReport } from './FeedbackProtocol'

/** What each line of a report is about, by its code. */
const items = new Map([
  ['UPL', 'playback'],
  ['UPW', 'powerStatus'],
  ['UTC', 'time'],
])

/** What a line has in it, the state that this means and its text. Slow motion counts as fast. */
const states = [
  ['PLAY', 'PLAY', 'Playing'],
  ['PAUS', 'PAUSE', 'Paused'],
  ['STOP', 'STOP', 'Stopped'],
  ['FFW', 'FFW', 'Fast Forward'],
  ['FRV', 'FRV', 'Rewind'],
  ['SFW', 'FFW', 'Fast Forward'],
  ['SRV', 'FRV', 'Rewind'],
]

/** A Blu-ray player that tells what it plays: "@UPL PLAY" and "@UTC 001 004 T 00:12:34". */
export class OppoBluray extends FadingFeedback {
  readonly name = 'OppoBluray'

  cb({ device, feedback }: FeedbackReport): void {
    const [report] = Array.isArray(feedback) ? feedback : []
    if (!device || typeof report !== 'string') return
    for (const line of report.split('@')) this.#readLine(String(device.address), line)
  }

  #readLine(address: string, line: string): void {
    const player = this.feedbackOf(address)
    const words = line.split(' ')
    const [code, value, chapter, , elapsed] = words
    const item = items.get(code)
    if (!item) return
    this.fadeItem(address, item)
    this.fadeTexts(address)
    if (value === undefined) return
    const [, state, text] = states.find(([part]) => value.includes(part)) ?? []
    if (state) {
      player[item] = state
      player[0] = { display: 'STATUS', text }
    } else if (item === 'time') {
      player.time = words
      Object.assign(player, times(value, chapter, elapsed))
    }
  }

  protected blank(): Feedback {
    return { 0: { display: 'STATUS', text: '' }, ...times() }
  }
}

function times(title = '', chapter = '', elapsed = '') {
  return {
    1: { display: 'TIME', text: elapsed },
    popup: {
      line1: { display: 'TITLE', text: title },
      line2: { display: 'CHAPTER', text: chapter },
      line3: { display: 'TIME ELAPSED', text: elapsed },
    },
  }
}
