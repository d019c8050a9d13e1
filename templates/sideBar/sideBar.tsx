/*
 * Draws each cover and question that the controller names at the moment. covers() gives a list of
 * names, pages turns each name into its component, and the components get no props: they fetch
 * their state through useServices. Which covers show, and in what order, is thus decided wholly in
 * SideBarCtrl.
 */
import type { FunctionComponent } from 'preact'
import type { SideBarCtrl } from '../../app/screens/sideBarCtrl'
import { useServices } from '../useServices'
import { AvProgress } from './avProgress'
import { Configuration, FloorPlan, Syncing, Telling } from './configuration'
import { ConnectionGuide } from './connectionGuide'
import { Waiting } from './cover'
import { FirmwareOutdated, FirmwareUpdate } from './firmware'
import { AesNotice, AgsWarning, HvacLoadWarning, IgnitionCycle, RemoteCaution, StartQuestion } from './generatorStart'
import { OnanFault, OnanTemperature } from './onanWarnings'
import { Pairing } from './pairing'
import { RemovingDevices, TooManyDevices } from './phoneSlots'
import { Reconnecting } from './reconnecting'
import { RemoteConnecting, RemotePairing, Statuses } from './remote'
import { RemoteHelp } from './remoteHelp'
import { ModuleReset, RemoteAlert, WarningDialog } from './warning'

/**
 * Derived from what covers() returns, so the names are kept in one place.
 */
type CoverName = ReturnType<SideBarCtrl['covers']>[number]

/**
 * As a Record over CoverName it has to be complete: a name added to covers() without a page here
 * fails the type check, as does a page for an unknown name.
 */
const pages: Record<CoverName, FunctionComponent> = {
  onanTemperature: OnanTemperature,
  onanFault: OnanFault,
  // Defined once with the table and not during a render, so Preact sees the same component each
  // time and doesn't mount it afresh.
  busy: () => <Waiting title="Please wait" />,
  statuses: Statuses,
  pairing: Pairing,
  reconnecting: Reconnecting,
  floorPlan: FloorPlan,
  configuration: Configuration,
  syncing: Syncing,
  telling: Telling,
  remotePairing: RemotePairing,
  remoteConnecting: RemoteConnecting,
  removingDevices: RemovingDevices,
  tooManyDevices: TooManyDevices,
  avProgress: AvProgress,
  firmwareOutdated: FirmwareOutdated,
  remoteHelp: RemoteHelp,
  connectionGuide: ConnectionGuide,
  ignitionCycle: IgnitionCycle,
  agsWarning: AgsWarning,
  aesNotice: AesNotice,
  hvacLoadWarning: HvacLoadWarning,
  startQuestion: StartQuestion,
  remoteCaution: RemoteCaution,
  warning: WarningDialog,
  moduleReset: ModuleReset,
  remoteAlert: RemoteAlert,
  firmwareUpdate: FirmwareUpdate,
}

/** What lies over the panel while it is paired, connected and brought up to date, and questions to the owner. */
export function SideBar() {
  // Several can show at once: ['pairing', 'warning'] gives Pairing followed by WarningDialog, and
  // an empty list gives nothing.
  return useServices()
    .sideBarCtrl.covers()
    .map(cover => {
      // The capital letter matters, as JSX would take a lower-case name for an HTML element.
      const Page = pages[cover]
      // Keyed by name, so a cover keeps its state and its input when another comes or goes before
      // it. This needs each name at most once in the list.
      return <Page key={cover} />
    })
}
