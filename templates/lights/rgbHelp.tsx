/*
 * Holds two help overlays: one for zones made of named colours and strips, the other for zones on
 * the module's controller. Both fit their topics to the coach: the first explains the show only if
 * lightSvc reports a show button, and the second picks its words by the screen that is open.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'

export function RgbHelp() {
  const { lightSvc } = useServices()
  return (
    <HelpOverlay title="RGB Lights">
      <HelpTopic title="Color Select">Touch a color to give it to the whole zone.</HelpTopic>
      {lightSvc.rgbHasShowButton && (
        <HelpTopic title="Show">Starts a show that changes the colors by itself.</HelpTopic>
      )}
      <HelpTopic title="Power">Switches the zone or one of its strips.</HelpTopic>
    </HelpOverlay>
  )
}

/** Of the zones on the module's own controller, in either of its versions. */
export function ModuleRgbHelp() {
  // The screen's name alone tells the versions apart. Any name but "p8rgbv1" gets the wording of
  // the second version, with "Show Mode", "Speed Slider" and the topic on the zone's power key, so
  // this string has to stay the same as the name that navSvc uses.
  const isFirst = useServices().navSvc.currentScreen === 'p8rgbv1'
  return (
    <HelpOverlay title="RGB Lights">
      <HelpTopic title={isFirst ? 'Mode' : 'Show Mode'}>
        The show goes through the colors by itself, with the transition and {isFirst ? 'frequency' : 'speed'} that you
        set.{isFirst && ' In cycle mode you choose a color by hand.'}
      </HelpTopic>
      {!isFirst && (
        <HelpTopic title="Zone Power Button">
          The large key over the colors turns on every strip of the zone, or off those that are on.
        </HelpTopic>
      )}
      <HelpTopic title="Strip Power Buttons">Tap to switch a strip. Hold to dim it, if it can be dimmed.</HelpTopic>
      <HelpTopic title="Transition">How one color of the show changes into the next.</HelpTopic>
      <HelpTopic title={isFirst ? 'Frequency' : 'Speed Slider'}>How long a color of the show lasts.</HelpTopic>
      <HelpTopic title="Color Sliders">
        Choose one of the named colors, or make your own: "RGB" is the color itself, "Saturation" and "Brightness" make
        it darker or lighter.
      </HelpTopic>
    </HelpOverlay>
  )
}
