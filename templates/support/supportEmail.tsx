import { touch } from '../../app/core/gestures'
import { CheckBox } from '../parts/checkBox'
import { EntryRow } from '../parts/entryRow'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/** The way to support: by mail, by telephone, or by letting them see what the panel does. */
export function SupportEmail() {
  const { RootState, bleSocketSvc, build, emailCtrl, sideBarCtrl } = useServices()
  const { info, sending } = emailCtrl
  return (
    <SettingsPage icon="img/vardane/phone.svg" title="Tech Support Request">
      <EntryRow label="Phone:" value={build.supportTelephone} {...touch(() => bleSocketSvc.callSupport())} />
      {RootState.production && <EntryRow label="Remote Help" {...touch(() => sideBarCtrl.remoteConnection())} />}
      <form>
        <Field name="name" label="Your Name:" placeholder="Enter Name" />
        <Field name="phoneNumber" label="Phone Number:" placeholder="Enter Phone Number" inputMode="numeric" />
        <p>Please enter a short description of the issue.</p>
        <textarea
          rows={5}
          aria-label="Description"
          placeholder="Enter description"
          value={info.description}
          onInput={event => {
            info.description = event.currentTarget.value
          }}
        />
        {!RootState.production && <MailAppSwitch />}
        <div class="keyRow">
          <button class="bttn activeBttn" aria-disabled={sending} {...touch(() => emailCtrl.sendEmail())}>
            {sending ? 'Sending...' : 'Submit'}
          </button>
          <button class="bttn" {...touch(() => RootState.changeScreen('home', 'footer'))}>
            Cancel
          </button>
        </div>
      </form>
    </SettingsPage>
  )
}

interface TextField {
  name: 'name' | 'phoneNumber'
  label: string
  placeholder: string
  inputMode?: 'numeric'
}

function Field({ name, label, ...input }: TextField) {
  const { info } = useServices().emailCtrl
  return (
    <div class="row">
      {label}
      <input
        {...input}
        autocomplete="off"
        aria-label={label}
        value={info[name]}
        onInput={event => {
          info[name] = event.currentTarget.value
        }}
      />
    </div>
  )
}

/** Lets a panel that is not in production try the mail relay. */
function MailAppSwitch() {
  const { info } = useServices().emailCtrl
  const toggle = () => {
    info.useNativeEmailClient = !info.useNativeEmailClient
  }
  return (
    <div class="row">
      Send using native email client?
      <CheckBox label="Send using native email client?" isOn={info.useNativeEmailClient} flip={toggle} />
    </div>
  )
}
