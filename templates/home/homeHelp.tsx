/*
 * Explains the home screen, with topics that follow what the coach has. While the home screen is
 * being customized, another set of topics replaces them, and going back then ends the customizing
 * as well.
 */
import { hasGenerator } from '../../app/state/homeScreen'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'

export function HomeHelp() {
  const services = useServices()
  const { contentAreaObj, customizeHome, views } = services.backendSvc
  // Decided before any topic is worked out: the two helps share no topics, and only the
  // customizing one has its own way back.
  if (customizeHome) return <CustomHomeHelp />
  const { acSettings, dcSettings, power, powerPage } = views
  // One of the five is enough for the topic, so a coach with a generator and none of the four
  // views still gets it.
  const hasPower = power || powerPage || acSettings || dcSettings || hasGenerator(services)
  // Both must hold: the widget's entry is present, and HomeCtrl agrees that there is a solar
  // charger box.
  const hasSolar = contentAreaObj.solarChargerDiv.present && services.HomeCtrl.isSolarChargerDiv()
  return (
    <HelpOverlay title="Home Screen">
      <HelpTopic title="Lights">
        "OFF" turns the lights inside the coach off and keeps their state, "ON" brings it back. Below are your favorite
        lights, which you choose on the lights screen.
      </HelpTopic>
      {views.shades && (
        <HelpTopic title="Shades">
          The shade master moves all shades at once. "Shades" opens the page where each of them has its own keys.
        </HelpTopic>
      )}
      {views.hvac && (
        <HelpTopic title="HVAC">
          Choose a zone to see what it is set to, and change that with "-" and "+". The arrow beside the title opens its
          other settings.
        </HelpTopic>
      )}
      {services.tankSvc.tanksExist && (
        <HelpTopic title="Tanks">
          How full the tanks are. Below are the keys that pump and heat the water, if the coach has any.
        </HelpTopic>
      )}
      {hasPower && (
        <HelpTopic title="Power">
          How full the batteries are, and where the power comes from. Each line with an arrow opens a page that tells
          more.
        </HelpTopic>
      )}
      {hasSolar && (
        <HelpTopic title="Solar Charger">
          What the panels give, and what the charger makes of it. Of several chargers, choose the one to see. "All"
          opens its page.
        </HelpTopic>
      )}
    </HelpOverlay>
  )
}

function CustomHomeHelp() {
  const { RootState, backendSvc } = useServices()
  // Takes the place of the overlay's usual way back. It leaves the customizing first and then
  // opens the settings, not the home screen.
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
