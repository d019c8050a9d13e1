import type { Circuit } from '../../../common/circuit'
import { Service } from '../../core/Service'

/** The vent fans. So far it keeps only the fans that a configuration names. */
export class VentFanSvc extends Service {
  fans: Record<string, Circuit> = {}
  /** What at least one of them has. */
  overView = { hasTimer: false, hasIntakeAndExaust: false, hasLids: false, hasFanModes: false }

  hasFanTimer(fan: Circuit): boolean {
    return 'timer' in fan
  }

  hasIntakeAndExaust(fan: Circuit): boolean {
    return Boolean(fan.fanExhaust && fan.fanIntake)
  }

  /** How many speeds can be chosen; true for any. */
  fanHasSpeedSelection({ high, mid, low, variableSpeeds }: Circuit): number | boolean {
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
