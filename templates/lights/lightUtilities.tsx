import { hide } from '../../app/core/filters'
import { circuitTouch } from '../../app/core/gestures'
import { isPicture, markup } from '../../app/core/markup'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** The keys for what is neither light nor master, such as a night mode. The screens of colours have only their own. */
export function LightUtilities() {
  const { dgnSvc, navSvc } = useServices()
  const isHere = (room: string | undefined) =>
    navSvc.currentScreen === 'rgb' ? room === 'rgb' : ['home', 'lights'].includes(navSvc.currentScreen)
  const utilities = hide(Object.values(dgnSvc.lightUtilities)).filter(({ room }) => isHere(room))
  if (utilities.length === 0) return null
  return (
    <div class={utilities.length === 1 ? 'keyRow' : 'buttonArea'}>
      {utilities.map(utility => (
        <button
          key={utility.refName}
          class={`bttn tile ${utility.state === true ? 'activeBttn' : 'lightZoneToggle'}`}
          {...circuitTouch(event => dgnSvc.configCan(utility, event))}
        >
          {isPicture(utility.image) && <Icon path={utility.image} />}
          <span>{markup(utility.name)}</span>
        </button>
      ))}
    </div>
  )
}
