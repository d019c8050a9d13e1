/*
 * Lists the saved networks with keys to join, reorder or edit them, and draws the form that edits
 * one. The list comes from `settingsCtrl.wifiSavedNetworks`, and each row sends its touches back
 * to the same controller, by position for a move and by the network itself for the rest. An edit
 * begins in a row with `wifiEdit` and ends in `EditedNetwork` by saving, going back or forgetting.
 * `NetworkState` draws the mark before a name and can also stand without a network.
 */
import { touch } from '../../app/core/gestures'
import type { SavedWifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { PassphraseField } from './passphraseField'

/** The networks that the module has saved, in the order in which it tries them. */
export function SavedNetworks() {
  const { settingsCtrl } = useServices()
  // The place in this array is what the move keys send, so rows must be drawn in its own order,
  // without sorting or filtering. Rows are keyed by `index` and not by position, so that a row
  // keeps its identity when it moves.
  const { wifiSavedNetworks } = settingsCtrl
  return (
    <>
      <p class="quiet">Tap the network name to connect</p>
      {wifiSavedNetworks.map((network, position) => (
        <Network
          key={network.index}
          network={network}
          position={position}
          isLast={position === wifiSavedNetworks.length - 1}
        />
      ))}
      <button class="bttn" {...touch(() => settingsCtrl.setShowWifiSavedNetworks(false))}>
        Back
      </button>
    </>
  )
}

/** Whether the module is on a network, and has internet there. */
export function NetworkState({ network }: { network: SavedWifiNetwork | undefined }) {
  // Worked out before the test for a missing network, hence the `?.`. It matters only while
  // `connected` is true: a saved network that isn't connected gets the heart icon whatever its
  // status.
  const hasInternet = network?.status === 'internet_open'
  // An empty mark keeps the element in place, without a role or label, as there is nothing to
  // tell.
  if (!network) return <span class="mark" />
  return (
    <span
      class="mark"
      role="img"
      aria-label={network.connected ? (hasInternet ? 'Connected' : 'No internet') : 'Saved'}
    >
      {network.connected ? (
        <i class={hasInternet ? 'dot good' : 'dot caution'} />
      ) : (
        <Icon path="img/frame/favorite.svg" />
      )}
    </span>
  )
}

/**
 * A row can't see how long the list is, so its parent tells it whether it is the last.
 */
interface Place {
  network: SavedWifiNetwork
  position: number
  isLast: boolean
}

/**
 * The first row gets no key up and the last no key down, so a move past either end can't be asked
 * for. Of three networks, position 0 has only down, 1 has both and 2 has only up; a single network
 * has neither.
 */
function Network({ network, position, isLast }: Place) {
  const { settingsCtrl } = useServices()
  // A network without a name shows an empty one. A touch on the name starts a fresh attempt that
  // carries only the ssid, and passes the saved network along as the second argument.
  const { ssid = '' } = network
  return (
    <div class="row">
      <NetworkState network={network} />
      <button class="iconKey" {...touch(() => settingsCtrl.enterWifiPassphrase({ ssid }, network))}>
        {ssid}
      </button>
      <div class="keyRow">
        {position > 0 && (
          <button
            class="iconKey"
            aria-label={`Move Up ${ssid}`}
            {...touch(() => settingsCtrl.wifiMovePriorityUp(position))}
          >
            <Icon path="img/frame/up.svg" />
          </button>
        )}
        {!isLast && (
          <button
            class="iconKey"
            aria-label={`Move Down ${ssid}`}
            {...touch(() => settingsCtrl.wifiMovePriorityDown(position))}
          >
            <Icon path="img/frame/down.svg" />
          </button>
        )}
        <button class="iconKey" aria-label={`Edit ${ssid}`} {...touch(() => settingsCtrl.wifiEdit(network))}>
          <Icon path="img/frame/edit.svg" />
        </button>
      </div>
    </div>
  )
}

/** Gives a saved network another passphrase, or forgets it. */
export function EditedNetwork({ network }: { network: SavedWifiNetwork }) {
  // `wifiEditSave` gets no argument, so the controller must already know which network is being
  // edited; `wifiForget` is told. Back goes through `cancelWifiEdit`, so that the controller ends
  // the edit too.
  const { settingsCtrl } = useServices()
  return (
    <>
      <PassphraseField network={network} verb="Save" take={() => settingsCtrl.wifiEditSave()} />
      <div class="keyRow">
        <button class="bttn" {...touch(() => settingsCtrl.cancelWifiEdit())}>
          Back
        </button>
        <button class="bttn warning" {...touch(() => settingsCtrl.wifiForget(network))}>
          Forget
        </button>
      </div>
    </>
  )
}
