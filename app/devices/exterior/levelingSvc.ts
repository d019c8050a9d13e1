import { HwhLeveling } from '../../../classes/Leveling/HwhLeveling'
import { Leveling } from '../../../classes/Leveling/Leveling'
import type { LevelingButton, LevelingRecord } from '../../../classes/Leveling/LevelingSystem'
import { LippertLeveling } from '../../../classes/Leveling/LippertLeveling'
import { serviceWith } from '../../core/Service'
import type { MachineryKey } from './drive'

const makes = { 'Equalizer Systems': Leveling, HWH: HwhLeveling, Lippert: LippertLeveling }

/** The refNames of keys that end what a system does by itself. */
const stops = /^(abort|cancel|stop)/i

class CoachState {
  levelingSystem: Leveling | HwhLeveling | LippertLeveling | undefined
  /** The indicators are listed with their full names. */
  statusBoxExpanded = false
}

/** The leveling system of the coach. */
export class LevelingSvc extends serviceWith(CoachState) {
  /** Builds it from the section of a configuration. */
  initializeLeveling(record: LevelingRecord): void {
    const type = record.type ?? ''
    if (Object.hasOwn(makes, type)) this.levelingSystem = new makes[type as keyof typeof makes](record)
    else console.error(`Unknown leveling system: ${type}`)
  }

  /** Who reads what it tells: the system, unless one of its keys was touched since that message came. */
  get reader(): LevelingSvc['levelingSystem'] {
    const { levelingSystem: system, services } = this
    return system && !services.choices.isOutdated(system) ? system : undefined
  }

  // The makes that have messages of their own

  get hwh(): HwhLeveling | undefined {
    return this.levelingSystem instanceof HwhLeveling ? this.levelingSystem : undefined
  }

  get lippert(): LippertLeveling | undefined {
    return this.levelingSystem instanceof LippertLeveling ? this.levelingSystem : undefined
  }

  setParkBreak(isSet: boolean): void {
    this.hwh?.setParkBreak(isSet)
  }

  /** A key of the system. `touched` hears whether a finger has come or left. */
  levelingKey(button: LevelingButton, touched?: (isDown: boolean) => void): MachineryKey {
    const { levelingSystem: system, services } = this
    const switches = system?.utilityButtons.includes(button)
    return {
      drives: button,
      does: stops.test(button.refName ?? '') ? 'stops' : switches ? 'switches' : undefined,
      sends(event) {
        if (event !== 'press') return
        if (system) services.choices.choose(system, {})
        touched?.(true)
      },
      left: () => touched?.(false),
    }
  }
}
