import { hide } from '../../app/core/filters'
import { CircuitKey, pictureOf } from '../parts/circuitKey'
import { useServices } from '../useServices'

/** The keys for what is neither light nor master, such as a night mode: all of them, or those of one room. */
export function LightUtilities({ room }: { room?: string }) {
  const { dgnSvc } = useServices()
  const utilities = hide(Object.values(dgnSvc.lightUtilities)).filter(utility => !room || utility.room === room)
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
