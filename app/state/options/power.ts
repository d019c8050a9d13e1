/*
 * Carries reported power options over into the services: energy management, solar chargers, the
 * generator and its start. Most functions write the report's state, hide or data[2] to powerSvc,
 * its power record or RootState. showPowerPart sorts by the system's name and hands on to
 * showGeneratorStart or showGenerator; the latter also serves an option that has no systems.
 * processEmsLoadDynamicName must run as a method of BackendSvc, since it reads this.services.
 */
import type { Power } from '../../../classes/Power/Power'
import { fieldOf } from '../../../common/records'
import { START_QUESTION } from '../../devices/power/generator'
import type { Services } from '../../services'
import type { BackendSvc } from '../backendSvc'
import type { Report } from '../variables'
import { type SystemOption, systemsOf } from './SystemOption'

export function addOnan({ powerSvc }: Services, _: SystemOption, { state }: Report): void {
  // Once powerSvc.onan is set, further reports change nothing, and switching the option off
  // removes nothing.
  if (state && !powerSvc.onan) powerSvc.populateOnanFaults()
}

/** How many solar chargers there are, and of which makes. */
export function chooseSolarControls({ RootState, powerSvc }: Services, option: SystemOption, { data }: Report): void {
  const circuit = RootState.circuits[option.refName]
  if (circuit) circuit.canState = data[2]
  // The value is an index: 2 picks the third entry of controls. A value without an entry keeps the
  // present array.
  const controls = option.controls?.[data[2]]
  if (controls) powerSvc.solarControlArray = controls
}

export function setPowerFlag({ powerSvc }: Services, { refName }: SystemOption, { state }: Report): void {
  // The other flag is stored the other way round: an option that is on sets hideGoPower to false.
  if (/emsoverride/i.test(refName)) powerSvc.emsOverride = state
  else powerSvc.hideGoPower = !state
}

/**
 * Three records hold this one fact and must change together; hideGen is its opposite, and acPower
 * or its generator may be absent.
 */
export function showGenerator({ RootState, powerSvc }: Services, shown: boolean): void {
  const { power } = powerSvc
  RootState.hasGenerator = shown
  power.genExist = shown
  if (power.acPower?.generator) power.acPower.generator.hideGen = !shown
}

/** Shows what the power pages have, by its name. */
export function showPowerPart(services: Services, system: string, { state, hide }: Report): void {
  const { backendSvc, powerSvc } = services
  const { power } = powerSvc
  const name = system.toLowerCase()
  const has = (word: string) => name.includes(word)
  // The order matters where a name holds several of these words. "genStatus" passes the first four
  // tests and, as it holds "stat", sets only expandedGenStatus; "genFault" stops at the fault
  // test.
  if (has('ags') || has('aes')) {
    showGeneratorStart(power, name, state)
  } else if (has('hvactriggers')) {
    power.hasHvacTriggers = state
  } else if (has('inverterpowerbutton')) {
    powerSvc.inverterPowerButton = state
  } else if (has('fault')) {
    backendSvc.genFaultOptOff = hide
    // Hiding also clears the fault status, while showing leaves it as it is.
    if (hide) powerSvc.genFaultStatus = false
  } else if (!has('stat')) {
    showGenerator(services, state)
  } else if (power.acPower) {
    power.acPower.expandedGenStatus = state
  }
}

/** The automatic start of the generator ("ags"), and that with the engine ("aes"). */
function showGeneratorStart(power: Power, system: string, shown: boolean): void {
  const ags = power.acPower?.ags
  if (system.includes('ags')) {
    power.hasAgs = shown
    if (ags) ags.agsExists = shown
  }
  // Not an else: a name with both words sets both flags. hasAes is kept on ags alone, so without
  // ags it is dropped.
  if (system.includes('aes') && ags) ags.hasAes = shown
}

/** What the panel asks before it starts the generator, by the value of the option. */
export function chooseStartQuestion({ powerSvc }: Services, _: string, { data }: Report, option: SystemOption): void {
  // The value picks a system, whose name is in turn the field of the option that holds the text.
  // With systems "a" and "b", value 1 reads option.b; a missing or empty text gives
  // START_QUESTION.
  const name = systemsOf(option)[data[2]]
  powerSvc.genConfirmationMessage = String((name && fieldOf(option, name)) || START_QUESTION)
  if (name) option.hide = false
}

export const emsLoadNames = {
  /** Names loads of the energy management after the room that they serve: "{{room}} heater". */
  processEmsLoadDynamicName(this: BackendSvc): void {
    const { RootState, hvacSvc, powerSvc } = this.services
    for (const load of powerSvc.emsLoads) {
      const { dynamicName, targetRoom } = load
      const zone = hvacSvc.climateZones[String(targetRoom)]
      if (typeof dynamicName !== 'string' || !zone) continue
      // The name for the selected floor plan goes first: plan "X" reads the zone's field
      // "Xdisplay", and an empty one falls back to display.
      const room = fieldOf(zone, `${RootState.selectedFloorPlan}display`) || zone.display
      // The function keeps "$" in a room's name literal. dynamicName stays untouched, so the name
      // can be built again for another floor plan.
      load.dynamicNameDisplay = dynamicName.replace('{{room}}', () => String(room))
    }
  },
}
