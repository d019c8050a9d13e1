/*
 * Draws the banner: keys for the network, one line for each part of the connection, and a lower
 * edge with the cloud icon, a text, the messages and a pull tab. `marqueeMarkCtrl` holds whether
 * it is closed, and swipes on its keys, on most lines and on the lower edge all go to
 * `toggleHeader`. `marqueeMarkSvc` decides what stands on the left and in the centre. The keys
 * that open a screen change it first and then move the banner.
 */
import { gestures, touch } from '../../app/core/gestures'
import { Busy } from '../parts/busy'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { CloudServiceLine, InternetLine, ModuleLine, PhoneLine } from './connectionLines'

/** How the phone reaches the module and the cloud. Pushed up, only its lower edge shows. */
export function Banner() {
  // Closing changes nothing but the class: the content is rendered either way, and hiding it is
  // left to the styles. `leftButton` holds one value at a time, so the switch key, the busy sign
  // and the signal exclude each other.
  const { marqueeMarkCtrl, marqueeMarkSvc } = useServices()
  return (
    <header class={marqueeMarkCtrl.closed ? 'banner closed' : 'banner'}>
      <div>
        <ConnectionKeys />
        <ConnectionStatus />
        {marqueeMarkSvc.leftButton === 'gif' && <Busy />}
        {marqueeMarkSvc.leftButton === 'rssi' && <Signal />}
      </div>
      <LowerEdge />
    </header>
  )
}

function ConnectionKeys() {
  const { RootState, SocketSvc, backendSvc, marqueeMarkCtrl, marqueeMarkSvc } = useServices()
  const swipeStart = () => marqueeMarkCtrl.toggleHeader()
  const openNetworkSettings = () => {
    RootState.changeScreen('networkSettings', 'footer')
    marqueeMarkCtrl.toggleHeader()
  }
  // One handler serves both labels, since the label alone depends on the active socket. The home
  // screen is asked for before the check begins, and the banner is toggled last.
  const switchConnection = () => {
    RootState.changeScreen('home', 'footer')
    backendSvc.checkIfReadyForRemote()
    marqueeMarkCtrl.toggleHeader()
  }
  return (
    <div class="keyRow">
      <button class="bttn" {...gestures({ touchEnd: openNetworkSettings, swipeStart })}>
        Network Settings
      </button>
      {marqueeMarkSvc.leftButton === 'connection' && (
        <button class="bttn" {...gestures({ touchEnd: switchConnection, swipeStart })}>
          {SocketSvc.activeSocket() === 'remote' ? 'Switch to Local' : 'Switch to Remote'}
        </button>
      )}
    </div>
  )
}

function ConnectionStatus() {
  const { marqueeMarkCtrl, sideBarCtrl } = useServices()
  // One set of touches is shared by three lines. `CloudServiceLine` gets none, as it accepts
  // nothing but children and holds a help key with a touch of its own.
  const swipe = gestures({ swipeStart: () => marqueeMarkCtrl.toggleHeader() })
  return (
    <div>
      <InternetLine {...swipe} />
      <PhoneLine {...swipe} />
      <CloudServiceLine>
        <button class="iconKey" aria-label="Help" {...touch(() => sideBarCtrl.openConnectionGuide())}>
          <Icon path="img/frame/help.svg" />
        </button>
      </CloudServiceLine>
      <ModuleLine {...swipe} />
    </div>
  )
}

/** The signal of the module. */
function Signal() {
  // With `leftRssi` set to `number` the reading is written out; with any other value a bar is
  // drawn, where an `RssiBarValue` of 60 fills 60% of the width.
  const { leftRssi, rssiValue, RssiBarValue, color } = useServices().marqueeMarkSvc
  if (leftRssi === 'number') return <div>RSSI: {rssiValue}</div>
  return (
    <div class="bar">
      <i style={{ width: `${RssiBarValue}%`, background: color }} />
    </div>
  )
}

/** How the module reaches the cloud. */
const transports: Record<string, string> = { ethernet: 'Ethernet', wifi: 'Wi-Fi' }

function LowerEdge() {
  const { RootState, SocketSvc, marqueeMarkCtrl, messageCenterSvc, remoteHelp, sideBarCtrl } = useServices()
  const swipeStart = () => marqueeMarkCtrl.toggleHeader()
  // Both parts end up in the name of the icon: `wifi` with `connected` gives "Wi-Fi: connected to
  // the cloud", and a transport that is not in `transports` is called "Module".
  const { status, transport } = SocketSvc.getServerConnectionStatus()
  const isConnected = status === 'connected'
  const level = messageCenterSvc.currentHighestWarningIcon
  // The capital letter matters: JSX takes `Center` as a variable holding the tag name, where a
  // lowercase name would be taken as a tag itself. It is a button just while there is remote help
  // to switch off.
  const Center = remoteHelp.remoteHelpOn ? 'button' : 'span'
  // This key can be touched with the banner open or closed, so the header is set to a fixed state;
  // a toggle would end differently in the two cases.
  const openMessageCenter = () => {
    RootState.changeScreen('messageCenter', 'footer')
    marqueeMarkCtrl.setHeader(true)
  }
  return (
    <div class="lowerEdge">
      <span class={isConnected ? 'connected' : ''} {...gestures({ swipeStart })}>
        <Icon
          path={messageCenterSvc.getConnectionImg()}
          name={`${transports[transport] ?? 'Module'}: ${isConnected ? 'connected' : 'not connected'} to the cloud`}
        />
      </span>
      <Center {...gestures({ touchEnd: () => sideBarCtrl.disableHelp(), swipeStart })}>
        <CenterText />
      </Center>
      {messageCenterSvc.present && (
        <button
          class={level}
          aria-label={`Messages: ${messageCenterSvc.errorCount}, ${level}`}
          {...gestures({ touchEnd: openMessageCenter, swipeStart })}
        >
          <Icon path={messageCenterSvc.icons[level]} />
          {messageCenterSvc.errorCount}
        </button>
      )}
      <button
        class="pullTab"
        aria-label="Connections"
        aria-expanded={!marqueeMarkCtrl.closed}
        {...gestures({ touchEnd: swipeStart, swipeStart })}
      >
        <Icon path={`img/frame/${marqueeMarkCtrl.closed ? 'down' : 'up'}.svg`} />
      </button>
    </div>
  )
}

/** What the banner says in its centre. */
function CenterText() {
  // The order of the tests is the order of precedence: a message about favourites covers the
  // notice of remote help, and that notice covers the usual text.
  const { RootState, bleSocketSvc, favoritesSvc, marqueeMarkSvc, remoteHelp } = useServices()
  if (favoritesSvc.favoritesUpdated) return <>{favoritesSvc.updateFavoritesMessage}</>
  if (remoteHelp.remoteHelpOn) {
    return (
      <small>
        Support Enabled (tap to disable)
        <br />
        {remoteHelp.room}
      </small>
    )
  }
  const { centerButton, centerText } = marqueeMarkSvc
  return <>{centerButton === 'module' ? (bleSocketSvc.BLEName ?? RootState.moduleName) : centerText}</>
}
