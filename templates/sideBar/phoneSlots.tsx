/*
 * Leads the owner through making room when the module has too many phones. TooManyDevices turns on
 * the removing mode in backendSvc and opens the list of paired phones; RemovingDevices is the
 * header with the way back, which turns the mode off again.
 */
import { touch } from '../../app/core/gestures'
import { useServices } from '../useServices'
import { Cover, UnpairKey } from './cover'

/** The module has no room for this phone. */
export function TooManyDevices() {
  const { RootState, backendSvc, settingsCtrl } = useServices()
  // The mode and the list are set before the screen changes, so that 'pairedDevices' finds both in
  // place when it opens.
  const removeDevices = () => {
    backendSvc.setRemovingDevices(true)
    settingsCtrl.setShowPairedDevices(true)
    RootState.changeScreen('pairedDevices', 'footer')
  }
  return (
    <Cover title="There are too many devices connected.">
      <p>Only ten devices can be connected at a time. Please remove 1 or more paired devices to connect your device.</p>
      <button class="bttn activeBttn" {...touch(removeDevices)}>
        Remove Paired Devices
      </button>
      <UnpairKey />
    </Cover>
  )
}

/** Stands in the banner's place over the list of paired phones. */
export function RemovingDevices() {
  const { RootState, backendSvc } = useServices()
  // Going back ends the removing mode whether or not a phone was removed.
  const back = () => {
    RootState.changeScreen('home', 'footer')
    backendSvc.setRemovingDevices(false)
  }
  return (
    <header class="banner">
      <div class="row">
        Remove devices
        <button class="iconKey" {...touch(back)}>
          Back
        </button>
      </div>
    </header>
  )
}
