/*
 * Draws the cover shown while a local connection is sought, with keys to go remote at once or to
 * unpair. Outside production there is also a key that changes the server; it shows 'prod' as long
 * as serverSelection is null or undefined.
 */
import { touch } from '../../app/core/gestures'
import { useServices } from '../useServices'
import { BluetoothObstacle } from './bluetoothObstacle'
import { UnpairKey, Waiting } from './cover'

/** The paired module is being looked for; after a while the relay server is tried instead. */
export function Reconnecting() {
  const { RootState, backendSvc, settingsCtrl, sideBarCtrl } = useServices()
  return (
    <Waiting title="Attempting to connect locally">
      <p>{sideBarCtrl.reconnectMessage()}</p>
      <BluetoothObstacle />
      <button class="bttn" {...touch(() => backendSvc.checkIfReadyForRemote())}>
        CONNECT REMOTELY
      </button>
      {!RootState.production && (
        <button class="bttn" {...touch(() => settingsCtrl.serverSelectorChange())}>
          Server: {RootState.serverSelection ?? 'prod'}
        </button>
      )}
      <UnpairKey />
    </Waiting>
  )
}
