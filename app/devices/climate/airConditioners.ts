import type { AirConEntry } from '../../../classes/Hvac/HvacZone'
import type { CanData, CanRxFrame } from '../../../common/can'
import type { HvacSvc } from './hvacSvc'

/** Reads what a unit tells of the room that `entry` names. */
type Reader = (hvacSvc: HvacSvc, frame: CanRxFrame, entry: AirConEntry) => void

/** How the messages of a make are read. Where a variable of the coach tells its fan speed, fanSpeeds.ts has the values. */
interface Make {
  airConditioner: Reader
  heatPump?: Reader
}

/** Names of fan speeds by the half percents in a message. Any other value leaves the speed as it was. */
type Speeds = Record<number, string>

/** In half percents: it runs. */
const FULL = 200

// The usual air conditioners. Byte 1 is the mode, byte 4 the speed of the fan.

const [COOL, HEAT, HEAT_STRIP, FAN_ONLY] = [1, 2, 3, 4]
const usualSpeeds: Speeds = { 0: 'Off', 100: 'Low', 150: 'Med', 200: 'High' }

/** The makes among them whose mode says nothing: byte 5 tells whether they cool. Written in capitals they count as usual. */
const modeless: Record<string, { speeds: Speeds; hasOwnHeatPump?: true } | undefined> = {
  aventa: { speeds: { ...usualSpeeds, 50: 'Low', 100: 'Med' } },
  ge: { speeds: usualSpeeds, hasOwnHeatPump: true },
}

function readUsual(hvacSvc: HvacSvc, { SA, data }: CanRxFrame, { controller = '', refName, type }: AirConEntry): void {
  const { Hvac, climateZones, services, tm510Zones } = hvacSvc
  const { RootState, dgnSvc, ventFanSvc } = services
  const [instance, mode, , , speed, level] = data
  if (SA !== undefined) dgnSvc.deviceList?.setDeviceCanInstance(SA, instance)
  if (type === 'fan') {
    ventFanSvc.reportFanStatus(data, Hvac.AirCon)
    return
  }
  hvacSvc.openBlockHeaterWindow()
  const zone = climateZones[refName]
  if (!zone) return
  const { AC, HP, fan } = zone.indicators
  const make = modeless[controller]
  // Beside a TM510 controller a unit tells only what begins.
  if (Object.keys(tm510Zones).length === 0) {
    AC.status = false
    if (!make?.hasOwnHeatPump) HP.status = false
  }
  if (make ? level === FULL : mode === COOL) {
    AC.status = true
    const { blockHeaterStatus } = RootState.circuits
    if (blockHeaterStatus) blockHeaterStatus.disabled = true
  }
  if (!make && (mode === HEAT || mode === HEAT_STRIP)) HP.status = true
  fan.status = !make && mode === FAN_ONLY
  fan.speed = (make?.speeds ?? usualSpeeds)[speed] ?? fan.speed
}

/** The heat pump beside a usual air conditioner. It has the number of the room's thermostat. */
const readHeatPump: Reader = (hvacSvc, { data: [instance, , , level] }) => {
  const zone = hvacSvc.climateZones[hvacSvc.findZone(instance) ?? '']
  if (zone && (level === 0 || level === FULL)) zone.indicators.HP.status = level === FULL
}

// Makes that tell of their air conditioner and of their heat pump in the same way, each in its own message

/** Where a message has whether the compressor runs, and the speed of the fan. */
const cooling = { unit: 'AC', level: 5, fan: 4 } as const
const heating = { unit: 'HP', level: 3, fan: 6 } as const

interface Twins {
  speeds: Speeds
  /** The speed is told by the heat pump while that runs, and otherwise by the air conditioner. */
  oneTellsSpeed?: true
}

function readTwin(
  { speeds, oneTellsSpeed }: Twins,
  { unit, level, fan: place }: typeof cooling | typeof heating,
): Reader {
  return ({ climateZones }, { data }, { refName }) => {
    const indicators = climateZones[refName]?.indicators
    if (!indicators) return
    const { AC, HP, fan } = indicators
    indicators[unit].status = data[level] === FULL
    const speed = speeds[data[place]]
    if (!speed || (oneTellsSpeed && HP.status !== (unit === 'HP'))) return
    fan.status = speed !== 'Off'
    // Turbo needs a compressor.
    fan.speed = speed === 'Turbo' && !AC.status && !HP.status ? 'High' : speed
  }
}

const twins = (make: Twins): Make => ({ airConditioner: readTwin(make, cooling), heatPump: readTwin(make, heating) })

/** By the `controller` of a unit, in lower case. */
const makes = new Map<string, Make>([
  ['default', { airConditioner: readUsual, heatPump: readHeatPump }],
  ['standard', { airConditioner: readUsual }],
  ['aventa', { airConditioner: readUsual }],
  ['ge', { airConditioner: readUsual, heatPump: readHeatPump }],
  ['gree', twins({ speeds: { 0: 'Off', 66: 'Low', 132: 'High', 200: 'Turbo' } })],
  ['houghton', twins({ speeds: { 0: 'Off', 66: 'Low', 132: 'Med', 200: 'High' }, oneTellsSpeed: true })],
])

function read(unit: keyof Make, hvacSvc: HvacSvc, frame: CanRxFrame): void {
  const [instance] = frame.data
  const { AirCon } = hvacSvc.Hvac
  const entry = AirCon?.[instance]
  if (entry) makes.get((entry.controller ?? 'default').toLowerCase())?.[unit]?.(hvacSvc, frame, entry)
  else if (AirCon) console.warn('No Aircon instance defined for', instance)
}

/** What the air conditioners and heat pumps of the rooms do. */
export const airConditionerStatuses = {
  ROUTE_AIR_CONDITIONER_STATUS(this: HvacSvc, frame: CanRxFrame): void {
    read('airConditioner', this, frame)
  },

  ROUTE_HEAT_PUMP_STATUS(this: HvacSvc, frame: CanRxFrame): void {
    read('heatPump', this, frame)
  },

  /** The fan of a Gree unit that swings: it is on when bit 0 says so, and runs by itself unless bit 2 forces it on. */
  ROOF_FAN_STATUS_1(this: HvacSvc, [instance, status]: CanData): void {
    const { swingFan } = this.services.RootState.circuits
    const room = this.Hvac.AirCon?.[instance]?.refName
    if (!swingFan || room === undefined || swingFan.room !== room) return
    this.services.choices.report(swingFan, { state: (status & 0b101) === 0b101 })
  },
}
