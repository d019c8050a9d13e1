/*
 * Explains in fixed text how the arrow keys of masters and single shades answer to a tap and to a
 * hold; it reads no state.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'

export function ShadesHelp() {
  return (
    <HelpOverlay title="Shades">
      <HelpTopic title="Shade Masters">Tap an arrow to raise or lower all shades of the area.</HelpTopic>
      <HelpTopic title="Shade Buttons">
        Tap an arrow to raise or lower the shade. Most shades stop when you tap it again.
      </HelpTopic>
      <HelpTopic title="Shade Jog">
        Hold an arrow to move a shade only as long as you hold it. Not every shade can do that.
      </HelpTopic>
    </HelpOverlay>
  )
}
