/*
 * Holds the help for the seating page: what the star of a seat does and how its direction keys are
 * used.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'

export function SeatingHelp() {
  return (
    <HelpOverlay title="Seating">
      <HelpTopic title="Favorite">
        Touch the star of a seat to have its keys on the home screen. A second touch takes them away.
      </HelpTopic>
      <HelpTopic title="Controls">Tap a direction to move the seat. Not every seat moves in every direction.</HelpTopic>
    </HelpOverlay>
  )
}
