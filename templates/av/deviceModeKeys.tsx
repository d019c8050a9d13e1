import { useServices } from '../useServices'
import { RemoteKey, useRemote } from './remoteKey'

/** The keys that turn only the device on the remote on and off, where the owner wants them. */
export function DeviceModeKeys() {
  const { deviceModeEnabled } = useServices().av_qvCtrl
  const { remoteIR } = useRemote()
  if (!deviceModeEnabled || remoteIR?.deviceMode === false) return null
  return (
    <div class="keyRow">
      <RemoteKey name="powerOn" label="Power ON" />
      <RemoteKey name="powerOff" label="Power OFF" />
    </div>
  )
}
