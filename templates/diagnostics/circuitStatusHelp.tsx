/*
 * Explains in fixed text how to read the list of outputs: the number before a name, and the colour
 * of the dot.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'

export function CircuitStatusHelp() {
  return (
    <HelpOverlay title="Circuit Status">
      <HelpTopic title="Overview">The outputs of the coach's controllers, and what each of them feeds.</HelpTopic>
      <HelpTopic title="Circuit Instance">The number before a name is that of the output on its controller.</HelpTopic>
      <HelpTopic title="On/Off">A black dot means off, a green one on.</HelpTopic>
    </HelpOverlay>
  )
}
