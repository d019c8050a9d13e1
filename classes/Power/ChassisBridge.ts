import { bits, countIn } from '../../common/bytes'
import type { CanData, CanRxFrame } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import type { ChassisBridgeSettings } from './Power'
import { PowerBasics } from './PowerBasics'

/** Stands for what the chassis doesn't tell. */
const NONE = '---'
const NO_DATA = 0xff
const NO_CONTROL = 0xf
const MILES = 0.6213711922

// What its codes mean; others tell nothing.
const switches = ['Inactive', 'Active']
const brakes = ['Released', 'Set']
const controls = ['Inactive', 'Running', 'Running', 'Stopped', 'Starting', 'Stopping']
const gears: Record<number, string> = { 124: 'Reverse', 125: 'Neutral', 126: 'Drive', 251: 'Park' }
const doors: Record<number, 'driver' | 'pass'> = { 1: 'driver', 2: 'pass' }

/** Where the vehicle's number stands in the packets 1 to 3. */
const vinParts: Record<number, [from: number, to: number]> = { 1: [3, 8], 2: [1, 8], 3: [1, 6] }

/** What a basic bridge doesn't tell. */
const notBasic = [
  'hideEngineRun',
  'hideEngineControl',
  'hideReadyToStart',
  'hideIgnition',
  'hideGearPosition',
  'hideLockState',
  'hideDPF',
  'hideDEF',
  'hideFuelLevel',
  'hideSpeed',
]

interface Door {
  position: string
  locked: boolean | undefined
}

/** Repeats on the coach's bus what the chassis tells: engine, gear, fuel, doors. */
export class ChassisBridge {
  readonly _pageTitle: string
  readonly _title: string
  readonly _module: 'basic' | ''
  /** What the page hides: "hideSpeed" and the like. */
  readonly options: ChassisBridgeSettings

  _engineRunStatus = NONE
  _engineControlStatus = NONE
  _engineReadyStatus = NONE
  _parkBrakeStatus = NONE
  _ignitionSwitchStatus = NONE
  _transGearPos = NONE
  /** In miles an hour. */
  _vehicleSpeed: number | string = 0
  // In percent
  _fuelLevel: number | string = 0
  _dpfLevel: number | string = 0
  _defLevel: number | string = 0
  readonly _doors: Record<'unknown' | 'driver' | 'pass', Door> = {
    unknown: { position: NONE, locked: false },
    driver: { position: NONE, locked: false },
    pass: { position: NONE, locked: false },
  }
  _lockStatus = NONE
  _voltage = NONE
  /** The vehicle identification number. */
  _vin = ''
  /** What each sender has told of a long text, packet by packet. */
  readonly #texts = new Map<number | undefined, string[]>()

  constructor(
    readonly _name: string,
    options: ChassisBridgeSettings = {},
    title = 'Chassis Bridge',
  ) {
    const isBasic = options.moduleType === 'basic'
    this._module = isBasic ? 'basic' : ''
    this._pageTitle = options.pageTitle || 'Chassis Bridge'
    this._title = options.title || title
    this.options = isBasic ? Object.fromEntries(notBasic.map(flag => [flag, true])) : options
  }

  get voltage(): string {
    return this._voltage
  }

  get transGearPos(): string {
    return this._transGearPos
  }

  ENGINE_STATUS(data: CanData): void {
    this._engineRunStatus = data[0] === NO_DATA ? NONE : switches[Number(data[0] === 1)]
  }

  VEHICLE_STATUS(data: CanData): void {
    const kilometers = countIn(data[3])
    const control = bits(data[4], 4, 4)
    this._vehicleSpeed = kilometers === undefined ? NONE : Math.round(kilometers * MILES)
    this._parkBrakeStatus = brakes[bits(data[4], 0, 2)] ?? NONE
    this._engineReadyStatus = readiness(control)
    this._engineControlStatus = control === NO_CONTROL ? NONE : (controls[control] ?? this._engineControlStatus)
    this._ignitionSwitchStatus = switches[bits(data[5], 0, 2)] ?? NONE
    this._transGearPos = gears[data[6]] ?? NONE
  }

  FUEL_STATUS(data: CanData): void {
    const [fuel, dpf, def] = data.slice(3).map(percent => countIn(percent) ?? NONE)
    this._fuelLevel = fuel
    this._dpfLevel = dpf
    this._defLevel = def
  }

  LOCK_STATUS([door, lock, , position]: CanData): void {
    const { driver } = this._doors
    Object.assign(this._doors[doors[door] ?? 'unknown'], {
      locked: lock === NO_DATA ? undefined : lock === 1,
      position: position === NO_DATA ? NONE : position === 1 ? 'Open' : 'Closed',
    })
    this._lockStatus = driver.locked === undefined ? NONE : driver.locked ? 'Locked' : 'Unlocked'
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    this._voltage = PowerBasics.getVolts(data[3], data[2])
  }

  /** A packet of a long text; byte 0 is its number. Others send such texts as well, so each sender has its own. */
  VIN(data: CanData, { SA }: CanRxFrame): void {
    const [packet] = data
    const packets = (packet > 1 && this.#texts.get(SA)) || []
    this.#texts.set(SA, packets)
    packets[packet] = Utilities.bytesToString(data).slice(...(vinParts[packet] ?? [0, 0]))
    const text = packets.join('')
    if (/^[A-Z\d]{17}$/.test(text)) this._vin = text
  }
}

/** Reads two of the bits that also tell what the engine does. */
function readiness(control: number): string {
  if (control === NO_CONTROL) return NONE
  if (control & 1) return 'Ready'
  return control & 2 ? 'Ready To Stop' : 'Inactive'
}
