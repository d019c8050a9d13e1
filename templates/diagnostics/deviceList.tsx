/*
 * Lists the devices that navCtrl knows, dims those that have been silent for too long and opens
 * the details of a device on touch. Whether an entry is open is stored on the device object
 * itself, so Entry needs no state of its own. Refresh calls on sideBarCtrl to request the status
 * again, and the icon turns while its rotateIcon is set. Details puts the readings together and
 * leaves out some that a device does not have.
 */
import { touch } from '../../app/core/gestures'
import { AquaHotDevice } from '../../classes/Devices/AquaHotDevice'
import type { TovrikDevice } from '../../classes/Devices/TovrikDevice'
import { EntryRow } from '../parts/entryRow'
import { Icon } from '../parts/icon'
import { Readings } from '../parts/readings'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** A device whose latest news is older than this is dimmed, in milliseconds. */
const OUTDATED = 180_000

/** The devices on the CAN bus; a touch on one shows its details. */
export function DeviceList() {
  const { navCtrl, sideBarCtrl } = useServices()
  // The source address is the key of an entry, so it has to be unique among these devices.
  const devices = navCtrl.getDeviceList()
  return (
    <SettingsPage
      icon="img/diagnostics/info.svg"
      title="Device List"
      end={
        <button class="jumpToPage" {...touch(() => sideBarCtrl.requestConfigStatus())}>
          <span class={sideBarCtrl.rotateIcon ? 'rotateOpenIcon' : ''}>
            <Icon path="img/diagnostics/refresh.svg" />
          </span>
          Refresh
        </button>
      }
      back="diagnostics"
    >
      {devices.length === 0 && <p class="helpText">No device has reported yet. "Refresh" asks them all.</p>}
      {devices.map(device => (
        <Entry key={device.sourceAddress} device={device} />
      ))}
    </SettingsPage>
  )
}

function Entry({ device }: { device: TovrikDevice }) {
  // A device without lastModified is taken as heard just now and is not dimmed. The time must come
  // from performance.now(), as the age is measured against that clock; a value from Date.now()
  // would be far larger and make the age negative. At 180,000 ms an entry is still normal, at
  // 200,000 it is dimmed. The age is worked out at render, so an entry does not dim until it is
  // drawn again.
  const { lastModified = performance.now(), caution, expanded, name } = device
  // An expanded that was never set counts as closed, so the first touch opens the entry.
  const toggle = () => {
    device.expanded = !expanded
  }
  return (
    <div class={performance.now() - lastModified > OUTDATED ? 'outdated' : ''}>
      <EntryRow
        label={
          <>
            {caution && (
              <span class="caution">
                <Icon path="img/fonts/caution_ico.svg" name="Caution" />
              </span>
            )}
            {name}
          </>
        }
        isOpen={expanded === true}
        {...touch(toggle)}
      />
      {expanded && <Details device={device} />}
    </div>
  )
}

/**
 * Type, bank, instance, address, firmware and configuration have a row for any device. The CAN
 * instance gets one only if it is truthy.
 */
function Details({ device }: { device: TovrikDevice }) {
  const { navCtrl } = useServices()
  // Model and serial number are read from an AquaHotDevice only. For any other device the empty
  // object makes both undefined, and the Model row is left out.
  const { model, serialNumber } = device instanceof AquaHotDevice ? device : {}
  return (
    <>
      <Readings
        of={[
          ['Type:', device.type],
          ['Bank:', device.dipBank],
          ['Instance:', device.dipInst],
          ['Source Address:', device.displaySourceAddress],
          device.canInstance && ['CAN Instance:', device.canInstance],
          ['Firmware:', device.getFirmware()],
          ['Config:', device.configRev],
          model && ['Model:', model],
          // Only a serial number that holds more than letters and digits is one.
          navCtrl.isAphaNumeric(serialNumber) && ['Serial:', serialNumber],
        ]}
      />
      {device.caution && <p class="warning">Caution: {device.cautionReason}</p>}
    </>
  )
}
