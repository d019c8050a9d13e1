import { hide } from '../../app/core/filters'
import { CircuitKey, pictureOf } from '../parts/circuitKey'
import { useServices } from '../useServices'

/** The keys for what is neither light nor master, such as a night mode. The screens of colours have only their own. */
export function LightUtilities() {
  const { dgnSvc, navSvc } = useServices()
  const isColors = navSvc.currentScreen === 'rgb'
  const utilities = hide(Object.values(dgnSvc.lightUtilities)).filter(({ room }) => !isColors || room === 'rgb')
  if (utilities.length === 0) return null
  return (
    <div class="buttonArea">
      {utilities.map(utility => (
        <CircuitKey
          key={utility.refName}
          refName={utility.refName}
          icon={pictureOf(utility.image)}
          idle="lightZoneToggle"
        />
      ))}
    </div>
  )
}
