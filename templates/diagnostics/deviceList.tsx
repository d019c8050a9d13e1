import { touch } from '../../app/core/gestures'
import { AquaHotDevice } from '../../classes/Devices/AquaHotDevice'
import type { TovrikDevice } from '../../classes/Devices/TovrikDevice'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** A device whose latest news is older than this is dimmed, in milliseconds. */
const OUTDATED = 180_000

/** The devices on the CAN bus; a touch on one shows its details. */
export function DeviceList() {
  const { RootState, navCtrl, sideBarCtrl } = useServices()
  const devices = navCtrl.getDeviceList()
  return (
    <div class="contentArea">
      <section class="contentBox">
        <header>
          <Icon path="img/diagnostics/info.svg" />
          Device List
          <button class="bttn jumpToPage" aria-label="Refresh" {...touch(() => RootState.requestConfigStatus())}>
            <span class={sideBarCtrl.rotateIcon ? 'fanRotateLow' : ''}>
              <Icon path="img/diagnostics/refresh.svg" />
            </span>
          </button>
        </header>
        {devices.length === 0 && <p class="helpText">No device has reported yet. The key above asks them all.</p>}
        {devices.map(device => (
          <Entry key={device.sourceAddress} device={device} />
        ))}
        <button class="bttn" {...touch(() => RootState.changeScreen('diagnostics', 'footer'))}>
          Back
        </button>
      </section>
    </div>
  )
}

function Entry({ device }: { device: TovrikDevice }) {
  const { lastModified = Date.now(), caution, expanded, name } = device
  const toggle = () => {
    device.expanded = !expanded
  }
  return (
    <div class={Date.now() - lastModified > OUTDATED ? 'outdated' : ''}>
      <div class="row" {...touch(toggle)}>
        {caution && (
          <span class="caution">
            <Icon path="img/fonts/caution_ico.svg" />
          </span>
        )}
        {name}
        <Icon path={`img/frame/${expanded ? 'up' : 'down'}.svg`} />
      </div>
      {expanded && <Details device={device} />}
    </div>
  )
}

function Details({ device }: { device: TovrikDevice }) {
  return (
    <>
      <p>Type: {device.type}</p>
      <p>Bank: {device.dipBank}</p>
      <p>Instance: {device.dipInst}</p>
      <p>Source Address: {device.displaySourceAddress}</p>
      {device.canInstance && <p>CAN Instance: {device.canInstance}</p>}
      <p>Firmware: {device.getFirmware()}</p>
      <p>Config: {device.configRev}</p>
      {device instanceof AquaHotDevice && <Heater heater={device} />}
      {device.caution && <p class="warning">Caution: {device.cautionReason}</p>}
    </>
  )
}

/** Only a serial number that holds more than letters and digits is one. */
function Heater({ heater: { model, serialNumber } }: { heater: AquaHotDevice }) {
  const { navCtrl } = useServices()
  return (
    <>
      <p>Model: {model}</p>
      {navCtrl.isAphaNumeric(serialNumber) && <p>Serial: {serialNumber}</p>}
    </>
  )
}
