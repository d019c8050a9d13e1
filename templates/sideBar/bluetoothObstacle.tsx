import { touch } from '../../app/core/gestures'
import { useServices } from '../useServices'

/** Why the panel cannot use Bluetooth, if so, and the key that does something about it. */
export function BluetoothObstacle() {
  const { sideBarCtrl } = useServices()
  const obstacle = sideBarCtrl.bluetoothObstacle()
  if (!obstacle) return null
  return (
    <>
      <p>Bluetooth is disabled, tap {obstacle}</p>
      <button class="bttn activeBttn" {...touch(() => sideBarCtrl.enableBluetooth())}>
        {obstacle}
      </button>
    </>
  )
}
