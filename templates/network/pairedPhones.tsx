/*
 * Lists the phones paired with the module, and lets the owner remove one or give it a nickname.
 * The list, the running scan and the phone about to be removed are held by the settings
 * controller; only whether a row is open and the nickname being typed are local state. Removal
 * takes two steps: a row marks its phone in the controller, which brings up the confirmation, and
 * only confirming there asks for the deletion.
 */
import { useState } from 'preact/hooks'
import { touch } from '../../app/core/gestures'
import { canHaveNickname, type PairedPhone } from '../../classes/ReadAndWrite/PairedDevicesApiMixin'
import { Busy } from '../parts/busy'
import { EntryRow } from '../parts/entryRow'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { PopUp } from '../parts/popUp'
import { Readings } from '../parts/readings'
import { Refusal } from '../parts/refusal'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'
import { LocalOnly } from './localOnly'

/**
 * Falls back to the phone's own name only if the custom name is null or undefined; an empty custom
 * name would be shown as it is.
 */
const nameOf = ({ customName, friendlyName }: PairedPhone) => customName ?? friendlyName

/** The phones that have paired with the module. */
export function PairedPhones() {
  const { RootState, backendSvc, settingsCtrl } = useServices()
  const { deviceToDelete, pairedDeviceScan, pairedDevices, pairedDevicesFailed } = settingsCtrl
  // Clears the flag that the network settings set when they opened this page, then goes back
  // there. While devices are being removed the page gets no close handler, so this cannot run from
  // it.
  const close = () => {
    settingsCtrl.setShowPairedDevices(false)
    RootState.changeScreen('networkSettings', 'footer')
  }
  return (
    <LocalOnly
      icon="img/vardane/phone.svg"
      title="Paired Devices"
      subject="paired devices"
      settings="paired devices"
      // A phone without a slot has no other page to go to.
      close={backendSvc.removingDevices ? undefined : close}
    >
      {pairedDeviceScan && <Busy />}
      <Refusal>{pairedDevicesFailed && 'The module did not answer. Please try again.'}</Refusal>
      {pairedDevices.map(phone => (
        <Phone key={phone.guid} phone={phone} />
      ))}
      {deviceToDelete && <Confirmation phone={deviceToDelete} />}
    </LocalOnly>
  )
}

/** A touch opens its details. */
function Phone({ phone }: { phone: PairedPhone }) {
  const { RootState, settingsCtrl } = useServices()
  const [isOpen, setOpen] = useState(false)
  // Marks the phone in hand. It changes the color and the wording of the details, and in
  // production it also takes away the Remove button, so that a phone cannot remove itself from
  // this list.
  const isThis = settingsCtrl.isThisPhone(phone)
  const { customName, friendlyName, guid } = phone
  const remove = () => {
    // The button is only marked as disabled during a scan and still has its touch handler, so the
    // check has to be made here as well. Without it a touch could open the confirmation while the
    // list is still being read.
    if (!settingsCtrl.pairedDeviceScan) settingsCtrl.deviceToDelete = phone
  }
  return (
    <>
      <EntryRow
        icon="img/vardane/phone.svg"
        label={<span class={isThis ? 'cooling' : ''}>{nameOf(phone)}</span>}
        value={isThis && 'This device'}
        isOpen={isOpen}
        {...touch(() => setOpen(!isOpen))}
      />
      {isOpen && (
        <>
          <Readings
            of={[
              customName && ['Custom Name:', customName],
              [isThis ? 'This device name:' : 'Device name:', friendlyName],
              [isThis ? 'This device ID:' : 'Device ID:', guid],
            ]}
          />
          <div class="keyRow">
            {canHaveNickname(guid) && (
              <button
                class="bttn"
                aria-label={`Edit ${nameOf(phone)}`}
                {...touch(() => settingsCtrl.editPairedDevice(phone))}
              >
                Edit
              </button>
            )}
            {!(isThis && RootState.production) && (
              <button
                class="bttn"
                aria-label={`Remove ${nameOf(phone)}`}
                aria-disabled={settingsCtrl.pairedDeviceScan}
                {...touch(remove)}
              >
                Remove
              </button>
            )}
          </div>
        </>
      )}
    </>
  )
}

function Confirmation({ phone }: { phone: PairedPhone }) {
  // Confirming passes no phone along; the one in question is the one that the row stored in
  // deviceToDelete.
  const { settingsCtrl } = useServices()
  // Clearing the marked phone is all that is needed to close the pop-up, because the page draws it
  // only while one is set.
  const cancel = () => {
    settingsCtrl.deviceToDelete = undefined
  }
  return (
    <PopUp title="Paired Devices">
      <p>
        Are you sure you want to remove {nameOf(phone)} [{phone.guid}]?
      </p>
      <div class="keyRow">
        <button class="bttn" {...touch(cancel)}>
          Cancel
        </button>
        <button class="bttn" {...touch(() => settingsCtrl.deletePairedDevice())}>
          Confirm
        </button>
      </div>
    </PopUp>
  )
}

/** Gives a phone a name that only this one shows. */
export function Nickname() {
  const { RootState, settingsCtrl } = useServices()
  // One message serves both cases: it is drawn as a refusal if the nickname was turned down, and
  // as plain text otherwise.
  const { editMessage, isNicknameRefused } = settingsCtrl
  // Starts empty on each opening, even for a phone that has a custom name. The text reaches the
  // controller only on Confirm, without the phone, which was given to editPairedDevice when Edit
  // was touched; Cancel just drops it.
  const [nickname, setNickname] = useState('')
  return (
    <SettingsPage icon="img/frame/edit.svg" title="Edit Device">
      {isNicknameRefused ? <Refusal>{editMessage}</Refusal> : <p>{editMessage}</p>}
      <form>
        <label class="row">
          Desired Nickname:
          <input
            autocomplete="off"
            placeholder="My Device"
            value={nickname}
            onInput={event => setNickname(event.currentTarget.value)}
          />
        </label>
        <div class="keyRow">
          <button class="bttn activeBttn" {...touch(() => settingsCtrl.editSavedDeviceNickname(nickname))}>
            Confirm
          </button>
          <button class="bttn" {...touch(() => RootState.changeScreen('pairedDevices', 'footer'))}>
            Cancel
          </button>
        </div>
      </form>
    </SettingsPage>
  )
}

export function PairedPhonesHelp() {
  // Back leads to the network settings and not to the list of phones.
  const { RootState } = useServices()
  return (
    <HelpOverlay title="Paired Devices" onBack={() => RootState.changeScreen('networkSettings', 'footer')}>
      <HelpTopic title="This Device">The phone that you hold has its name in blue.</HelpTopic>
      <HelpTopic title="Other Devices">
        Touch a phone to give it a nickname, which only you see, or to remove it. A phone that was removed can pair
        again with the module's PIN.
      </HelpTopic>
    </HelpOverlay>
  )
}
