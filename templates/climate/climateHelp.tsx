import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'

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
