/*
 * Draws the page that sets the Truma AquaGo water heater, and the help text for it. The page gives
 * its controller and its mode keys to HeaterPage, which adds the set point and the CANCEL and SAVE
 * keys. A touched mode goes straight to the controller; SAVE then calls that controller's save and
 * closes.
 */
import { Choice } from '../parts/choice'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'
import { HeaterPage } from './heaterPage'

export function AquaGo() {
  const { RootState, aquaGoCtrl } = useServices()
  // While this is Unknown or Off, the note below is not empty, so HeaterPage shows it in place of
  // the set point.
  const mode = aquaGoCtrl.selectedOperatingMode
  const modes: [string, string][] = [
    ['Off', 'OFF'],
    ['Eco', 'ECO'],
    ['Comfort', 'COMFORT'],
  ]
  if (aquaGoCtrl.hasAntiFreeze) modes.push(['Anti-Freeze', 'ANTI-FREEZE'])
  return (
    <HeaterPage
      ctrl={aquaGoCtrl}
      close={() => RootState.changeScreen('home', 'footer')}
      note={['Unknown', 'Off'].includes(mode) ? 'Select a Truma AquaGo<br>Mode to display the Temp.' : ''}
    >
      <Choice options={modes} current={mode} choose={mode => aquaGoCtrl.updateSelectedOperatingMode(mode)} />
    </HeaterPage>
  )
}

export function AquaGoHelp() {
  return (
    <HelpOverlay title="Truma AquaGo">
      <HelpTopic title="Overview">
        Eco - Energy saving mode. Appliance temperature is kept above 41°F to prevent freezing.
        <br />
        Comfort - This mode provides rapid availability of hot water. Appliance temperature is kept above 102°F.
        <br />
        Anti-Freeze - Preventions freezing by using 12 VDC electricity.
      </HelpTopic>
      <HelpTopic title="Errors">
        When the controller screen is active or disconnected you will not be able to change the mode and temperature.
        <br />
        Additional errors will not disable controls from the app.
      </HelpTopic>
    </HelpOverlay>
  )
}
