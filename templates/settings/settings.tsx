/*
 * Builds the main settings screen from three boxes: settings of the coach, versions, and a list of
 * further pages. Each box reads the services itself, so Settings passes nothing down. Rows either
 * call a controller directly or change the screen through RootState. Some rows depend on the
 * equipment: the temperature units on battery, manufacturer and climate, the two network rows on
 * the module type.
 */
import { gestures, touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { ScreenName } from '../../app/core/navSvc'
import type { Services } from '../../app/services'
import { BoxHead } from '../parts/boxHead'
import { Choice } from '../parts/choice'
import { EntryRow } from '../parts/entryRow'
import { Icon } from '../parts/icon'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'

/** The way to every setting, and what the panel, the module and the coach are. */
export function Settings() {
  return (
    <div class="contentArea">
      <Coach />
      <Versions />
      <Pages />
    </div>
  )
}

function Coach() {
  const services = useServices()
  const { RootState, backendSvc, settingsCtrl } = services
  // The options page opens at the end of a hold on the floorplan row; no handler is given for a
  // mere touch, and the list of pages below has no row for it.
  const openOptions = () => RootState.changeScreen('options', 'footer')
  return (
    <section class="contentBox settingDkGrey">
      <BoxHead icon={`img/${backendSvc.icons.settings}`} title="Settings" />
      {showsTemperatures(services) && <TemperatureUnits />}
      {RootState.moduleType === 'vardane' && (
        <EntryRow
          icon="img/connection/wifi.svg"
          label="Network Connection"
          value={settingsCtrl.moduleNetwork()}
          {...touch(() => settingsCtrl.openNetworkList())}
        />
      )}
      <div class="row" {...gestures({ holdEnd: openOptions })}>
        Floorplan
        <span>{markup(settingsCtrl.floorplanDisplay())}</span>
      </div>
    </section>
  )
}

/** Some batteries tell their temperature, and some coaches have a climate that does. */
function showsTemperatures({ RootState, backendSvc, hvacSvc, powerSvc }: Services): boolean {
  // Without a dcPower or a batterySystem this becomes an empty text, which is not in the list
  // below, so the answer then rests on the climate alone.
  const battery = powerSvc.power.dcPower?.batterySystem ?? ''
  // Either half of the result is enough. A 'volta' battery in a 'Dalwyn' coach fails the first
  // half, yet the units still show if the climate type is not 'basic' and the hvac view is on.
  const hasWarmBattery = ['calmetra', 'volta', 'goPowerShunt'].includes(battery)
  return (
    (hasWarmBattery && RootState.coach.manufacturer !== 'Dalwyn') ||
    (hvacSvc.overAllHvacType !== 'basic' && backendSvc.views.hvac)
  )
}

/**
 * changeTempUnits is not told which unit was picked, so it is called only when the pick differs
 * from the current one. With 'Celsius' set, touching °C does nothing and touching °F makes the
 * call.
 */
function TemperatureUnits() {
  const { hvacSvc } = useServices()
  return (
    <div class="row">
      Temperature Units
      <Choice
        options={[
          ['Fahrenheit', '°F'],
          ['Celsius', '°C'],
        ]}
        current={hvacSvc.tempUnits}
        choose={unit => unit !== hvacSvc.tempUnits && hvacSvc.changeTempUnits()}
      />
    </div>
  )
}

function Versions() {
  const { RootState, SocketSvc, backendSvc, bleSocketSvc, settingsCtrl, sideBarCtrl } = useServices()
  // Read once, because the value serves both as the condition and as the text of its row: an empty
  // or absent version puts no row into the list. The dev mode row is left out in the same way in
  // production. In the module name only the first 'Vardane' is shortened, so 'Vardane 12' reads
  // 'VARD 12'.
  const hardware = SocketSvc.getHardwareVersion()
  return (
    <section class="contentBox settingDkGrey">
      <BoxHead icon="img/connection/module.svg" title="System Versions" />
      <Readings
        of={[
          ['App:', settingsCtrl.appVersion()],
          ['Module Firmware:', <Firmware />],
          hardware && ['Module Hardware:', hardware],
          ['Config:', RootState.configVersion],
          !RootState.production && ['Dev Mode:', backendSvc.devMode ? 'ON' : 'OFF'],
          ['Module Name:', bleSocketSvc.BLEName?.replace('Vardane', 'VARD')],
        ]}
      />
      <div class="keyRow">
        <button class="bttn settingLtGrey" {...touch(() => sideBarCtrl.setWarnings('Disconnect'))}>
          Unpair
        </button>
        <button class="bttn settingLtGrey" {...touch(() => settingsCtrl.downloadUpdate())}>
          Update Config
        </button>
      </div>
    </section>
  )
}

/** The versions of the module; a touch on old ones tells what to do. */
function Firmware() {
  const { RootState, bleSocketSvc } = useServices()
  // Firmware that is up to date is plain text, so there is nothing to touch; only the outdated
  // case goes on to the button.
  if (!bleSocketSvc.fwIsOutOfDate) return <>{RootState.serverVersion}</>
  const showFirmwarePage = () => {
    // The flag is raised before the check is called, so that whatever runs in the call already
    // finds it set.
    bleSocketSvc.fwOutOfDateWarning = true
    bleSocketSvc.checkConnectionsForFwPage()
  }
  return (
    <button class="jumpToPage warning" {...touch(showFirmwarePage)}>
      {RootState.serverVersion} <Icon path="img/frame/forward.svg" />
    </button>
  )
}

function Pages() {
  const { RootState, navCtrl } = useServices()
  // Returns the touch handlers for a row to spread, and changes no screen by itself; the change
  // waits for the touch. The ScreenName type keeps a misspelt screen from compiling.
  const open = (screen: ScreenName) => touch(() => RootState.changeScreen(screen, 'footer'))
  return (
    <section class="contentBox settingDkGrey">
      <EntryRow icon="img/frame/help.svg" label="Help" {...touch(() => navCtrl.toggleHelp())} />
      <EntryRow icon="img/vardane/phone.svg" label="Support" {...open('techSupportEmail')} />
      <EntryRow icon="img/diagnostics/info.svg" label="Diagnostics" {...open('diagnostics')} />
      {RootState.moduleType === 'vardane' && (
        <EntryRow icon="img/connection/ethernet.svg" label="Network Settings" {...open('networkSettings')} />
      )}
      <EntryRow icon="img/vardane/homePage.svg" label="Custom Settings" {...open('personalizePage')} />
      <EntryRow icon="img/vardane/messages.svg" label="Notifications" {...open('notificationSettings')} />
      <EntryRow icon="img/connection/module.svg" label="Advanced Settings" {...open('advSettings')} />
    </section>
  )
}
