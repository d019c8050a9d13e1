/*
 * Shows the help text for the message center as a single topic; it holds no state.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'

export function MessageCenterHelp() {
  return (
    <HelpOverlay title="Message Center">
      <HelpTopic title="Overview">
        The message center shows the errors that the app detects. Touch one to read what is the matter and what you can
        do.
      </HelpTopic>
    </HelpOverlay>
  )
}
