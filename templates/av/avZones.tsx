import { gestures } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** The zones, and the remote of a Rero while the coach has one. A long press leads to the set-up of their devices. */
export function AvZones() {
  const { av_qvCtrl, av_qv_Svc, backendSvc } = useServices()
  const zones = Object.entries(av_qv_Svc.zones).filter(([zone]) => zone !== 'Rero' || backendSvc.views.rero)
  return (
    <div class="buttonArea">
      {zones.map(([zone, { name }]) => (
        <button
          key={zone}
          class="bttn tile"
          {...gestures({
            touchEnd: () => av_qvCtrl.selectZone(zone),
            holdEnd: () => av_qvCtrl.setupMenu(),
          })}
        >
          <Icon path={`img/${backendSvc.icons.avZone}`} />
          {name ?? zone}
        </button>
      ))}
    </div>
  )
}
