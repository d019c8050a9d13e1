import { bits } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import { fieldOf, isRecord } from '../../../common/records'
import { without } from '../../config/refNames'
import type { Services } from '../../services'
import type { BackendSvc } from '../backendSvc'
import { holds } from '../conditions'
import type { Report } from '../variables'
import type { SystemOption } from './SystemOption'

/** Notes whether any machine is shown, if the coach has any. */
export function countMachines({ dgnSvc }: Services): void {
  const machines = Object.values(dgnSvc.machines)
  if (machines.length > 0) dgnSvc.machinesNotEmpty = machines.some(isShown)
}

/** Shows or hides a machine. */
export function currentMachines({ RootState, dgnSvc }: Services, name: string, state: boolean): void {
  const machine = RootState.circuits[name]
  if (machine) machine.hide = !state
  RootState.hasMachine = Object.values(dgnSvc.machines).some(isShown)
  dgnSvc.machinesNotEmpty = RootState.hasMachine
}

/** One that nothing has shown so far does not count. */
function isShown({ hide }: { hide?: unknown }): boolean {
  return hide === false
}

/** Shows or hides a lift by the name of one of its keys, and all lifts by what disables them. */
export function currentLifts(services: Services, name = '', state = false): void {
  const { backendSvc, dgnSvc } = services
  const { disableOptions } = dgnSvc
  const liftsNamed = (refName: string) => [dgnSvc.lifts[refName], backendSvc.tvList[refName]].filter(lift => lift)
  for (const { refName, disable } of Object.values(disableOptions)) {
    // The other way round than elsewhere: a lift is shown while its "disable" holds.
    for (const lift of liftsNamed(refName)) lift.hide = !holds(services, refName, disable, !lift.hide)
  }
  const refName = without(name, 'Down', 'Up')
  if (!disableOptions[refName]) for (const lift of liftsNamed(refName)) lift.hide = !state
  placeLifts(services)
}

/** Lifts are on the exterior screen; without one they have a screen of their own. */
function placeLifts({ backendSvc, dgnSvc, exteriorSvc }: Services): void {
  const { tvList, views } = backendSvc
  exteriorSvc.hasLifts = Object.values(dgnSvc.lifts).some(({ hide }) => !hide)
  if (exteriorSvc.hasLifts) {
    views.lifts = !views.exterior
    if (views.lifts) exteriorSvc.hasAwnings = false
  }
  dgnSvc.systems.hasTvLift = Object.values(tvList).some(({ hide }) => !hide)
}

/** What must hold before machinery of a kind may move, and the text that says so. */
export function chooseLockOut({ exteriorSvc }: Services, option: SystemOption, { state }: Report): void {
  const kind = (['slide', 'machine', 'awning'] as const).find(kind => option.refName.toLowerCase().includes(kind))
  const lockOut = kind && fieldOf(option, kind)
  if (!kind || !state || !isRecord(lockOut)) return
  exteriorSvc[`${kind}Obj`] = lockOut
  exteriorSvc[`${kind}Message`] = exteriorSvc.interlockText(lockOut, kind)
}

/** Bits 2 and 3 of the value choose one of two sets of awnings, or none. */
export function showAwnings(
  { RootState, dgnSvc, exteriorSvc }: Services,
  option: SystemOption,
  { data }: Report,
): void {
  const set = bits(data[2], 2, 2)
  exteriorSvc.hasAwnings = set === 1 || set === 2
  if (!exteriorSvc.hasAwnings) return
  for (const refName of option.bitValues?.[set] ?? []) {
    const circuit = RootState.circuits[refName]
    if (circuit) circuit.hide = false
    for (const awning of dgnSvc.awnings) {
      if (!awning.buttons[refName]) continue
      awning.modifyButton(refName, false)
      awning.hide = false
    }
  }
}

/** The states in which the key of the bed lift can be. */
const bedLiftStatuses = ['showButton', 'bedMoving', 'hideButton', 'resetLift']

/** The bed lift must be up before the slide under it moves; its key stands with that slide's. */
export const bedLift = {
  processBedLiftStatus(this: BackendSvc, data: CanData): void {
    const { dgnSvc } = this.services
    const slide = dgnSvc.slides.find(({ refName }) => refName === 'bedSlide')
    dgnSvc.bedSlide = slide?.buttons.bedSlideRetract?.bedLift as typeof dgnSvc.bedSlide
    this.bedLiftStatus = (dgnSvc.bedSlide && bedLiftStatuses[data[2]]) ?? 'showButton'
  },
}
