/*
 * Shows or hides the systems of an option by changing flags in the services. showSystems takes the
 * systems in turn, finds the first row whose pattern or function fits the name, and calls its
 * handler with the report and the option. Several handlers first update one entry and then work
 * out from the whole table whether a page or a group still has something to show, so that order
 * must stay.
 */
import { fieldOf } from '../../../common/records'
import type { Services } from '../../services'
import { entryOf } from '../fields'
import type { Report } from '../variables'
import { currentLifts, currentMachines } from './machinery'
import { showScreen } from './pages'
import { chooseStartQuestion, showPowerPart } from './power'
import { type SystemOption, systemsOf } from './SystemOption'
import { showTank } from './tanks'

type Show = (services: Services, system: string, report: Report, option: SystemOption) => void

/** How a system is shown or hidden, by its name. Only the first row that fits counts. */
const rows: [fits: RegExp | ((services: Services, system: string) => unknown), Show][] = [
  [/fan/i, showFan],
  [/lift/i, (services, system, { state }) => currentLifts(services, system, state)],
  [/machine/i, (services, system, { state }) => currentMachines(services, system, state)],
  [/^(?!.*light).*awning/i, showAwning],
  [/slide/i, showSlide],
  [/seat/i, showSeat],
  [({ shadeSvc }, system) => /shade/i.test(system) && entryOf(shadeSvc.shades, system), showShade],
  [/ags|aes|hvactriggers|gen|inverterpowerbutton/i, showPowerPart],
  [/tank/i, showTank],
  [/message/i, chooseStartQuestion],
  [({ RootState }, system) => RootState.circuits[system], showCircuit],
  [/hideallutilitybuttons/i, showClimateUtilities],
]

/** Shows or hides the systems of an option. */
export function showSystems(services: Services, option: SystemOption, report: Report): void {
  for (const system of systemsOf(option)) {
    // A name that one row turns down can still fit a later one: "awningLight" is kept from the
    // awning row and is treated as a circuit if there is one of that name. A name that fits no row
    // is ignored.
    const row = rows.find(([fits]) => (fits instanceof RegExp ? fits.test(system) : fits(services, system)))
    row?.[1](services, system, report, option)
  }
}

/** Whether a table of circuits, fans or seats has one to show. */
function isAnyShown(table: Record<string, { hide?: unknown } | undefined>): boolean {
  // An entry without hide counts as shown; an empty table gives false.
  return Object.values(table).some(entry => entry && entry.hide !== true)
}

function showFan({ dgnSvc, ventFanSvc }: Services, system: string, { hide }: Report): void {
  const fan = entryOf(ventFanSvc.fans, system)
  if (fan) fan.hide = hide
  // Worked out after the change above, so that hiding the last visible fan also clears hasFans.
  dgnSvc.hasFans = isAnyShown(ventFanSvc.fans)
}

/** A system may be a whole awning, or one of its buttons. */
function showAwning({ dgnSvc }: Services, system: string, { hide }: Report, option: SystemOption): void {
  const awning = dgnSvc.awnings.find(({ refName }) => refName === system)
  // With a condition the option's own hide decides, and anything but true shows the awning. The
  // option's opposite matters only for a button, where it turns the reported hide round.
  if (awning) awning.hide = option.condition ? option.hide === true : hide
  else dgnSvc.awnings.find(({ buttons }) => buttons[system])?.modifyButton(system, option.opposite ? !hide : hide)
}

function showSlide({ dgnSvc }: Services, system: string, { hide }: Report): void {
  const slide = dgnSvc.slides.find(({ refName }) => refName === system)
  // A name that is no slide's refName is looked up among the slides' buttons instead.
  if (slide) slide.hide = hide
  else dgnSvc.slides.find(({ buttons }) => buttons[system])?.modifyButton(system, hide)
}

function showSeat(services: Services, system: string, { hide }: Report, option: SystemOption): void {
  const { seatingSvc } = services
  const { seatingControls, seatingTemp, pages } = seatingSvc
  // The name may stand in either table or in both, so both are tried.
  for (const table of [seatingTemp, seatingControls]) {
    const seat = entryOf(table, system)
    if (seat) seat.hide = hide
  }
  // The function of the option says which page flag is worked out anew; the other one keeps its
  // value.
  if (option.function === 'temp') pages.temp = isAnyShown(seatingTemp)
  if (option.function === 'control') pages.control = isAnyShown(seatingControls)
  seatingSvc.availablePage()
  // Needs the page flags from above: the seating screen stays while at least one of them is true.
  showScreen(services, 'seating', Object.values(pages).includes(true))
}

/** The option says which of a window's two shades it concerns. */
function showShade({ shadeSvc }: Services, system: string, { hide }: Report, option: SystemOption): void {
  const shade = entryOf(shadeSvc.shades, system)
  if (!shade) return
  // The option has a field named after the shade, which holds "dayCircuit", "nightCircuit" or
  // "both".
  const which = fieldOf(option, system)
  if (which === 'dayCircuit') shade.hideDay = hide
  if (which === 'nightCircuit') shade.hideNight = hide
  // With one shade hidden the window stays: hideDay true and hideNight unset give false. "both"
  // sets hide directly and leaves the two single flags alone.
  shade.hide = which === 'both' ? hide : Boolean(shade.hideDay && shade.hideNight)
}

function showCircuit({ RootState, backendSvc, dgnSvc }: Services, system: string, { hide }: Report): void {
  const circuit = RootState.circuits[system]
  if (circuit) circuit.hide = hide
  if (circuit?.type !== 'homeUtilities') return
  const { homeScreenUtilities, systems } = dgnSvc
  // Read before it is overwritten, so that the home screen is filled again only when the flag goes
  // from off to on.
  const hadUtilities = systems.homeScreenUtilities
  systems.homeScreenUtilities = Object.values(homeScreenUtilities).some(({ refName }) => dgnSvc.checkCircuit(refName))
  if (!hadUtilities && systems.homeScreenUtilities) backendSvc.populateHomeScreen()
}

function showClimateUtilities({ dgnSvc }: Services, _: string, { data }: Report): void {
  // Value 0 hides all the utilities and 1 shows them; a higher value leaves them as they are.
  if (data[2] > 1) return
  for (const utility of Object.values(dgnSvc.hvacUtilities)) utility.hide = data[2] === 0
}
