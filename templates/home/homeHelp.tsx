import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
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
      {backendSvc.views.hvac && (
        <HelpTopic title="HVAC">
          Choose a zone to see what it is set to, and change that with "-" and "+". The arrow beside the title opens its
          other settings.
        </HelpTopic>
      )}
    </HelpOverlay>
  )
}

function CustomHomeHelp() {
  const { RootState, backendSvc } = useServices()
  const leave = () => {
    backendSvc.leaveCustomHome()
    RootState.changeScreen('settings', 'footer')
  }
  return (
    <HelpOverlay title="Home Screen" onBack={leave}>
      <HelpTopic title="Select Widgets">Tick the widgets that the home screen is to show.</HelpTopic>
      <HelpTopic title="Reorder Widgets">The arrows of a widget move it up and down.</HelpTopic>
      <HelpTopic title="Save & Exit">Keeps your choice and returns to the home screen.</HelpTopic>
      <HelpTopic title="Default">Selects every widget and puts them back in their original order.</HelpTopic>
    </HelpOverlay>
  )
}
