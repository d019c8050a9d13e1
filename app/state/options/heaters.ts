import type { HvacZone } from '../../../classes/Hvac/HvacZone'
import type { Circuit } from '../../../common/circuit'
import { fieldOf } from '../../../common/records'
import type { Services } from '../../services'
import type { Report } from '../variables'
import type { SystemOption } from './SystemOption'

/** How the water heaters are called, by the value of the option that chooses between two makes. 2 is neither. */
const waterHeaterNames = [
  { electric: 'Electric Water Heater', diesel: 'Gas Water Heater' },
  { electric: 'Aqua-Hot Electric', diesel: 'Aqua-Hot Gas' },
]

export function showWaterHeater({ RootState: { circuits } }: Services, make: number): void {
  if (make > 2) return
  for (const refName of ['electric', 'diesel'] as const) {
    const heater = circuits[refName]
    if (!heater) continue
    heater.hide = make === 2
    heater.name = waterHeaterNames[make]?.[refName] ?? heater.name
  }
}

/** A hydronic heater has one electric element, or a low and a high one. What is the low one of two is otherwise the only one. */
export function nameElements(services: Services, areTwo: boolean): void {
  if (!areTwo) renameElement(services, 'electricStatusLow', 'electricStatus', 'Aqua Hot')
  else if (!services.RootState.circuits.electricStatusLow) {
    renameElement(services, 'electricStatus', 'electricStatusLow', 'Aqua Hot Low')
  }
}

function renameElement({ RootState, dgnSvc }: Services, from: string, to: string, name: string): void {
  const { circuits } = RootState
  const element = circuits[from]
  if (!element) return
  delete circuits[from]
  circuits[to] = Object.assign(element, { refName: to, name })
  const loads = (dgnSvc.circuits.acLoad ?? {}) as unknown as Record<string, string>
  for (const [number, refName] of Object.entries(loads)) if (refName === from) loads[number] = to
}

/** The modes of a burner and of an electric element, by the value that tells them. */
const modes: Record<string, Record<number, string>> = {
  diesel: { 0: '', 1: 'Low', 5: 'High', 12: 'Auto' },
  electric: { 0: '', 1: 'Low', 2: 'High', 12: 'Auto' },
}

/** Puts the mode of a heat source on its key. */
export function chooseMode({ RootState, hvacSvc }: Services, { refName }: SystemOption, { data }: Report): void {
  const source = RootState.circuits[refName]
  const hasModes = refName === 'diesel' ? hvacSvc.dieselMultiMode() : hvacSvc.electricMultiMode()
  const mode = modes[refName][data[2]]
  if (!source || !hasModes || mode === undefined) return
  source.lowState = mode === 'Low'
  source.highState = mode === 'High'
  source.autoState = mode === 'Auto'
  nameLevel(source, mode)
}

/** Puts the level at which a heat source runs on its key, "Low", "High" or "Auto"; an empty text takes it off. */
export function nameLevel(source: Circuit, level: string): void {
  const name = (source.name ?? '').replace(/<br> (Low|High|Auto)/i, '')
  source.name = level ? `${name}<br> ${level}` : name
}

/** The hydronic heater may feed zones that otherwise have a heater of their own. */
export function feedZones(services: Services, option: SystemOption, { state }: Report): void {
  const { Hvac } = services.hvacSvc
  const { specialOptTarget, specialOptTargetOptions = [] } = option
  const burner = Hvac.aquahotBurner
  if (specialOptTarget !== 'aquaHot') return
  option.originalBurnerName ??= burner?.name
  for (const name of specialOptTargetOptions) {
    if (burner) burner.name = state ? 'Aqua-Hot' : (option.originalBurnerName as string)
    feedZone(services, name, state, fieldOf(option, `${name}AHZone`) as HvacZone['AHZone'])
  }
}

function feedZone({ hvacSvc }: Services, name: string, state: boolean, instance: HvacZone['AHZone']): void {
  const zone = hvacSvc.climateZones[name]
  if (!zone) return
  zone.overrideAquaHotOption = state
  if (instance === undefined) return
  zone.originalAHZone ??= zone.AHZone
  zone.AHZone = state ? instance : (zone.originalAHZone as HvacZone['AHZone'])
  const number = Number.parseInt(String(instance), 10)
  if (state) hvacSvc.additionalZones[number] = `${name}AH`
  else delete hvacSvc.additionalZones[number]
}
