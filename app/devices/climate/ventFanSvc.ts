import type { Circuit } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import type { Rain, VentFan } from './VentFan'
import { ventFanCommands } from './ventFanCommands'
import { ventFanStatuses } from './ventFanStatuses'

const operations = [ventFanCommands, ventFanStatuses] as const
export interface VentFanSvc extends Joined<typeof operations> {}

const speeds = [
  { part: 'High', name: 'High' },
  { part: 'Mid', name: 'Med' },
  { part: 'Low', name: 'Low' },
]

class CoachState {
  fans: Record<string, VentFan> = registry()
  /** The speed that a fan has told last, in percent, for the expressions of configurations. */
  fanSpeed = 0
  /** What the rain sensor that spoke last has told, for the expressions of configurations. */
  maxxRainSensor: Rain = { rainInactive: true, rainActive: false, rainOverride: false, rainText: '' }
}

/** The vent fans in the roof, with their lids. */
export class VentFanSvc extends serviceWith(CoachState) {
  /** What at least one fan has. */
  get overView() {
    const has = (name: keyof NonNullable<VentFan['attribute']>) =>
      Object.values(this.fans).some(({ attribute }) => attribute?.[name])
    return {
      hasTimer: has('hasTimer'),
      hasIntakeAndExaust: has('hasIntakeAndExaust'),
      hasLids: has('hasLid'),
      hasFanModes: has('hasFanModes'),
    }
  }

  /** All fans, those with `hide` among them, which the options of the coach may have changed. */
  getCurrentFans(): VentFan[] {
    const { disableOptions } = this.services.dgnSvc
    const fans = Object.values(this.fans)
    for (const fan of fans) fan.hide = disableOptions[fan.refName]?.state ?? fan.hide
    return fans
  }

  /** Whether a fan runs; null for one without a power of its own. */
  fanPowerState(refName: string): boolean | null {
    const fan = this.fans[refName]
    if (!fan?.power && !(fan?.on && fan.off)) return null
    // Between two of its speeds it tells none.
    return Boolean(fan.state || this.speedOf(fan))
  }

  /** The speed at which a fan runs, if it tells one. */
  speedOf({ refName }: VentFan): string | undefined {
    return speeds.find(({ part }) => this.services.RootState.circuits[`${refName}${part}`]?.state)?.name
  }

  /** What the sensor measures that a fan goes by; "--" while that is not known. */
  temperatureOf({ fanModes }: VentFan): number | string {
    return this.services.hvacSvc.zoneTemp[Number(fanModes?.auto.thermostatCircuit)] ?? '--'
  }

  // What a fan has, asked once its circuits are known

  hasFanTimer(fan: Circuit): boolean {
    return 'timer' in fan
  }

  hasIntakeAndExaust(fan: Circuit): boolean {
    return Boolean(fan.fanExhaust && fan.fanIntake)
  }

  /** How many speeds can be chosen; true for any. */
  fanHasSpeedSelection({ high, mid, low, variableSpeeds }: VentFan): number | boolean {
    if (high && low) return mid ? 3 : 2
    return Boolean(variableSpeeds)
  }

  /** A lid has a circuit for each of its states, or commands of the fan. */
  fanHasLid(refName: string): boolean {
    const { circuits } = this.services.RootState
    const [up, down, fan] = [circuits[`${refName}Up`], circuits[`${refName}Down`], circuits[refName]]
    if (up && down) return 'state' in up && 'state' in down
    return Boolean(fan?.fanUpPress && fan.fanDownPress)
  }

  fanPowerToggleable(fan: Circuit): boolean {
    return Boolean((fan.power || (fan.on && fan.off)) && 'state' in fan)
  }

  /** Speeds, directions and lids are circuits of type "fan" too. */
  isValidFan({ refName, name = '' }: Circuit): boolean {
    return !/^(Low|High)$|Up|Down/.test(name) && !/Mid|Intake|Exhaust/.test(refName)
  }

  fanHasModes(fan: Circuit): boolean {
    return 'fanModes' in fan
  }
}

addOperations(VentFanSvc, operations)
