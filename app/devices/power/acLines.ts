import type { AcReadings } from '../../../classes/Power/Power'
import type { PowerCtrl } from './powerCtrl'

interface AcLine extends AcReadings {
  name: string
}

export const acLines = {
  /** A power monitor names the shore also while the generator feeds the coach through it. */
  isOnShore(this: PowerCtrl): boolean {
    const { active, specialActive } = this.services.powerSvc.power.acPower ?? {}
    return active === 'shore' && !specialActive
  },

  /** In hertz, while it gives power: the lines are told of whatever feeds the coach. */
  generatorFrequency(this: PowerCtrl): string | undefined {
    const { generator, genRun } = this.services.powerSvc.power.acPower ?? {}
    return genRun && !this.isOnShore() ? generator?.leg1?.out?.frequency : undefined
  },

  /** How much the shore gives, in amperes. */
  shoreAmperes(this: PowerCtrl): number | string {
    const { RootState, powerSvc } = this.services
    return RootState.emsDisableText ?? powerSvc.power.acPower?.shoreBreakerSize ?? '--'
  },

  /** The lines of the source that feeds the coach. An inverter tells nothing of its own. */
  acLines(this: PowerCtrl): AcLine[] {
    const { powerSvc } = this.services
    const source = powerSvc.activeSource()
    return (['leg1', 'leg2'] as const).flatMap((leg, i) => {
      const { displayName: name = `Line ${i + 1}`, hide } = powerSvc.power.acPower?.inverter?.[leg] ?? {}
      const { volts, current, frequency } = source?.[leg]?.out ?? {}
      return hide ? [] : { name, volts: volts || '---', current: current || '---', frequency: frequency || '0.0' }
    })
  },
}
