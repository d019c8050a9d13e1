/*
 * Shows and edits the module's Ethernet settings, which live in the settings controller and not in
 * the components. Inputs and check boxes send each change there as a patch of one field, and the
 * controller is asked which fields are stale so that their labels can stand out. Saving runs
 * through one state value that drives both the notices over the page and the refusal inside the
 * form. A warning covers the page when the navigation service reports that unsaved changes would
 * be lost.
 */
import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import { CheckBox } from '../parts/checkBox'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { PopUp } from '../parts/popUp'
import { Refusal } from '../parts/refusal'
import { useServices } from '../useServices'
import { LocalOnly } from './localOnly'

/**
 * Keyed by the states of a save that get a pop-up. The state "refused" is left out on purpose of
 * the lookup: the form reports it beside the fields, so the page must test for it before it reads
 * a notice.
 */
const notices = {
  saving: 'Saving Ethernet Settings...',
  saved: 'Successfully saved Ethernet settings.',
  failed: 'Failed to save Ethernet settings.',
}

/** The settings of the module's Ethernet port. */
export function Ethernet() {
  const { navSvc, settingsCtrl } = useServices()
  const { savingEthernetSettings: state } = settingsCtrl
  return (
    <>
      <LocalOnly
        icon="img/connection/ethernet.svg"
        title="Ethernet Setup"
        subject="Ethernet"
        settings="Ethernet settings"
        close={() => settingsCtrl.setShowEthernetSettings(false)}
      >
        <div class="row">
          {settingsCtrl.ethernetStatus}
          <button class="bttn jumpToPage" {...touch(() => settingsCtrl.checkEthernetStatus())}>
            Test Connection
          </button>
        </div>
        <Form />
      </LocalOnly>
      {state && state !== 'refused' && <PopUp name="Ethernet Settings">{notices[state]}</PopUp>}
      {navSvc.staleDataWarning && <LeaveWarning />}
    </>
  )
}

function Form() {
  const { navSvc, settingsCtrl } = useServices()
  const { ethernetData: data, ethernetReadFailed, savingEthernetSettings } = settingsCtrl
  // A failed read matters only while there is no data; if settings are already there, the form
  // stays with them. Trying again makes the same controller call that opening the page from the
  // network settings makes.
  if (ethernetReadFailed && !data) {
    return (
      <>
        <Refusal>The module did not tell its settings.</Refusal>
        <button class="bttn" {...touch(() => settingsCtrl.setShowEthernetSettings(true))}>
          Try Again
        </button>
      </>
    )
  }
  // No data and no failure means that the answer is still awaited. Past this point the data is
  // present, so the form can read it directly.
  if (!data) return <p>Reading settings...</p>
  return (
    <form>
      <Line label="MAC Address:">
        <span>{data.macAddress}</span>
      </Line>
      <Address label="IP Address:" field="staticIpAddress" dynamic={data.dynamicIpAddress} />
      <Address label="IP Gateway:" field="staticGateway" dynamic={data.dynamicGateway} />
      <Address label="Subnet Mask:" field="staticSubnetMask" dynamic={data.dynamicSubnetMask} />
      <Option label="Prefer Ethernet:" field="preferEthernet" />
      <Option label="DHCP:" field="dhcp" />
      <Refusal>
        {savingEthernetSettings === 'refused' && 'An address has four numbers from 0 to 255, such as 192.168.1.50.'}
      </Refusal>
      <div class="keyRow">
        <button
          class={navSvc.staleDataExists ? 'bttn activeBttn' : 'bttn'}
          {...touch(() => settingsCtrl.saveEthernetSettings())}
        >
          Save
        </button>
        <button class="bttn" {...touch(() => settingsCtrl.setShowEthernetSettings(false))}>
          Cancel
        </button>
      </div>
    </form>
  )
}

/**
 * Derived from the parameter of isStale, so the names that a line accepts follow the controller
 * without a second list to maintain.
 */
type Field = Parameters<ReturnType<typeof useServices>['settingsCtrl']['isStale']>[0]

/** A line whose label tells whether its value is saved. */
function Line({ label, field, children }: { label: string; field?: Field; children: ComponentChildren }) {
  // A line without a field, such as the MAC address, cannot be edited here and so keeps the quiet
  // label.
  const { settingsCtrl } = useServices()
  return (
    <div class="row">
      <span class={field && settingsCtrl.isStale(field) ? 'caution' : 'quiet'}>{label}</span>
      {children}
    </div>
  )
}

interface AddressField {
  label: string
  field: 'staticIpAddress' | 'staticGateway' | 'staticSubnetMask'
  /** What the port got by DHCP. */
  dynamic: string
}

function Address({ label, field, dynamic }: AddressField) {
  const { settingsCtrl } = useServices()
  // The DHCP value as edited, saved or not, decides what is drawn: switching the box on replaces
  // the three inputs by the dynamic addresses at once, and switching it off brings the inputs back
  // with the static ones. The static and dynamic values are separate fields, so showing one does
  // not overwrite the other.
  const { ethernetData: data } = settingsCtrl
  return (
    <Line label={label} field={field}>
      {data?.dhcp ? (
        <span>{dynamic}</span>
      ) : (
        <input
          inputMode="tel"
          aria-label={settingsCtrl.isStale(field) ? `${label} not saved` : label}
          autocomplete="off"
          value={data?.[field]}
          onInput={event => settingsCtrl.editEthernet({ [field]: event.currentTarget.value })}
        />
      )}
    </Line>
  )
}

function Option({ label, field }: { label: string; field: 'preferEthernet' | 'dhcp' }) {
  const { settingsCtrl } = useServices()
  // The comparison turns missing data into false, so the box always gets a real boolean and its
  // flip sends the opposite of what is shown.
  const isOn = settingsCtrl.ethernetData?.[field] === true
  return (
    <Line label={label} field={field}>
      <CheckBox
        label={settingsCtrl.isStale(field) ? `${label} not saved` : label}
        isOn={isOn}
        flip={() => settingsCtrl.editEthernet({ [field]: !isOn })}
      />
    </Line>
  )
}

function LeaveWarning() {
  // Both buttons call the same method; the argument tells whether to leave (true) or to stay on
  // the page (false).
  const { settingsCtrl } = useServices()
  return (
    <PopUp title="Warning!">
      <p>You have unsaved changes, are you sure you wish to leave?</p>
      <p>If you leave all changes will be discarded.</p>
      <div class="keyRow">
        <button class="bttn" {...touch(() => settingsCtrl.clearWarningsAndExit(false))}>
          Cancel
        </button>
        <button class="bttn" {...touch(() => settingsCtrl.clearWarningsAndExit(true))}>
          Leave
        </button>
      </div>
    </PopUp>
  )
}

export function EthernetHelp() {
  const { RootState } = useServices()
  return (
    <HelpOverlay title="Ethernet Setup" onBack={() => RootState.changeScreen('networkSettings', 'footer')}>
      <HelpTopic title="Test Connection">Has the module test its Ethernet port, and tells what it has found.</HelpTopic>
      <HelpTopic title="MAC Address">The number by which a router knows the module.</HelpTopic>
      <HelpTopic title="IP Address, IP Gateway and Subnet Mask">
        The place of the module in your network. You can type them while DHCP is off.
      </HelpTopic>
      <HelpTopic title="Prefer Ethernet">
        Has the module use its cable instead of Wi-Fi to connect to the cloud.
      </HelpTopic>
      <HelpTopic title="DHCP">Lets your router give the module its addresses. Most networks work that way.</HelpTopic>
      <HelpTopic title="Save and Cancel">
        Nothing changes before you save. A yellow name marks a value that is not saved.
      </HelpTopic>
    </HelpOverlay>
  )
}
