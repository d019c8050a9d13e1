import type { CanData, CanRxFrame } from '../../common/can'
import type { Circuit, CvCircuit } from '../../common/circuit'
import { closedNames } from '../../common/records'
import type { Services } from '../services'
import { setParkBrake } from '../state/chassis'
import { counts, holds } from '../state/conditions'

declare module '../../common/circuit' {
  interface Circuit {
    ignoreCondition?: unknown
    /** What a digital input has told last. */
    inputValue?: number
    /** The circuits that take its place, by the values for which they do. */
    processOptions?: unknown
  }
}

const NO_DATA = 0xff

/** The first words of types that have many variants, such as "optsPage". */
const families = ['hvac', 'power', 'opts']

type Reader = (services: Services, variable: CvCircuit, data: CanData) => void

const tellState: Reader = ({ backendSvc }, variable, data) => backendSvc.processCV(variable, data)

/** Who applies a variable, by its type or family. Any other is simply on or off. */
const readers = new Map<string, Reader>([
  ['hvac', readClimate],
  ['power', ({ powerSvc }, variable, data) => powerSvc.processCV(variable, data)],
  ['opts', tellState],
  ['timer', tellState],
  ['status', tellState],
  ['systemInfo', ({ backendSvc }, variable, data) => backendSvc.processSystemInfo(variable, data)],
  ['genHvac', ({ backendSvc }, variable, data) => backendSvc.processGenHvac(variable, data)],
  ['bedLift', ({ backendSvc }, _, data) => backendSvc.processBedLiftStatus(data)],
  ['fanStatus', ({ backendSvc }, { refName }, data) => backendSvc.fanStatusCV(refName, data)],
  ['P8RGBV1', ({ lightSvc }, variable, data) => lightSvc.processP8RGB(variable, data, 'rgbLights')],
  ['P8RGBV2', ({ lightSvc }, variable, data) => lightSvc.processP8RGB(variable, data, 'rgbLightsV2')],
  ['messageStatus', readMessageStatus],
])

/** The numbers of the variables that belong to the automatic generator start in every coach. */
const generatorVariables = new Set([
  0, 1, 2, 3, 5, 9, 10, 11, 12, 13, 14, 15, 20, 21, 22, 43, 44, 46, 47, 48, 49, 51, 52, 53, 54, 144,
])

/** What an option is read as while a digital input is on, unless a disabler has the input at one of these values. */
type StandIn = CvCircuit & { disabledBy?: Record<string, { disableValues: number[] }> }

// The configuration variables of the coach: options, settings and statuses, as its builder set them up.

/** 5FCE: byte 0 is the variable, byte 1 its bank, byte 2 its value. */
export function ADVANCE_AGS_STATUS(services: Services, { data }: CanRxFrame): void {
  const { configLoaderSvc, dgnSvc, powerSvc } = services
  const [number, bank, value] = data
  const variable: CvCircuit | undefined = dgnSvc.circuitAt('cvCircuits', number)
  if (variable?.type) {
    if (variable.cvBank !== undefined && Number.parseInt(variable.cvBank, 16) !== bank) {
      console.error(`not the correct bank: expected ${variable.cvBank}, received ${bank}`)
      return
    }
    for (const part of partsOf(services, variable)) processCV(services, part, data)
    if (variable.waitForInitCvStatus) delete configLoaderSvc.cvCircuitsToWaitFor[number]
  }
  if (number === 4) powerSvc.tellQuietTime(value)
  else if (isGeneratorVariable(services, number)) powerSvc.ADVANCE_AGS_STATUS(data)
  else if (!configLoaderSvc.hasCustomID) configLoaderSvc.setFloorPlan(data)
}

/** FFB8: byte 0 is a digital input, byte 1 its value. Some options are read differently while an input is on. */
export function digitalInput(services: Services, { data }: CanRxFrame): void {
  const { RootState, backendSvc, dgnSvc } = services
  const [number, told] = data
  backendSvc.dummyPGN(data)
  const input: Circuit | undefined = dgnSvc.circuits.dmPGN?.[number]
  if (!input) return
  // Without a value, what it has told last goes on to count.
  if (told !== NO_DATA) input.inputValue = told
  const { inputValue: value } = input
  if (value === undefined) return
  for (const [refName, standIn] of Object.entries((input.processOptions ?? {}) as Record<string, StandIn>)) {
    const option: CvCircuit | undefined = RootState.circuits[refName]
    if (!option?.currentCan) continue
    const disabled = Object.entries(standIn.disabledBy ?? {}).some(
      ([disabler, { disableValues }]) => RootState.circuits[disabler] && disableValues.includes(value),
    )
    processCV(services, disabled ? option : standIn, option.currentCan)
  }
}

/**
 * Applies a report of a configuration variable, unless the coach's other options say that it doesn't count.
 *
 * Whatever message reports one, byte 2 is its value.
 */
export function processCV(services: Services, variable: CvCircuit, data: CanData): void {
  variable.currentCan = data
  if (!counts(services, variable)) return
  if (variable.noOff && !isOn(services, variable, data)) return
  const type = String(variable.type)
  const read = readers.get(families.find(name => type.startsWith(name)) ?? type) ?? switchVariable
  read(services, variable, data)
}

/** Whether a value in a configuration is a variable: those have a type. */
export const isVariable = (value: unknown): value is CvCircuit => Boolean((value as CvCircuit | undefined)?.type)

/** The variables that a record stands for: itself, or as "multipleControls" those among its fields. */
export function partsOf({ RootState: { circuits } }: Services, variable: CvCircuit): CvCircuit[] {
  if (variable.type !== 'multipleControls') return [circuits[variable.refName]].filter(isVariable)
  const parts = Object.values(variable).filter(isVariable)
  for (const part of parts) if (!closedNames.has(part.refName)) circuits[part.refName] = part
  return parts
}

function isGeneratorVariable({ RootState, powerSvc }: Services, number: number): boolean {
  const { shoreBreakerSizeCircuit = '' } = powerSvc.power.acPower ?? {}
  return (
    generatorVariables.has(number) ||
    number === RootState.circuits.prevAgEnable2?.circuit ||
    number === Number.parseInt(shoreBreakerSizeCircuit, 16)
  )
}

function isOn(services: Services, variable: CvCircuit, data: CanData): boolean {
  const { refName, opposite = false, oppositeCondition } = variable
  const on = (data[2] !== 0) !== opposite
  return holds(services, refName, oppositeCondition) ? !on : on
}

/** The first climate variable brings the climate widget to the home screen. */
function readClimate({ backendSvc, hvacSvc }: Services, variable: CvCircuit, data: CanData): void {
  hvacSvc.processCV(variable, data)
  const shown = backendSvc.views.hvac || hvacSvc.homeTempOn
  if (shown && !backendSvc.contentAreaObj.hvacDiv.refName) backendSvc.populateHome('hvacDiv')
}

function readMessageStatus({ RootState, messageCenterSvc }: Services, variable: CvCircuit, [, , value]: CanData): void {
  RootState.named[variable.refName] = value
  messageCenterSvc.processWarning(variable.processWarning ?? [])
}

function switchVariable(services: Services, variable: CvCircuit, data: CanData): void {
  const { evalSvc, powerSvc } = services
  const { refName, type } = variable
  if (refName === 'AesStatus') {
    if (powerSvc.power.ags) powerSvc.processAESStatus(data)
    return
  }
  variable.state = data[2] === 1
  if (type === 'enginePreheat') evalSvc.circuitStateConditional(variable)
  // Locked, or without a value, it does not tell that the brake is released.
  else if (refName === 'parkBrakeStatus' && type !== 'locked' && data[2] < 2) setParkBrake(services, data[2] === 1)
}
