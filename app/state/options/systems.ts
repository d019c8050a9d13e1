/*
 * Takes the report of an option and spreads it over the services. processOpts first stores the
 * state under the option's name, stops if the option does not count for this coach, and then runs
 * the general steps, the effects chosen by name and one effect for its systems. Renaming circuits
 * and feeding zones come last.
 */
import type { Services } from '../../services'
import { chosen, counts, noteState } from '../conditions'
import { writeField } from '../fields'
import type { Report } from '../variables'
import { equipRoom } from './climate'
import { equipFans } from './fans'
import { chooseMode, feedZones } from './heaters'
import { chooseLockOut, countMachines, showAwnings } from './machinery'
import { addOnan, chooseSolarControls, setPowerFlag, showGenerator } from './power'
import { setRadio } from './radio'
import { type SystemOption, systemsOf } from './SystemOption'
import { showSystems } from './shown'
import { chooseTankSensor, renameTank, showCustomLevels } from './tanks'
import { chooseVariants } from './variants'

type Effect = (services: Services, option: SystemOption, report: Report) => void

/** What an option changes, by its own name. */
const effects: [refName: RegExp, Effect][] = [
  [/machine/i, countMachines],
  [/^(diesel|electric)$/, chooseMode],
  [/onan/i, addOnan],
  [/threeawningopt/i, showAwnings],
  [/tankoverrideopt/i, showCustomLevels],
]

/**
 * Builds a test on the option's name for the table below, whose rows may look at other fields too.
 */
const named = (words: RegExp) => (option: SystemOption) => words.test(option.refName)

/** What it does with its systems. Only the first that fits counts. */
const systemEffects: [fits: (option: SystemOption) => unknown, Effect][] = [
  [named(/fusion/i), setRadio],
  [({ system }) => system === 'tanks', chooseTankSensor],
  [named(/tanknameoption/i), renameTank],
  [named(/solarcontrolnumber/i), chooseSolarControls],
  [named(/singlegopower|multiplegopower|emsoverride/i), setPowerFlag],
  [named(/condition/i), chooseLockOut],
  [({ room }) => room, equipRoom],
  [option => 'hide' in option || 'hideDay' in option || 'hideNight' in option, showSystems],
]

export function processOpts(services: Services, option: SystemOption, report: Report): void {
  const { RootState, backendSvc } = services
  const { refName, system } = option
  const { state } = report
  // Stands before the check, so the flag in RootState follows the report even for an option that
  // does not count. Its key is in lower case: "hasGenerator" is kept as "hasgenerator".
  writeField(RootState, refName.toLowerCase(), state)
  if (!counts(services, option)) return
  noteState(services, option, state, systemsOf(option))
  if (backendSvc.dynamicEmsLoadNames) backendSvc.processEmsLoadDynamicName()
  // Only an option that is on chooses variants; switching it off does not give the numbers back
  // here.
  if (state) chooseVariants(services, systemsOf(option))
  equipFans(services, option)
  // Here all rows that fit are applied, unlike in systemEffects, where the first one ends the
  // search.
  for (const [words, apply] of effects) if (words.test(refName)) apply(services, option, report)
  const circuit = RootState.circuits[refName]
  if (circuit) circuit.state = state
  // The order of that table decides: an option named for "fusion" that also has a hide goes to
  // setRadio and not to showSystems. The generator's own option gets its turn only without a
  // system.
  if (system) systemEffects.find(([fits]) => fits(option))?.[1](services, option, report)
  else if (/^hasgenerator$/i.test(refName)) showGenerator(services, state)
  renameCircuits(services, option)
  if (option.subType === 'specialOpt') feedZones(services, option, report)
}

function renameCircuits(services: Services, { NameChanges = {} }: SystemOption): void {
  for (const [refName, names] of Object.entries(NameChanges)) {
    const circuit = services.RootState.circuits[refName]
    const name = circuit && chosen(services, refName, names)
    // When no name is chosen the circuit keeps its present one, and names for circuits that the
    // coach lacks are passed over.
    if (circuit && name !== undefined) circuit.name = String(name)
  }
}
