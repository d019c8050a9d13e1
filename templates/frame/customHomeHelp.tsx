/*
 * Explains the keys used while the home screen is customised, and gives the overlay a way back of
 * its own in `leave`.
 */
import { useServices } from '../useServices'
import { HelpOverlay, HelpTopic } from './helpOverlay'

/** The help of the home screen while it is being customised. */
export function CustomHomeHelp() {
  const { RootState, backendSvc } = useServices()
  // Handed to the overlay as `onBack`. It calls `leaveCustomHome` before it asks for the settings
  // screen, so customising is dealt with first.
  const leave = () => {
    backendSvc.leaveCustomHome()
    RootState.changeScreen('settings', 'footer')
  }
  return (
    <HelpOverlay title="Home Screen" onBack={leave}>
      <HelpTopic title="Select Widgets">Tick the widgets that the home screen is to show.</HelpTopic>
      <HelpTopic title="Reorder Widgets">The arrows of a widget move it up and down.</HelpTopic>
      <HelpTopic title="Save & Exit">Keeps your choice and returns to the home screen.</HelpTopic>
      <HelpTopic title="Default">Chooses every widget again, in the first order.</HelpTopic>
    </HelpOverlay>
  )
}
