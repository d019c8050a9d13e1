import { hide } from '../../core/filters'
import { Service } from '../../core/Service'
import type { HeatLevel, Seat, SeatingPage } from './seatingSvc'

/** The seating screen, and the favourite seat of each of its pages. */
export class SeatingCtrl extends Service {
  /** The seats of a page, in their order. */
  seats(page: SeatingPage): Seat[] {
    const place = ({ priority = Number.MAX_VALUE }: Seat) => priority
    return hide(this.#all(page)).toSorted((one, other) => place(one) - place(other))
  }

  /** The favourites as the coach has them now. One that it no longer has is shown as it was. */
  favorites(page: SeatingPage): Seat[] {
    const seats = this.#all(page)
    return hide(this.#stored(page).map(stored => seats.find(({ refName }) => refName === stored.refName) ?? stored))
  }

  /** Makes a seat the favourite of its page, or none if it is that already. */
  switchFavorite(page: SeatingPage, seat: Seat): void {
    const { favoritesSvc } = this.services
    const current = this.#stored(page).at(-1)
    if (!current) favoritesSvc.addFavorite('seating', seat)
    else if (current.refName === seat.refName) favoritesSvc.removeFavorite('seating', current)
    else favoritesSvc.switchFavorite('seating', seat, current)
  }

  /** Not from afar. */
  heat({ refName }: Seat, level: HeatLevel): void {
    const { SocketSvc, dgnSvc, seatingSvc } = this.services
    const commands = seatingSvc.seatingTemp[refName]?.canMessages?.[level]
    if (commands && SocketSvc.activeSocket() !== 'remote') dgnSvc.canHandler(commands)
  }

  #all(page: SeatingPage): Seat[] {
    const { seatingControls, seatingTemp } = this.services.seatingSvc
    return Object.values(page === 'control' ? seatingControls : seatingTemp)
  }

  #stored(page: SeatingPage): Seat[] {
    const seats: Seat[] = Object.values(this.services.favoritesSvc.favorites.seating)
    return seats.filter(seat => seat.function === page)
  }
}
