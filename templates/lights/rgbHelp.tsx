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
