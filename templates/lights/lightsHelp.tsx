/*
 * Shows the help for the lights page as a list of fixed topics, ending with a way to the RGB page
 * where there is one.
 */
import { EntryRow } from '../parts/entryRow'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'

export function LightsHelp() {
  // Serves as both condition and target: without a screen name the row is left out, so it has no
  // chance to lead nowhere.
  const { rgbScreen } = useServices().lightControl
  return (
    <HelpOverlay title="Lights">
      <HelpTopic title="Light Favorites">
        Touch the star, then the lights that the home screen is to show. The choice belongs to this device and can be
        reset in the custom settings.
      </HelpTopic>
      <HelpTopic title="Room Light Master">
        "OFF" turns the lights off and keeps their state, "ON" brings it back. Hold "ON" to turn on every light of the
        master.
      </HelpTopic>
      <HelpTopic title="Dimming Light">Hold to dim up or down, tap to switch.</HelpTopic>
      <HelpTopic title="Non-Dimming Light">Tap to switch.</HelpTopic>
      {rgbScreen && <EntryRow label="RGB" to={rgbScreen} />}
    </HelpOverlay>
  )
}
