/*
 * Holds the help texts of the climate, floor heat and vent fan pages. Topics about equipment that
 * a coach may lack are shown only where the services report it, so the help matches the keys on
 * the page.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'

/**
 * The three topics after the indicators depend on "gree" being among the zone buttons. While that
 * list is undefined they are left out.
 */
export function ClimateHelp() {
  const { hvacSvc } = useServices()
  return (
    <HelpOverlay title="Climate">
      <HelpTopic title="Indicators">
        Below the set point you see which equipment runs, and whether it is shed. Only a coach with energy management
        sheds equipment.
      </HelpTopic>
      {hvacSvc.hvacButtons?.includes('gree') && (
        <>
          <HelpTopic title="Swing Fan">
            The vent of the indoor unit can swing, as long as the fan of the zone runs. "On" starts it, "off" stops it
            where it is. A closed vent opens fully first.
          </HelpTopic>
          <HelpTopic title="Dehumid">
            The unit runs its compressor, heat pump and fans as it sees fit. The speeds of the fan and the swing fan do
            nothing meanwhile.
          </HelpTopic>
          <HelpTopic title="Turbo Fan Speed">
            While only the fan runs, Turbo is the same as High. With the compressor or the heat pump on it works in auto
            and by hand.
          </HelpTopic>
        </>
      )}
    </HelpOverlay>
  )
}

/**
 * Needs no service, as its text is the same for every coach.
 */
export function FloorHeatHelp() {
  return (
    <HelpOverlay title="Floor Heat">
      <HelpTopic title="Overview">
        A floor is set to one of its levels, or off. It is heated while the temperature of its room is below that of the
        level.
      </HelpTopic>
    </HelpOverlay>
  )
}

/**
 * Lids and timer are judged from the overview of the fans and not from a single fan, so a topic
 * can appear that does not apply to each of them. The power topic is always there.
 */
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
