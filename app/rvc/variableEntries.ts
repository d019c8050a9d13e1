import type { CanData } from '../../common/can'
import type { CvCircuit } from '../../common/circuit'
import { closedNames } from '../../common/records'
import type { OperationName } from './dispatchTable'
import type { SocketCanSvc } from './socketCanSvc'

/** The first words of types that have many variants, such as "optsPage". */
const families = ['hvac', 'power', 'opts']

/** Who applies the variables of a type or family. */
const owners = new Map<string, OperationName>([
  ['hvac', 'hvacSvc.processCV'],
  ['power', 'powerSvc.processCV'],
  ['opts', 'backendSvc.processCV'],
  ['timer', 'backendSvc.processCV'],
  ['status', 'backendSvc.processCV'],
  ['systemInfo', 'backendSvc.processSystemInfo'],
  ['genHvac', 'backendSvc.processGenHvac'],
])

/** The numbers of the variables that belong to the automatic generator start in every coach. */
const generatorVariables = new Set([
  0, 1, 2, 3, 5, 9, 10, 11, 12, 13, 14, 15, 20, 21, 22, 43, 44, 46, 47, 48, 49, 51, 52, 53, 54, 144,
])

/** Types of options that are a flag of the power block. */
const powerFlags = new Map<string, 'ags' | 'voltBasedStart' | 'climateStart' | 'insufShoreStart'>([
  ['agspower', 'ags'],
  ['lowbattery', 'voltBasedStart'],
  ['hvacload', 'climateStart'],
  ['insfshore', 'insufShoreStart'],
])

/** How a variable is read while a digital input is on, unless a disabler has the input at one of these values. */
type Override = CvCircuit & { disabledBy?: Record<string, { disableValues: number[] }> }

/** Whether a value in a configuration is a variable: those have a type. */
const isVariable = (value: unknown): value is CvCircuit => Boolean((value as CvCircuit | undefined)?.type)

/**
 * The configuration variables of the coach: options, settings and statuses, as its builder set them up.
 *
 * Whatever message reports one, `processCV` applies it from eight bytes, of which byte 2 is its value.
 */
export const variableEntries = {
  /** 5FCE: byte 0 is the variable, byte 1 its bank, byte 2 its value. */
  ADVANCE_AGS_STATUS(this: SocketCanSvc, data: CanData): void {
    const { RootState, configLoaderSvc, dgnSvc } = this.services
    const [number, bank, value] = data
    const variable: CvCircuit | undefined = dgnSvc.circuitAt('cvCircuits', number)
    if (variable?.type) {
      if (variable.cvBank !== undefined && Number.parseInt(variable.cvBank, 16) !== bank) {
        console.error(`not the correct bank: expected ${variable.cvBank}, received ${bank}`)
        return
      }
      for (const part of this.partsOf(variable)) this.processCV(part, data)
      if (variable.waitForInitCvStatus) delete configLoaderSvc.cvCircuitsToWaitFor[number]
    }
    if (number === 4) RootState.quietTimeEnabled = value === 0
    else if (this.isGeneratorVariable(number)) this.call('powerSvc.ADVANCE_AGS_STATUS', data)
    else if (!configLoaderSvc.hasCustomID) configLoaderSvc.setFloorPlan(data)
  },

  isGeneratorVariable(this: SocketCanSvc, number: number): boolean {
    const { RootState, powerSvc } = this.services
    const { shoreBreakerSizeCircuit = '' } = powerSvc.power.acPower ?? {}
    return (
      generatorVariables.has(number) ||
      number === RootState.circuits.prevAgEnable2?.circuit ||
      number === Number.parseInt(shoreBreakerSizeCircuit, 16)
    )
  },

  /** FFEF: byte 0 is the reporting instance, each other byte an option. */
  TOVRIK_OPTIONS(this: SocketCanSvc, data: CanData): void {
    const [instance] = data
    const options = this.services.dgnSvc.circuits.cvCircuitsTovrik?.[instance] ?? {}
    for (const [field, option] of Object.entries(options)) {
      if (!isVariable(option)) continue
      const value = data[Number(field.replace('byte', ''))]
      const isHeater = instance === 3 && field === 'byte5' && option.refName === 'twistedTrumaOpt'
      this.applyOption(option, instance, isHeater ? this.readHeaterKind(value) : value)
    }
  },

  /** The option counts the kinds of water heater in another order than the variable does: 0 and 2 change places. */
  readHeaterKind(this: SocketCanSvc, value: number): number {
    const { RootState, tankSvc } = this.services
    const { electric, diesel } = RootState.circuits
    if (value === 2) return 0
    if (value === 0) {
      if (electric) electric.name = 'Electric Water Heater'
      if (diesel) diesel.name = 'Gas Water Heater'
      return 2
    }
    if (electric && !electric.name?.includes('Aqua-Hot')) electric.name = 'Aqua-Hot Electric'
    if (diesel && !diesel.name?.includes('Aqua-Hot')) diesel.name = 'Aqua-Hot Gas'
    if (tankSvc.tanks.lpg) tankSvc.tanks.lpg.disable = true
    return value
  },

  applyOption(this: SocketCanSvc, option: CvCircuit, instance: number, value: number): void {
    const { RootState, hvacSvc, powerSvc } = this.services
    if (option.type === 'dalwynEmsOverride') option.state = value === 1
    if (option.type === 'tempChange') {
      const units = value === 1 ? 'Fahrenheit' : 'Celsius'
      if (hvacSvc.tempUnits !== units) this.call('hvacSvc.changeTempUnits')
    }

    const type = String(option.type).toLowerCase()
    const flag = powerFlags.get(type)
    if (flag) {
      powerSvc.power[flag] = value !== 0
    } else if (type === 'quiettime') {
      RootState.quietTimeEnabled = value === 0
    } else if (type === 'chargestatus') {
      const { house } = powerSvc.calmetra
      if (house) house.isDalwynCharge = value !== 0
      else console.warn('Calmetra class not defined!')
    } else {
      for (const part of this.partsOf(option)) {
        this.useAlternative(part, value)
        this.processCV(part, [instance, 0, value, 0, 0, 0, 0, 0])
      }
    }
  },

  /** An option can give a field another value: that of `altOpt2` for 2, of `altOpt3` for 3 ... */
  useAlternative(variable: CvCircuit, value: number): void {
    const { replace } = variable
    const alternative = variable[`altOpt${value}`]
    if (value > 1 && alternative !== undefined && replace && !closedNames.has(replace)) variable[replace] = alternative
  },

  /** FFB8: byte 0 is a digital input, byte 1 its value. Some options are read differently while an input is on. */
  digitalInput(this: SocketCanSvc, data: CanData): void {
    const { RootState, dgnSvc } = this.services
    const [number, value] = data
    this.call('backendSvc.dummyPGN', data)
    const overrides = (dgnSvc.circuits.dmPGN?.[number]?.processOptions ?? {}) as Record<string, Override>
    for (const [refName, override] of Object.entries(overrides)) {
      const option: CvCircuit | undefined = RootState.circuits[refName]
      if (!option?.currentCan) continue
      const disabled = Object.entries(override.disabledBy ?? {}).some(
        ([disabler, { disableValues }]) => RootState.circuits[disabler] && disableValues.includes(value),
      )
      this.processCV(disabled ? option : override, option.currentCan)
    }
  },

  /** The variables that a record stands for: itself, or as "multipleControls" those among its fields. */
  partsOf(this: SocketCanSvc, variable: CvCircuit): CvCircuit[] {
    const { circuits } = this.services.RootState
    if (variable.type !== 'multipleControls') return [circuits[variable.refName]].filter(isVariable)
    const parts = Object.values(variable).filter(isVariable)
    for (const part of parts) if (!closedNames.has(part.refName)) circuits[part.refName] = part
    return parts
  },

  /** Applies a report of a variable, unless the coach's other options say that it doesn't count. */
  processCV(this: SocketCanSvc, variable: CvCircuit, data: CanData): void {
    const { dgnSvc } = this.services
    variable.currentCan = data
    if (variable.conditional !== undefined && !dgnSvc.eval(variable.conditional)) return
    if (variable.noOff && !this.isOn(variable, data)) return
    const type = String(variable.type)
    const family = families.find(name => type.startsWith(name)) ?? type
    const owner = owners.get(family)
    if (owner) this.call(owner, variable, data)
    else this.applyVariable(variable, data)
    if (family === 'hvac') this.updateHvacWidget()
  },

  isOn(this: SocketCanSvc, { opposite = false, oppositeCondition }: CvCircuit, data: CanData): boolean {
    const on = (data[2] !== 0) !== opposite
    return this.services.dgnSvc.eval(oppositeCondition) ? !on : on
  },

  applyVariable(this: SocketCanSvc, variable: CvCircuit, data: CanData): void {
    const { RootState, dgnSvc, lightSvc, powerSvc } = this.services
    const { refName, type } = variable
    const value = data[2]
    switch (type) {
      case 'bedLift':
        this.call('backendSvc.processBedLiftStatus', data)
        return
      case 'fanStatus':
        this.call('backendSvc.fanStatusCV', refName, data)
        return
      case 'P8RGBV1':
        lightSvc.processP8RGB(variable, data, 'rgbLights')
        return
      case 'P8RGBV2':
        lightSvc.processP8RGB(variable, data, 'rgbLightsV2')
        return
      case 'messageStatus':
        RootState.named[refName] = value
        this.call('messageCenterSvc.processWarning', variable.processWarning)
        return
    }
    if (refName === 'AesStatus') {
      if (powerSvc.power.ags) this.call('powerSvc.processAESStatus', data)
      return
    }
    variable.state = value === 1
    if (type === 'enginePreheat') dgnSvc.circuitStateConditional(variable)
    else if (refName === 'parkBrakeStatus') RootState.parkBrakeStatus = value === 1
  },

  /** The first climate variable brings the climate widget to the home screen. */
  updateHvacWidget(this: SocketCanSvc): void {
    const { backendSvc, hvacSvc } = this.services
    const shown = backendSvc.views.hvac || hvacSvc.homeTempOn
    if (shown && !backendSvc.contentAreaObj.hvacDiv.refName) backendSvc.populateHome('hvacDiv')
  },
}
