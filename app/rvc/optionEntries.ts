/*
 * Turns one options frame into settings. The instance in the frame picks a group of configured
 * options, and the name of each field tells which byte belongs to it. Depending on its type, an
 * option then sets a flag or state, goes to a service, or is handed on as a configuration
 * variable. One heater option is first translated, which also renames circuits.
 */
import type { CanRxFrame } from '../../common/can'
import type { CvCircuit } from '../../common/circuit'
import { closedNames, fieldOf } from '../../common/records'
import type { Services } from '../services'
import { isVariable, partsOf, processCV } from './variableEntries'

const NO_DATA = 0xff

/** Types of options that are a flag of the power block. */
const powerFlags = new Map<string, 'ags' | 'voltBasedStart' | 'climateStart' | 'insufShoreStart'>([
  ['agspower', 'ags'],
  ['lowbattery', 'voltBasedStart'],
  ['hvacload', 'climateStart'],
  ['insfshore', 'insufShoreStart'],
])

/** FFEF: byte 0 is the reporting instance, each other byte an option. Most are applied as configuration variables. */
export function TOVRIK_OPTIONS(services: Services, { data }: CanRxFrame): void {
  const [instance] = data
  const options = services.dgnSvc.circuits.cvCircuitsTovrik?.[instance] ?? {}
  for (const [field, option] of Object.entries(options)) {
    if (!isVariable(option)) continue
    // The digits in the field's name are the index: "byte5" reads `data[5]`.
    const value = data[Number(field.replace('byte', ''))]
    // Such an option is skipped, so what was set before stays.
    if (value === NO_DATA) continue
    const isHeater = instance === 3 && field === 'byte5' && option.refName === 'twistedTrumaOpt'
    applyOption(services, option, instance, isHeater ? readHeaterKind(services, value) : value)
  }
}

/** The option counts the kinds of water heater in another order than the variable does: 0 and 2 change places. */
function readHeaterKind({ RootState, tankSvc }: Services, value: number): number {
  const { electric, diesel } = RootState.circuits
  if (value === 2) return 0
  if (value === 0) {
    if (electric) electric.name = 'Electric Water Heater'
    if (diesel) diesel.name = 'Gas Water Heater'
    return 2
  }
  // For any value but 0 and 2. A name that already mentions Aqua-Hot is kept, so repeated frames
  // don't overwrite it.
  if (electric && !electric.name?.includes('Aqua-Hot')) electric.name = 'Aqua-Hot Electric'
  if (diesel && !diesel.name?.includes('Aqua-Hot')) diesel.name = 'Aqua-Hot Gas'
  if (tankSvc.tanks.lpg) tankSvc.tanks.lpg.disable = true
  return value
}

function applyOption(services: Services, option: CvCircuit, instance: number, value: number): void {
  const { choices, hvacSvc, powerSvc } = services
  if (option.type === 'tempChange') {
    const units = value === 1 ? 'Fahrenheit' : 'Celsius'
    // The call is given no unit, so it is made only when the present one differs. This type
    // matches no branch below, so it also reaches the last one.
    if (hvacSvc.tempUnits !== units && !choices.isOutdated(hvacSvc)) hvacSvc.changeTempUnits()
  }

  const type = String(option.type).toLowerCase()
  const flag = powerFlags.get(type)
  if (flag) {
    choices.report(powerSvc.power, { [flag]: value !== 0 })
  } else if (type === 'dalwynemsoverride') {
    choices.report(option, { state: value === 1 })
  } else if (type === 'quiettime') {
    powerSvc.tellQuietTime(value)
  } else if (type === 'chargestatus') {
    const { house } = powerSvc.calmetra
    if (house) house.isDalwynCharge = value !== 0
    else console.warn('Calmetra class not defined!')
  } else {
    for (const part of partsOf(services, option)) {
      // Comes first, so that `processCV` meets the variable with its field already replaced.
      useAlternative(part, value)
      // The value is passed on as byte 2 of an eight-byte message, whichever byte it came from.
      processCV(services, part, [instance, 0, value, 0, 0, 0, 0, 0])
    }
  }
}

/** An option can give a field another value: that of `altOpt2` for 2, of `altOpt3` for 3 ... */
function useAlternative(variable: CvCircuit, value: number): void {
  const { replace } = variable
  const alternative = fieldOf(variable, `altOpt${value}`)
  // With 0 or 1, or without a matching `altOpt`, the variable stays as it is.
  if (value > 1 && alternative !== undefined && replace && !closedNames.has(replace)) {
    Object.assign(variable, { [replace]: alternative })
  }
}
