import type { Circuit } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { Service } from '../../core/Service'

/** The seats. So far it keeps only which of their pages is on view. */
export class SeatingSvc extends Service {
  currentPage = ''
  /** Which of them the coach has. */
  pages: { temp?: boolean; control?: boolean } = {}
  /** The seats that move. */
  seatingControls: Record<string, Circuit> = {}
  /** The seats that warm or cool. */
  seatingTemp: Record<string, Circuit> = {}
  /** What tells of the seats. */
  seatingStatus: Record<string, Circuit> = {}

  override forgetCoach(): void {
    this.seatingControls = registry()
    this.seatingTemp = registry()
    this.seatingStatus = registry()
  }

  changePage(page: string): void {
    this.currentPage = page
  }

  /** Offers one of the seating pages, "control" or "temp", or takes it away; without one it only counts them anew. */
  availablePage(_page?: string, _available?: boolean): void {}
}
