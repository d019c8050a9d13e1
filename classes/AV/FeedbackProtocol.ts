import { registry } from '../../common/records'
import type { Timers } from '../../common/timers'

/** A value that a remote can show, with its caption. */
export interface FeedbackText {
  display?: unknown
  text: unknown
}

/** What one device has reported. It holds plain data only: phones hand it to each other as JSON. */
export interface Feedback {
  /** The two values that say most. */
  0: FeedbackText
  1: FeedbackText
  /** Lines for a list over the remote. */
  popup: Record<string, FeedbackText>
  /** What was reported last of each thing. */
  [item: string]: unknown
}

/** By protocol, and then by the address of the device. */
export type SavedFeedbacks = Record<string, Record<string, Feedback>>

/** What came from a device. Some name it under `device`, others beside what they tell. */
export interface FeedbackReport {
  device?: { protocol?: unknown; address?: unknown }
  protocol?: unknown
  address?: unknown
  feedback?: unknown
  [item: string]: unknown
}

/** Reads what devices of one make report over the network. */
export abstract class FeedbackProtocol {
  constructor(
    readonly service: { savedFeedbacks: SavedFeedbacks },
    readonly timers: Timers,
  ) {}

  /** The protocol by which feedback is saved. */
  abstract readonly name: string

  abstract cb(report: FeedbackReport): void

  /** What a device shows that has told nothing yet. */
  protected abstract blank(): Feedback

  protected feedbackOf(address: string, protocol = this.name): Feedback {
    const { savedFeedbacks } = this.service
    savedFeedbacks[protocol] ??= registry()
    savedFeedbacks[protocol][address] ??= this.blank()
    return savedFeedbacks[protocol][address]
  }
}
