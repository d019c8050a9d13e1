import { CustomHomeHelp } from '../frame/customHomeHelp'
import { HelpOverlay, HelpTopic } from '../frame/helpOverlay'
import { useServices } from '../useServices'

export function HomeHelp() {
  const { backendSvc } = useServices()
  if (backendSvc.customizeHome) return <CustomHomeHelp />
  return (
    <HelpOverlay title="Home Screen">
      <HelpTopic title="Lights">
        "OFF" turns the lights inside the coach off and keeps their state, "ON" brings it back. Below are your favorite
        lights, which you choose on the lights screen.
      </HelpTopic>
    </HelpOverlay>
  )
}
