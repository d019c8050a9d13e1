/*
 * Shows a fixed help overlay with two topics, one on the yellow condition messages and one on the
 * lock icon; it reads no state from the services.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'

export function ExteriorHelp() {
  return (
    <HelpOverlay title="Coach Controls" closes="exterior">
      <HelpTopic title="Warning Message">
        Certain conditions that may need to be met will be displayed in yellow in order to operate coach controls.
      </HelpTopic>
      <HelpTopic title="Locked Controls">
        When locked, coach controls will display a lock icon and cannot be operated until a specified condition is met.
      </HelpTopic>
    </HelpOverlay>
  )
}
