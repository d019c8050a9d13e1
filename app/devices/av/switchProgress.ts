import type { AvScreenCtrl } from './AvScreenCtrl'

/** In ms between two steps of the bar: it is drawn no faster. */
const FRAME = 16

/** A bar lies over the screen while a display is being turned on or over. */
export const switchProgress = {
  /** Covers the screen with a bar for so many ms, unless it is there already. */
  showProgress(this: AvScreenCtrl, ms: number): void {
    const { progress } = this
    if (progress.displayProgressBar) return
    progress.displayProgressBar = true
    progress.loadBar = 0
    this.loadSequenceTmr.after(250, () => this.loadSequence(ms))
    this.loadMsgTmr.after(5000, () => {
      progress.loadMsg = 'Configuring Remote'
    })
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
