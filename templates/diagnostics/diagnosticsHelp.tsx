/*
 * Help text on the diagnostic tools, laid out in a help overlay: two topics are always listed, and
 * the Aqua-Hot one joins them when the `diagnosticsPage` entry of `views` is truthy.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'

export function DiagnosticsHelp() {
  const { backendSvc } = useServices()
  return (
    <HelpOverlay title="Diagnostic Tools">
      <HelpTopic title="Circuit Status">Shows which outputs of the coach's controllers are on.</HelpTopic>
      <HelpTopic title="Device List">Lists the devices that have been heard in the coach.</HelpTopic>
      {backendSvc.views.diagnosticsPage && (
        <HelpTopic title="Aqua-Hot Diagnostics">
          The Aqua-Hot diagnostic page relays information about the state of the Aqua-Hot system.
        </HelpTopic>
      )}
    </HelpOverlay>
  )
}
