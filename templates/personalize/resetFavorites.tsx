import { touch } from '../../app/core/gestures'
import { useServices } from '../useServices'

/** Asks before the favourites are forgotten. */
export function ResetFavorites() {
  const { RootState, favoritesSvc } = useServices()
  const reset = () => {
    favoritesSvc.resetFavorites()
    RootState.changeScreen('home', 'footer')
  }
  return (
    <div class="popUp">
      <div class="messageBox">
        <b class="warning">CAUTION!</b>
        <p>Are you sure you want to reset ALL your favorites?</p>
        <div class="keyRow">
          <button class="bttn" {...touch(() => RootState.changeScreen('personalizePage', 'footer'))}>
            NO
          </button>
          <button class="bttn" {...touch(reset)}>
            YES
          </button>
        </div>
      </div>
    </div>
  )
}
