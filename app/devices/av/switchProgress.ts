import type { AvScreenCtrl } from './AvScreenCtrl'

/** In ms between two steps of the bar: it is drawn no faster. */
const FRAME = 16

/** A bar lies over the screen while a display is being turned on or over. */
export const switchProgress = {
  /** Shows it for so many ms, unless it is there already. */
  showProgress(this: AvScreenCtrl, ms: number): void {
    const { RootState } = this.services
    if (RootState.displayProgressBar) return
    RootState.displayProgressBar = true
    RootState.loadBar = 0
    this.loadSequenceTmr.after(250, () => this.loadSequence(ms))
    this.loadMsgTmr.after(5000, () => {
      RootState.loadMsg = 'Configuring Remote'
    })
  },

  /** Fills the bar within so many ms, and then shows the page of the remote that fits. */
  loadSequence(this: AvScreenCtrl, ms: number): void {
    const { RootState } = this.services
    const step = Math.max(ms / 100, FRAME)
    this.loadSequenceTmr.every(step, () => {
      RootState.loadBar = Math.min(100, RootState.loadBar + (100 * step) / ms)
      if (RootState.loadBar < 100) return
      this.loadSequenceTmr.stop()
      RootState.displayProgressBar = false
      this.autoSwitchControl()
    })
  },
}
