/*
 * Merges each report of a satellite receiver into its saved items and rebuilds the displayed texts
 * from them, so a report may bring only some fields. The base class empties what is not reported
 * again in time.
 */
import { FadingFeedback } from './FadingFeedback'
import type { Feedback, FeedbackReport } from './FeedbackProtocol'

/** What the fields of a report are about. */
const items = new Map([
  ['title', 'title'],
  ['major', 'channel'],
  ['callsign', 'callsign'],
  ['rating', 'rating'],
  ['episodeTitle', 'episodeTitle'],
])

/** A satellite receiver that tells which programme it is tuned to. */
export class DirecTV extends FadingFeedback {
  readonly name = 'DirecTV'

  cb({ address, ...report }: FeedbackReport): void {
    if (!address) return
    const from = String(address)
    const receiver = this.feedbackOf(from)
    for (const [field, value] of Object.entries(report)) {
      const item = items.get(field)
      if (!item) continue
      receiver[item] = value
      this.fadeItem(from, item)
    }
    this.fadeTexts(from)
    // New line objects replace the old ones here. The timer of `fadeTexts` looks them up only when
    // it ends, so it still empties the current ones.
    Object.assign(receiver, texts(receiver))
  }

  protected blank(): Feedback {
    return texts({})
  }
}

function texts({ callsign = '', channel = '', title = '', rating, episodeTitle }: Partial<Feedback>) {
  // With both parts empty this is a lone space, hence the `trim` below; "ABC" and "7" give "ABC
  // 7".
  const station = `${callsign} ${channel}`
  return {
    0: { display: 'CHANNEL', text: station },
    1: { display: 'NOW PLAYING', text: title },
    popup: {
      line1: { display: 'CHANNEL', text: station.trim() ? station : '--' },
      line2: { display: 'PROGRAM TITLE', text: title || '--' },
      line3: { display: 'CONTENT RATING', text: rating || '--' },
      line4: { display: 'EPISODE', text: episodeTitle || '--' },
    },
  }
}
