import type { FunctionComponent } from 'preact'
import type { SideBarCtrl } from '../../app/screens/sideBarCtrl'
import { useServices } from '../useServices'
import { AvProgress } from './avProgress'
import { Configuration, FloorPlan, Syncing } from './configuration'
import { Waiting } from './cover'
import { Pairing } from './pairing'
import { RemovingDevices, TooManyDevices } from './phoneSlots'
import { Reconnecting } from './reconnecting'
import { RemoteConnecting, RemotePairing, Statuses } from './remote'
import { WarningDialog } from './warning'

type CoverName = ReturnType<SideBarCtrl['covers']>[number]

const pages: Record<CoverName, FunctionComponent> = {
  busy: () => <Waiting />,
  statuses: Statuses,
  pairing: Pairing,
  reconnecting: Reconnecting,
  floorPlan: FloorPlan,
  configuration: Configuration,
  syncing: Syncing,
  remotePairing: RemotePairing,
  remoteConnecting: RemoteConnecting,
  warning: WarningDialog,
  removingDevices: RemovingDevices,
  tooManyDevices: TooManyDevices,
  avProgress: AvProgress,
}

/** What lies over the panel while it is paired, connected and brought up to date, and questions to the owner. */
export function SideBar() {
  return useServices()
    .sideBarCtrl.covers()
    .map(cover => {
      const Page = pages[cover]
      return <Page key={cover} />
    })
}
