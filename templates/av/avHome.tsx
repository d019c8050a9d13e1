import { BoxHead } from '../parts/boxHead'
import { Rero } from '../radio/rero'
import { useServices } from '../useServices'
import { AvEditDevices } from './avEditDevices'
import { AvNewDevice } from './avNewDevice'
import { AvRemote } from './avRemote'
import { AvSelections } from './avSelections'
import { AvZones } from './avZones'

const setUpPages = { home: AvSelections, add: AvNewDevice, edit: AvEditDevices }

/** The audio-video screen: its zones, the remote of one, or the set-up of the devices. */
export function AvHome() {
  const { RootState, av_qvCtrl, av_qv_Svc, backendSvc } = useServices()
  const { zone } = av_qvCtrl
  const isRero = zone === 'Rero'
  const showsRemote = RootState.showAVremote && (!isRero || backendSvc.views.rero)
  if (av_qvCtrl.showSetup) {
    const SetUpPage = setUpPages[av_qvCtrl.addEditHomePage]
    return <SetUpPage />
  }
  // Its zone has no devices that could be chosen.
  if (showsRemote && isRero) return <Rero />
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead
          icon={`img/${backendSvc.icons.avZone}`}
          title={showsRemote ? `${av_qv_Svc.zones[zone]?.name ?? zone} AV` : 'AV'}
        />
        {showsRemote ? <AvRemote /> : <AvZones />}
      </section>
    </div>
  )
}
