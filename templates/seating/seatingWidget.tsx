/*
 * Draws the favorite seats with the same SeatKeys as the seating page, below links to the subpages
 * that are switched on.
 */
import { Fragment } from 'preact'
import { markup } from '../../app/core/markup'
import { BoxHead } from '../parts/boxHead'
import { JumpToPage } from '../parts/jumpToPage'
import { useServices } from '../useServices'
import { SeatKeys } from './seatKeys'

/** What the home screen shows of the seats: the favourites. */
export function SeatingWidget() {
  const { backendSvc, seatingCtrl, seatingSvc } = useServices()
  const { control, temp } = seatingSvc.pages
  // Seats to move come before seats to warm. A page that is switched off is not asked for its
  // favorites, so they stay out of the list.
  const favorites = [
    ...(control ? seatingCtrl.favorites('control') : []),
    ...(temp ? seatingCtrl.favorites('temp') : []),
  ]
  return (
    <>
      <BoxHead icon={`img/${backendSvc.icons.seating}`} title="Seating">
        {control && (
          <JumpToPage to="seating" subPage="control">
            Control
          </JumpToPage>
        )}
        {temp && (
          <JumpToPage to="seating" subPage="temp">
            Temp
          </JumpToPage>
        )}
      </BoxHead>
      {favorites.map(seat => (
        <Fragment key={seat.refName}>
          {markup(seat.name)}
          <SeatKeys seat={seat} />
        </Fragment>
      ))}
    </>
  )
}
