import type { Awning } from '../../../classes/Awning/Awning'
import type { Slide } from '../../../classes/Slide/Slide'
import { bits, u16 } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import type { CvCircuit } from '../../../common/circuit'
import { isName } from '../../../common/records'
import type { Services } from '../../services'
import type { BackendSvc } from '../backendSvc'

/** Variables whose value says more than on and off. */
interface ValueOption extends CvCircuit {
  system?: string
  /** In the order in which the coach has them. */
  systems?: string[]
  /** The name of a list of names in the configuration. */
  nameArray?: string
  /** The value that stands for the first. */
  offSet?: number
  /** Which name was given last. */
  position?: number
}

type Variables = CvCircuit | CvCircuit[]

/** Some bits of a value: the variables that are on at each of their values, and those that get the value itself. */
type Field = { bits: number; passThrough?: Variables } & Record<string, Variables | number | undefined>

interface PackedOption extends CvCircuit {
  /** By the number of their lowest bit. */
  allocs?: Record<string, Field>
}

/** One value that holds several small ones: each is applied as if it had come in a report of its own. */
export function processBitwiseOpt(services: Services, { allocs = {} }: PackedOption, data: CanData): void {
  // Numbers come in ascending order, whatever the configuration's.
  for (const [first, { bits: count, passThrough, ...values }] of Object.entries(allocs)) {
    const value = bits(u16(data, 2), Number(first), count)
    for (const [key, variables] of Object.entries(values))
      report(services, variables as Variables, key === String(value) ? 1 : 0)
    if (passThrough) passOn(services, passThrough, value)
  }
}

function passOn(services: Services, variables: Variables, value: number): void {
  const { circuits } = services.RootState
  for (const variable of [variables].flat()) {
    if (isName(variable.refName)) circuits[variable.refName] ??= variable
  }
  report(services, variables, value)
}

function report({ RootState }: Services, variables: Variables, value: number): void {
  for (const variable of [variables].flat()) {
    if (value !== 0 || !variable.noOff) RootState.reprocessCV(variable, [255, 0, value, 0, 0, 0, 0, 0])
  }
}

/** Shows as many systems as the coach has. */
export function processCount(services: Services, option: ValueOption, [, , value]: CanData): void {
  const { systems = [], offSet = 0 } = option
  for (const [i, system] of systems.entries()) {
    const target = machineryNamed(services, system) ?? services.RootState.circuits[system]
    if (target) target.hide = i > value - offSet
  }
}

/** Gives a system one of the names in a list. */
export function proccessName(services: Services, option: ValueOption, [, , value]: CanData): void {
  const { system = '', nameArray = '', offSet = 0 } = option
  const position = value - offSet
  const names = services.backendSvc.nameArray[nameArray]
  const name = Array.isArray(names) ? names[position] : undefined
  if (name === undefined || position === option.position) return
  option.position = position
  rename(services, system, String(name))
}

function rename(services: Services, system: string, name: string): void {
  const { RootState, hvacSvc } = services
  const machinery = machineryNamed(services, system)
  const circuit = RootState.circuits[system]
  if (machinery) {
    Object.assign(machinery, { name, displayName: name })
  } else if (/hvac/i.test(system)) {
    if (/aquahot/i.test(system) && hvacSvc.Hvac.aquahotBurner) hvacSvc.Hvac.aquahotBurner.displayName = name
  } else if (circuit) {
    circuit.name = name
    if ('lightName' in circuit) circuit.lightName = name
  }
}

function machineryNamed({ dgnSvc }: Services, system: string): Slide | Awning | undefined {
  return [...dgnSvc.slides, ...dgnSvc.awnings].find(({ refName }) => refName === system)
}

const screens = new Map([
  [4, 'Touch LCD App'],
  [7, 'Color LCD App'],
])

export const systemInformation = {
  /** Which main screen the coach has. */
  processSystemInfo(this: BackendSvc, { refName }: CvCircuit, [, , value]: CanData): void {
    const screen = screens.get(value)
    if (refName === 'mainScreenSize' && screen) this.systemInfo.screen = screen
  },
}
