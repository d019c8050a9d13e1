import { Service } from '../../core/Service'

/** The seats. So far it keeps only which of their pages is on view. */
export class SeatingSvc extends Service {
  currentPage = ''

  changePage(page: string): void {
    this.currentPage = page
  }
}
