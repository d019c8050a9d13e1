import type { AvScreenCtrl } from './AvScreenCtrl'

/** In ms between two steps of the bar: it is drawn no faster. */
const FRAME = 16

/** A bar lies over the screen while a display is being turned on or over. */
export const switchProgress = {
  /**
   * Covers the screen with a bar, unless it is there already. It takes so many ms from when the devices hear what they are to
   * do, which on a slow link is later.
   */
  async showProgress(this: AvScreenCtrl, ms: number): Promise<void> {
    const { progress } = this
    if (progress.displayProgressBar) return
    progress.displayProgressBar = true
    progress.loadBar = 0
    this.loadMsgTmr.after(5000, () => {
      progress.loadMsg = 'Configuring Remote'
    })
    await this.textsSent()
    // The coach may have got another configuration meanwhile.
    if (progress.displayProgressBar) this.loadSequenceTmr.after(250, () => this.loadSequence(ms))
  },

  /** Fills the bar within so many ms. */
  loadSequence(this: AvScreenCtrl, ms: number): void {
    const { progress } = this
    const step = Math.max(ms / 100, FRAME)
    this.loadSequenceTmr.every(step, () => {
      progress.loadBar = Math.min(100, progress.loadBar + (100 * step) / ms)
      if (progress.loadBar < 100) return
      this.loadSequenceTmr.stop()
      progress.displayProgressBar = false
      this.autoSwitchControl()
    })
  },
}
