/*
 * Picks the one page that fits the present state of pairing, and draws those that have no file of
 * their own. The state lives in bleSocketSvc, SocketSvc and sideBarCtrl; the pages call these
 * services, and a later render picks the next page from what has changed. No step is remembered
 * here.
 */
import { touch } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { Refusal } from '../parts/refusal'
import { useServices } from '../useServices'
import { BluetoothObstacle } from './bluetoothObstacle'
import { Cover, UnpairKey, Waiting } from './cover'
import { PinChange } from './pinChange'
import { PinPrompt } from './pinPrompt'
import { HelpKey, ScanHelp } from './scanHelp'

/** The way from a new phone to its module: find it, connect to it, enter its PIN, and give it one of the owner's. */
export function Pairing() {
  // The first check that holds wins. Leaving comes before all else, and the PIN change and the
  // help come before the socket's state: help opened during 'Connecting...' stays in view, and the
  // page underneath is picked again once it is closed.
  const { SocketSvc, bleSocketSvc, sideBarCtrl } = useServices()
  if (bleSocketSvc.isLeaving) return <Waiting title="Disconnecting...." />
  if (sideBarCtrl.isChangingPin()) return <PinChange />
  if (sideBarCtrl.showScanHelp) return <ScanHelp />
  if (SocketSvc.connecting()) return <Connecting text="Connecting..." />
  if (SocketSvc.authenticating()) return <Connecting text="Authenticating...." />
  return SocketSvc.isConnected() ? <PinPrompt /> : <Welcome />
}

/**
 * The key here raises the 'Disconnect' question of UnpairKey, so the link isn't cut at the first
 * touch.
 */
function Connecting({ text }: { text: string }) {
  return (
    <Waiting title={text} end={<HelpKey />}>
      <UnpairKey>DISCONNECT</UnpairKey>
    </Waiting>
  )
}

/**
 * Only a 'Timeout' is put into words here. An obstacle to Bluetooth takes the place of the whole
 * module list, and with it of the scan key.
 */
function Welcome() {
  const { RootState, SocketSvc, sideBarCtrl } = useServices()
  return (
    <Cover icon="img/connection/module.svg" title={`Ostrelin ${RootState.moduleName}`} end={<HelpKey />}>
      <Refusal>{SocketSvc.authenticationLastError() === 'Timeout' && 'Please try again.'}</Refusal>
      {sideBarCtrl.bluetoothObstacle() ? <BluetoothObstacle /> : <Modules />}
    </Cover>
  )
}

/** The modules in reach, one of which is the coach's. */
function Modules() {
  const { RootState, bleSocketSvc, sideBarCtrl } = useServices()
  const { scanning } = bleSocketSvc
  const modules = sideBarCtrl.modulesInReach()
  // Scanning outranks found in the text and on the scan key. With two modules found during a scan,
  // both can already be chosen while the text says 'Scanning...' and the key 'STOP SCAN'. The
  // refusal needs a finished scan without results, so it doesn't show before the first one.
  const found = modules.length > 0
  const prompt = found ? `Please select your ${RootState.moduleName} ID` : 'Please press Scan'
  return (
    <>
      <Refusal>{!scanning && !found && sideBarCtrl.hasScanned && `No ${RootState.moduleName} found.`}</Refusal>
      <p>{scanning ? 'Scanning...' : prompt}</p>
      {modules.map(({ name, address, rssi }) => (
        <button key={address} class="bttn activeBttn choice" {...touch(() => sideBarCtrl.bleConnect(name, address))}>
          {sideBarCtrl.pairingScreenPrefix(name) || address}
          <Icon path={sideBarCtrl.returnSignalBarsSVG(rssi)} name={sideBarCtrl.signalName(rssi)} />
        </button>
      ))}
      <button
        class={scanning || found ? 'bttn' : 'bttn activeBttn'}
        {...touch(() => (scanning ? sideBarCtrl.stopScan() : sideBarCtrl.scanNetwork()))}
      >
        {scanning ? 'STOP SCAN' : 'SCAN'}
      </button>
    </>
  )
}
