import type { Circuit } from '../../../common/circuit'
import { Service } from '../../core/Service'

/** The seats. So far it keeps only which of their pages is on view. */
export class SeatingSvc extends Service {
  currentPage = ''
  /** The seats that move, the seats that warm, and what tells of them. */
  seatingControls: Record<string, Circuit> = {}
  seatingTemp: Record<string, Circuit> = {}
  seatingStatus: Record<string, Circuit> = {}

  changePage(page: string): void {
    this.currentPage = page
  }

  /** Offers one of the seating pages, "control" or "temp", or takes it away. */
  availablePage(_page: string, _available: boolean): void {}
}
