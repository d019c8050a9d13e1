import type { AirConEntry, ZoneStatuses } from '../../../classes/Hvac/HvacZone'
import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { without } from '../../config/refNames'
import type { VentFan } from './VentFan'
import type { VentFanSvc } from './ventFanSvc'

const NO_DATA = 0xff
/** Of the lid. */
const [OPEN, CLOSED] = [1, 2]
const [DRY, RAINS, OVERRIDDEN] = [0, 1, 2]
const rainTexts = ['', '! RAIN DETECTED !', '! RAIN OVERRIDE MODE !']

/** The half percents between which a fan runs at a speed. On a border it is at none. */
type Ranges = [speed: string, above: number, below: number][]
const twoSpeeds: Ranges = [
  ['Low', 0, 100],
  ['High', 100, NO_DATA],
]
const threeSpeeds: Ranges = [
  ['Low', 0, 100],
  ['Mid', 100, 150],
  ['High', 150, NO_DATA],
]

export const ventFanStatuses = {
  /** Some fans hang on a thermostat, and some cannot run by themselves while a room that lists them heats or cools. */
  followZone(this: VentFanSvc, room: string, [, operation]: CanData): void {
    const { choices, hvacSvc } = this.services
    const { climateZones } = hvacSvc
    const { disable, fanControlName = '' } = climateZones[room]
    const own = this.fans[fanControlName]?.fanModes
    if (own && room.includes('Fan')) choices.report(own, { currentMode: operation === 0 ? 'manual' : 'auto' })
    for (const name of disable?.fans ?? []) {
      const modes = this.fans[name]?.fanModes
      if (modes?.auto?.disableCondition !== 'hvac') continue
      const listing = Object.values(climateZones).filter(({ disable }) => disable?.fans?.includes(name))
      modes.auto.disabled = listing.some(({ statuses }) => isActive(statuses))
      if (modes.auto.disabled) modes.currentMode = 'manual'
    }
  },

  /** Some vent fans report as air conditioners do: operation, lid, speed and rain, in bytes 1, 2, 4 and 6. */
  reportFanStatus(this: VentFanSvc, data: CanData, units: Record<string, AirConEntry> = {}): void {
    const [instance, operation, lid, , level, , rain] = data
    const unit = units[instance]
    if (!unit || operation === NO_DATA) return
    const name = without(unit.refName, 'Status')
    const fan = this.fans[name]
    const isRunning = operation > 0
    const [up, down] = partsOf(this, name, 'Up', 'Down')
    if (lid === OPEN || lid === CLOSED) {
      this.services.choices.report(up, { state: lid === OPEN })
      this.services.choices.report(down, { state: lid === CLOSED })
    }
    readDirection(this, name, operation)
    readSpeed(this, name, isRunning && !fan?.variableSpeeds ? level : 0)
    if (!fan) return
    readRain(this, fan, rain)
    const tellsSpeed = isRunning || 'ignoreVentFanPowerState' in fan
    if (tellsSpeed && fan.variableSpeeds?.includes(level / 2)) {
      fan.fanSpeed = level / 2
      this.fanSpeed = fan.fanSpeed
    }
    if (!fan.ignoreVentFanPowerState) this.services.choices.report(fan, { state: isRunning })
  },

  /** A fan or a lid on an output of its own. Where a variable tells of the lid, that counts. */
  dcDimVentFanLidStatus(this: VentFanSvc, circuit: Circuit, refName: string, level: number): void {
    const isLid = /Up|Down/.test(refName)
    const lid = isLid && this.services.RootState.circuits[`${without(refName, 'Up', 'Down')}LidStatus`]
    this.services.choices.report(circuit, { state: lid ? lid.state === Number(refName.includes('Up')) : level !== 0 })
  },
}

const isActive = ({ auto, aquaHotStatus, heatPumpStatus, coolStatus }: ZoneStatuses) =>
  auto || aquaHotStatus || heatPumpStatus || coolStatus

/** The circuits that tell of a fan's parts. What the configuration lacks is made. */
function partsOf({ services }: VentFanSvc, name: string, ...parts: string[]): Circuit[] {
  const { circuits } = services.RootState
  return parts.map(part => {
    const refName = `${name}${part}`
    circuits[refName] ??= { refName, state: false }
    return circuits[refName]
  })
}

/** An option of the coach may hold a fan in one direction. */
function readDirection({ services }: VentFanSvc, name: string, operation: number): void {
  const { [`${name}Intake`]: intake, [`${name}Exhaust`]: exhaust } = services.RootState.circuits
  if (!intake || !exhaust || intake.optControlled || exhaust.optControlled) return
  const [isExhaust, isIntake] = [operation === (exhaust.onStatus ?? 1), operation === (intake.onStatus ?? 2)]
  // A MaxxFan counts the other way round.
  intake.state = intake.maxxFan ? isExhaust : isIntake
  exhaust.state = intake.maxxFan ? isIntake : isExhaust
}

function readSpeed(ventFanSvc: VentFanSvc, name: string, level: number): void {
  const { circuits } = ventFanSvc.services.RootState
  if (!circuits[`${name}Low`]) partsOf(ventFanSvc, name, 'Low', 'Mid', 'High')
  for (const [speed, above, below] of circuits[`${name}Mid`] ? threeSpeeds : twoSpeeds) {
    const circuit = circuits[`${name}${speed}`]
    if (circuit) circuit.state = level > above && level < below
  }
}

function readRain(ventFanSvc: VentFanSvc, fan: VentFan, rain: number): void {
  ventFanSvc.maxxRainSensor = {
    rainInactive: rain === DRY,
    rainActive: rain === RAINS,
    rainOverride: rain === OVERRIDDEN,
    rainText: rainTexts[rain] ?? '',
  }
  Object.assign(fan, ventFanSvc.maxxRainSensor)
}
