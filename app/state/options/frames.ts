import type { CanData } from '../../../common/can'
import type { OptionByte } from '../../../common/circuit'
import type { Services } from '../../services'
import type { BackendSvc } from '../backendSvc'
import { entryOf } from '../fields'
import { evaluateDisabled } from './disabling'
import { freeze, thaw } from './frozen'
import { nameElements, showWaterHeater } from './heaters'
import { currentLifts } from './machinery'

declare module '../../../common/circuit' {
  interface CvCircuit {
    /** Of the variable of an option: the frame that is handed on with it, but for the value. */
    can?: unknown
  }
}

/** What an option tells: its own value, and the whole byte that holds it. */
interface Told {
  /** Its refName up to the first "_". */
  owner: string
  state: number
  byte: number
}

/** Stands in the frame that an option hands on for the variable and its bank: it has neither. */
const NOTHING = null as unknown as number

const NO_DATA = 0xff

type Effect = (services: Services, told: Told) => void

/** What else an option changes, by its refName. Only the first that fits counts. */
const effects: [refName: RegExp, Effect][] = [
  [/^OptFloorHeat(_|$)/, hideFloorHeat],
  [/^OptBedLift(_|$)/, holdBedLift],
  [/ems/i, hideLoad],
  [/shade/i, hideShade],
  [/^ags(_|$)/, setGeneratorStart],
  [/dualmode/i, chooseElements],
  [/tvlift/i, services => currentLifts(services)],
  [/optgeneratorinput/i, setGeneratorInput],
]

/** Option frames (E210): a controller tells in bytes and single bits what the coach has. */
export const optionFrames = {
  /** Byte 0 is the controller. */
  option(this: BackendSvc, data: CanData): void {
    const { RootState, dgnSvc } = this.services
    const [controller] = data
    if (dgnSvc.circuitAt('E210', controller)?.type !== 'options') return
    for (const option of Object.values(RootState.options)) {
      if (option.circuits === controller) readOption(this, option, data)
    }
    evaluateDisabled(this.services)
  },
}

function readOption(service: BackendSvc, option: OptionByte, data: CanData): void {
  const { services } = service
  const { refName, cv } = option
  const byte = data[option.byte]
  option.state = byte
  const state = valueIn(option, byte)
  if (state === undefined) return
  option.state = state
  if (cv) {
    const frame: CanData = Array.isArray(cv.can) ? cv.can : [0, 0, 0, 0, 0, 0, 0, 0]
    service.processCV(cv, Object.assign(frame, [NOTHING, NOTHING, state]))
    if (cv.refName === 'twistedTrumaOpt') showWaterHeater(services, state)
  }
  const [, effect] = effects.find(([words]) => words.test(refName)) ?? []
  effect?.(services, { owner: refName.split('_')[0], state, byte })
}

/** The whole byte, or the bit under the option's mask. */
function valueIn(option: OptionByte, byte: number): number | undefined {
  const { refName, bitmask } = option
  if (bitmask === undefined) return byte
  const digits = String(bitmask)
  option.bitshift ??= digits.length - digits.replace(/0+$/, '').length
  const isBinary = typeof bitmask === 'string' && !digits.startsWith('0x')
  const mask = isBinary ? Number.parseInt(digits, 2) : Number(bitmask)
  const value = (byte & mask) >> option.bitshift
  if (value <= 1) return value
  console.error(`E210 bit shift mask out of range! bitmask: ${bitmask} bitshift: ${option.bitshift} ref: ${refName}`)
  return undefined
}

function hideFloorHeat({ hvacSvc }: Services, { byte }: Told): void {
  if (hvacSvc.Hvac.floorHeat) hvacSvc.Hvac.floorHeat.hidden = byte === 0
}

/** A coach without a bed lift has its bed up for good. */
function holdBedLift({ RootState }: Services, { byte }: Told): void {
  const lift = RootState.circuits.bedLiftStatus
  if (!lift) return
  thaw(lift)
  if (byte !== 0) return
  lift.state = true
  freeze(lift)
}

function hideLoad({ powerSvc }: Services, { owner, byte }: Told): void {
  for (const load of powerSvc.emsLoads) if (load.refName === owner) load.hide = byte === 0
}

function hideShade({ shadeSvc }: Services, { owner, state }: Told): void {
  const shade = entryOf(shadeSvc.shades, owner)
  if (shade) shade.hide = state === 0
}

/** The option counts the other way round: 0 is a generator that starts by itself. */
function setGeneratorStart({ powerSvc: { power } }: Services, { state }: Told): void {
  power.hasAgs = state === 0
  if (power.acPower?.ags) power.acPower.ags.agsExists = power.hasAgs
}

function chooseElements(services: Services, { state }: Told): void {
  const high = services.RootState.circuits.electricStatusHigh
  if (!high) return
  high.hide = state === 0
  nameElements(services, !high.hide)
}

function setGeneratorInput(services: Services): void {
  const { RootState, powerSvc } = services
  const state = RootState.options.OptGeneratorInput?.state
  if (state === NO_DATA) return
  powerSvc.generatorInput = Boolean(state)
  powerSvc.POWER_MONITOR_GEN_STATUS_E210()
}
