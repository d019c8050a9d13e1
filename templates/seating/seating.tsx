/*
 * Draws the seating page, with a star and the keys for each seat. The seats come from the seating
 * controller for the page that seatingSvc holds as current. The first seat shares its box with the
 * heading and the choice of page; the others get boxes of their own.
 */
import { capitalize } from '../../app/core/filters'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { Seat, SeatingPage } from '../../app/devices/seating/seatingSvc'
import { BoxHead } from '../parts/boxHead'
import { Choice } from '../parts/choice'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { SeatKeys } from './seatKeys'

/** The seats that move or those that warm, each in a box of its own. */
export function Seating() {
  const { backendSvc, seatingCtrl, seatingSvc } = useServices()
  const { currentPage, pages, pagesAvailable } = seatingSvc
  // Only pages that are switched on become options, and the choice is drawn only when
  // pagesAvailable is above 1.
  const open = (Object.keys(pages) as SeatingPage[]).filter(page => pages[page])
  // Of three seats, one goes below the heading and two get boxes. With no seats, first is
  // undefined and the heading stands alone.
  const [first, ...others] = seatingCtrl.seats(currentPage)
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon={`img/${backendSvc.icons.seating}`} title="Seating" />
        {pagesAvailable > 1 && (
          <Choice
            options={open.map(page => [page, capitalize(page)])}
            current={currentPage}
            choose={page => seatingSvc.changePage(page)}
          />
        )}
        {first && <OneSeat seat={first} />}
      </section>
      {others.map(seat => (
        <section key={seat.refName} class="contentBox">
          <OneSeat seat={seat} />
        </section>
      ))}
    </div>
  )
}

function OneSeat({ seat }: { seat: Seat }) {
  const { favoritesSvc, seatingCtrl, seatingSvc } = useServices()
  const isFavorite = favoritesSvc.isFavorited('seating', seat.refName)
  // Takes the place of the icon in BoxHead, which gets an element here and a path in the page
  // heading.
  const star = (
    <button
      class="iconKey"
      aria-label={`Favorite ${seat.name}`}
      aria-pressed={isFavorite}
      {...touch(() => seatingCtrl.switchFavorite(seatingSvc.currentPage, seat))}
    >
      <Icon path={`img/frame/${isFavorite ? 'favoriteChosen' : 'favorite'}.svg`} />
    </button>
  )
  return (
    <>
      <BoxHead icon={star} title={markup(seat.name)} />
      <SeatKeys seat={seat} />
    </>
  )
}
