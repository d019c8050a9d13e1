import type { CommandList } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { serviceWith } from '../../core/Service'

declare module '../../../common/circuit' {
  interface Circuit {
    function?: SeatingPage
    /** What of the seat it moves. */
    control?: unknown
  }
}

export type SeatingPage = 'control' | 'temp'
export type HeatLevel = 'high' | 'med' | 'low'

/** A seat as its page shows it. What it is on the bus is up to the circuits of its controls, or to its commands. */
export interface Seat extends Circuit {
  /** Control to direction to refName: `{ Recline: { Up: 'driverSeatReclineUp' } }`. */
  systems?: Record<string, Record<string, string>>
  canMessages?: Partial<Record<HeatLevel, CommandList>>
  /** The levels that are named on their keys. */
  heat?: Partial<Record<HeatLevel, boolean>>
}

class CoachState {
  /** Which pages the coach has. */
  pages: Record<SeatingPage, boolean> = { control: false, temp: false }
  /** The seats that move, by name. */
  seatingControls: Record<string, Seat> = registry()
  /** The seats that warm, by refName. */
  seatingTemp: Record<string, Seat> = registry()
  /** What tells of the seats. */
  seatingStatus: Record<string, Circuit> = registry()
}

/** The seats: those that move, and those that warm. */
export class SeatingSvc extends serviceWith(CoachState) {
  #chosen: SeatingPage = 'control'

  get #open(): SeatingPage[] {
    return pageNames.filter(page => this.pages[page])
  }

  get pagesAvailable(): number {
    return this.#open.length
  }

  /** The chosen page, or the one that the coach has. */
  get currentPage(): SeatingPage {
    const [first = this.#chosen] = this.#open
    return this.pages[this.#chosen] ? this.#chosen : first
  }

  changePage(page: string): void {
    if (isPage(page)) this.#chosen = page
  }

  /** Offers one of the pages or takes it away; without one it only looks whether there is any. */
  availablePage(page?: string, available = false): void {
    if (isPage(page)) this.pages[page] = available
    if (this.pagesAvailable > 0) this.services.dgnSvc.systems.seating = true
  }
}

const pageNames: SeatingPage[] = ['control', 'temp']
const isPage = (name: string | undefined): name is SeatingPage => pageNames.includes(name as SeatingPage)
