/*
 * Builds the vent fan help from what the coach's fans can do, so that no topic explains a key that
 * is absent. The power topic is unconditional, while hasLids brings in the lid and rain topics and
 * hasTimer the timer topic. Both flags are read from the service's overView at each render.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'

export function FansHelp() {
  const { hasLids, hasTimer } = useServices().ventFanSvc.overView
  return (
    <HelpOverlay title="Vent Fan">
      <HelpTopic title="Fan Power">Touch the fan to switch it on or off. While it is on it turns and is lit.</HelpTopic>
      {hasLids && (
        <>
          <HelpTopic title="Fan Lid Up">Touch to open the lid all the way.</HelpTopic>
          <HelpTopic title="Fan Lid Down">Touch to close the lid all the way.</HelpTopic>
          <HelpTopic title="Fan Rain Sensor">
            When it rains, the fan stops and its lid closes. Hold the key that opens the lid to open it all the same.
          </HelpTopic>
        </>
      )}
      {hasTimer && (
        <HelpTopic title="Timer">
          Each touch adds or takes 5 minutes. When none are left, the lid closes and the fan stops.
        </HelpTopic>
      )}
    </HelpOverlay>
  )
}
