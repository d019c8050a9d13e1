/*
 * Holds the help texts of the power pages. The ones for AC, DC and the Victron Cerbo look at the
 * services, so that they explain only what this coach has. The other three are fixed text. The
 * conditions here have to follow those of the pages, or the help would describe keys that are not
 * on screen.
 */
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'
import { hasAutomaticStart } from './ags'

export function AcPowerHelp() {
  const services = useServices()
  const { RootState, backendSvc, dgnSvc, powerSvc } = services
  const { ags, generator } = powerSvc.power.acPower ?? {}
  const { victronAgsOpt } = RootState.circuits
  // hideGen overrides both flags, even the forced one, and takes the topics on hours, start and
  // stop with it.
  const hasGenerator = (RootState.forceGenerator || RootState.hasGenerator) && !generator?.hideGen
  const startsByItself = hasAutomaticStart(services)
  // The rules for automatic start are explained unless the coach has a victronAgs circuit and its
  // option is switched on. Without that circuit the option is not considered; with it, an option
  // that is absent or off still leaves the rules in.
  const hasRules = startsByItself && (!dgnSvc.checkCircuit('victronAgs') || !victronAgsOpt?.state)
  // The configured name is used in the heading and in the text, so that the help says the same as
  // the page. Only a missing name becomes "AGS".
  const name = ags?.name ?? 'AGS'
  // The conditions build on each other: the trigger topic needs the rules and also a system
  // without hasAes, while quiet time needs just the rules. The topic on energy management needs
  // its page to be configured and not disabled.
  return (
    <HelpOverlay title="AC Power">
      <HelpTopic title="Breaker Size">
        How much the coach may take from shore. On a service of 50 A with two phases this is found out by itself. On one
        of 30 A, most coaches let you choose the size: touch it to go on to the next one.
      </HelpTopic>
      {hasGenerator && (
        <>
          {RootState.showGenHours && (
            <HelpTopic title="Generator Hours">The hours that the generator has run.</HelpTopic>
          )}
          <HelpTopic title="Generator Start">
            Touch "START" and confirm that the generator is to start. In some coaches you have to hold the key.
          </HelpTopic>
          <HelpTopic title="Generator Stop">Touch "STOP" to stop the generator.</HelpTopic>
        </>
      )}
      {startsByItself && (
        <HelpTopic title={name}>
          Lets the coach start the generator when it needs power. Enable it only where the exhaust can get away, and
          leave it off on shore power. If you start or stop the generator by hand, it is disabled.
        </HelpTopic>
      )}
      {hasRules && !ags?.hasAes && (
        <HelpTopic title="AGS Trigger">
          {name} starts the generator only for what you have selected here: a low battery, or a climate that needs
          power.
        </HelpTopic>
      )}
      {hasRules && (
        <HelpTopic title="Quiet Time">
          During the quiet hours the generator doesn't start by itself. They are set on the panel in the coach.
        </HelpTopic>
      )}
      {backendSvc.views.emsPage && !RootState.emsDisable && (
        <HelpTopic title="EMS">
          While there is too little power for all, the energy management sheds some loads: they are off, and come back
          by themselves once there is enough.
        </HelpTopic>
      )}
    </HelpOverlay>
  )
}

export function DcPowerHelp() {
  // Only the presence of the circuit counts, not its state, so the topic on merging stays whether
  // the link is open or closed.
  const { dmMergeStatus } = useServices().RootState.circuits
  return (
    <HelpOverlay title="DC Power">
      <HelpTopic title="Battery">
        How full the batteries are: green is good, yellow is getting low, red needs charging.
      </HelpTopic>
      <HelpTopic title="Inverter/Charger">
        The inverter makes AC power from the battery, the charger fills it. Touch one of them to switch it on or off.
      </HelpTopic>
      <HelpTopic title="I/C Status">Touch this line for all that the inverter tells of itself.</HelpTopic>
      {dmMergeStatus && (
        <HelpTopic title="Merge">
          While the link is closed, one battery charges the other. While it is open, neither does.
        </HelpTopic>
      )}
    </HelpOverlay>
  )
}

export function VictronCerboHelp() {
  const { cerbo } = useServices().powerSvc
  // flatMap filters and maps in one pass: a hidden device gives an empty list, which vanishes, and
  // any other gives its name. Of three devices with the second hidden, the first and third names
  // are left, joined by a comma.
  const names = Object.values(cerbo).flatMap(device => (device?.hide ? [] : device?.name))
  return (
    <HelpOverlay title="Victron Cerbo">
      <HelpTopic title="Device Widgets">
        Each box has the readings of one device, and the way to its page: {names.join(', ')}.
      </HelpTopic>
    </HelpOverlay>
  )
}

/**
 * The range of the breaker is written into the text and not read from anywhere, so it must be
 * changed by hand if the sizes change.
 */
export function CerboInverterHelp() {
  return (
    <HelpOverlay title="Inverter">
      <HelpTopic title="DC and AC Status">
        What the inverter takes from its battery and from shore, and gives to the coach.
      </HelpTopic>
      <HelpTopic title="Inverter/Charger">Touch a key to switch the inverter or its charger on or off.</HelpTopic>
      <HelpTopic title="Shore Breaker">
        How much the inverter may take from shore. Each touch goes on to the next size, from 10 to 50 A.
      </HelpTopic>
    </HelpOverlay>
  )
}

/**
 * The sign of the current is explained as on the Lithionics help page: positive charges, negative
 * drains.
 */
export function CerboBatteryHelp() {
  return (
    <HelpOverlay title="Battery">
      <HelpTopic title="State of Charge">How full the battery is.</HelpTopic>
      <HelpTopic title="Status">
        Its voltage, and what flows: a positive current charges it, a negative one drains it.
      </HelpTopic>
    </HelpOverlay>
  )
}

export function CerboSolarHelp() {
  return (
    <HelpOverlay title="Solar">
      <HelpTopic title="Solar Status">What the panels give, and how the charger fills the battery with it.</HelpTopic>
    </HelpOverlay>
  )
}
