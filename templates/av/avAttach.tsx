/*
 * Shows one list page for two tasks, chosen by the state of av_qvCtrl. With an attachView, the
 * rows carry check boxes for what belongs to its port, either circuits or devices; without one,
 * the page serves to delete devices. A delete key only stores the device in deviceToDelete, which
 * brings up the confirmation, and the deletion itself waits for the answer there.
 */
import { useState } from 'preact/hooks'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { AvDeviceRecord } from '../../classes/AV/AvDeviceRecord'
import { CheckBox } from '../parts/checkBox'
import { EntryRow } from '../parts/entryRow'
import { PopUp } from '../parts/popUp'
import { Readings } from '../parts/readings'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** What can be connected with a display or switch, and what can be deleted. */
export function AvAttach() {
  const { av_qvCtrl, av_qv_Svc, backendSvc } = useServices()
  const { attachView, deviceToDelete } = av_qvCtrl
  // Clears both fields because AvSelections shows this page while either is set. Leaving this way
  // does not call saveAttach.
  const close = () => {
    av_qvCtrl.attachView = undefined
    av_qvCtrl.deleteDevicePage = false
  }
  return (
    <SettingsPage
      icon={`img/${backendSvc.icons.avZone}`}
      title={attachView ? attachView.port : 'Delete Device'}
      close={close}
    >
      {attachView?.section === 'circuits' ? (
        <CircuitChoice ticked={attachView.ticked} />
      ) : (
        Object.values(av_qv_Svc.deviceList).map(device => (
          <Device key={device.deviceKey} device={device} ticked={attachView?.ticked} />
        ))
      )}
      {attachView ? (
        <button class="bttn activeBttn" {...touch(() => av_qvCtrl.saveAttach())}>
          Save and Close
        </button>
      ) : (
        <button class="bttn" {...touch(close)}>
          Close
        </button>
      )}
      {deviceToDelete && <Confirmation device={deviceToDelete} />}
    </SettingsPage>
  )
}

/**
 * Shared by the row of a device and the question about its deletion.
 */
interface OfDevice {
  device: AvDeviceRecord
}

/** A touch opens its details, and the way to delete it. */
function Device({ device, ticked }: OfDevice & { ticked?: string[] }) {
  // Without ticked there is no check box. An empty list still draws one, as it only means that
  // nothing is ticked yet.
  const { av_qvCtrl } = useServices()
  // Belongs to this row alone, so several devices can be open at once.
  const [isOpen, setOpen] = useState(false)
  const { deviceKey, deviceName, deviceMake = '', deviceModel, deviceLocation = '', GCAddress, GCPort } = device
  const askToDelete = () => {
    av_qvCtrl.deviceToDelete = device
  }
  return (
    <>
      <div class="row">
        <EntryRow
          label={`${deviceMake}:`}
          value={`${deviceLocation} | ${deviceName}`}
          isOpen={isOpen}
          {...touch(() => setOpen(!isOpen))}
        />
        {ticked && (
          <CheckBox
            label={deviceName}
            isOn={ticked.includes(deviceKey)}
            flip={() => av_qvCtrl.connectDevice(deviceKey)}
          />
        )}
      </div>
      {isOpen && (
        <>
          <Readings
            of={[
              ['Room:', deviceLocation],
              ['Make:', deviceMake],
              ['Model:', deviceModel],
              ['GC Address:', GCAddress],
              ['Port:', GCPort],
            ]}
          />
          <button class="bttn warning" {...touch(askToDelete)}>
            Delete {deviceName}
          </button>
        </>
      )}
    </>
  )
}

/**
 * Offers the circuits marked as activitySelectable; missing entries and the others draw nothing.
 * Ticks are matched by refName, not by the circuit number shown beside the name.
 */
function CircuitChoice({ ticked }: { ticked: string[] }) {
  const { RootState, av_qvCtrl } = useServices()
  return Object.values(RootState.circuits).map(
    circuit =>
      circuit?.activitySelectable && (
        <div key={circuit.refName} class="row">
          {markup(circuit.name)}
          <span class="quiet">Circuit | {circuit.circuit}</span>
          <CheckBox
            label={circuit.refName}
            isOn={ticked.includes(circuit.refName)}
            flip={() => av_qvCtrl.connectCircuit(circuit.refName)}
          />
        </div>
      ),
  )
}

function Confirmation({ device }: OfDevice) {
  const { av_qvCtrl } = useServices()
  // Emptying deviceToDelete is what takes the pop-up away, as AvAttach draws it only while a
  // device is there.
  const cancel = () => {
    av_qvCtrl.deviceToDelete = undefined
  }
  // Deletes by key first, then closes the pop-up in the same way as a refusal.
  const confirm = () => {
    av_qvCtrl.deleteDevice(device.deviceKey)
    cancel()
  }
  return (
    <PopUp title="Please confirm operation:">
      <p>Would you like to delete {device.deviceName}?</p>
      <div class="keyRow">
        <button class="bttn" {...touch(cancel)}>
          Cancel
        </button>
        <button class="bttn" {...touch(confirm)}>
          Delete
        </button>
      </div>
    </PopUp>
  )
}
