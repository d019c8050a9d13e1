/*
 * Puts a question over the page and acts on the answer: NO, which comes first and so gets the
 * focus, only goes back to `personalizePage`, while YES calls `resetFavorites` and then changes to
 * `home`.
 */
import { touch } from '../../app/core/gestures'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'

/** Asks before the favourites are forgotten. */
export function ResetFavorites() {
  const { RootState, favoritesSvc } = useServices()
  const reset = () => {
    favoritesSvc.resetFavorites()
    RootState.changeScreen('home', 'footer')
  }
  return (
    <PopUp title="CAUTION!">
      <p>Are you sure you want to reset ALL your favorites?</p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => RootState.changeScreen('personalizePage', 'footer'))}>
          NO
        </button>
        <button class="bttn" {...touch(reset)}>
          YES
        </button>
      </div>
    </PopUp>
  )
}
