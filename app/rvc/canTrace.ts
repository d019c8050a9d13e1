import type { CanData } from '../../common/can'
import type { DgnSvc } from './dgnSvc'

/** Shows the frames that arrive, and hides the usual ones once they were captured. */
export const canTrace = {
  /** Takes in a frame: "FEDA,01,FF,C8,05,FF,00,FF,FF". */
  saveCan(this: DgnSvc, dgn: string, data: CanData): void {
    if (this.canFilter && !this.canFilter.toLowerCase().includes(dgn.toLowerCase())) return
    const line = [dgn, ...data.map(byte => byte.toString(16).toUpperCase().padStart(2, '0'))].join(',')
    const hidden = this.canHashedFilters.has(line)
    if (this.canFiltersRunning) {
      this.canFiltersLastMessage = hidden ? 'Filtered' : line
      this.canHashedFilters.add(line)
    } else if (!hidden) {
      if (this.canMessages.length >= this.canTraceMax) this.canMessages.pop()
      this.canMessages.unshift(line)
    }
  },

  toggleCanTrace(this: DgnSvc): void {
    this.canTrace = !this.canTrace
  },

  /** Starts a capture with the lines on view, or ends it. */
  toggleCanFilter(this: DgnSvc): void {
    this.canFiltersRunning = !this.canFiltersRunning
    if (!this.canFiltersRunning) return
    for (const line of this.canMessages) this.canHashedFilters.add(line)
    this.canFiltersLastMessage = this.canMessages.at(-1) ?? 'Filtered'
    this.canMessages = []
  },

  resetCanTrace(this: DgnSvc): void {
    this.canTrace = false
    this.canMessages = []
    this.canHashedFilters.clear()
  },

  /** Lets only the DGNs through that occur in the text that was typed. */
  setFilter(this: DgnSvc): void {
    this.canFilter = this.holdFilter
    this.canMessages = []
  },
}
