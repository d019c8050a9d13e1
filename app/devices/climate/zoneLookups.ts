import { type HvacZone, isSame } from '../../../classes/Hvac/HvacZone'
import type { Condition } from '../../../common/circuit'
import { initialCaps } from '../../core/filters'
import { chosen, holds } from '../../state/conditions'
import type { HvacSvc } from './hvacSvc'

/** What other climate code and the screens ask about the zones. */
export const zoneLookups = {
  /** The room that a thermostat serves itself, not only with one of its heaters; undefined also for a hidden one. */
  findZone(this: HvacSvc, instance: number): string | undefined {
    const found = Object.entries(this.climateZones).find(
      ([room, { altZone, altZoneCondtion, zone }]) =>
        isSame(zone, instance) || (isSame(altZone, instance) && holds(this.services, room, altZoneCondtion)),
    )
    return found && !found[1].hidden ? found[0] : undefined
  },

  /** What the owner calls a room. It may have another name in some floor plans. */
  nameOf(this: HvacSvc, room: string): string {
    const { [`${this.services.RootState.selectedFloorPlan}display`]: inPlan, display } = (this.Hvac[room] ??
      {}) as Partial<HvacZone>
    return String(inPlan ?? display ?? initialCaps(room))
  },

  /** The text on the heat key of a zone, by its name; on the home screen only where it is a furnace. */
  checkFurnaceText(this: HvacSvc, furnaceCondition: Condition | undefined, name = '', isWidget = false): string | null {
    if (holds(this.services, name, furnaceCondition)) {
      const zone = Object.values(this.climateZones).find(zone => zone.name === name)
      return zone?.furnaceText ?? ''
    }
    const burner = this.Hvac.aquahotBurner
    return isWidget ? null : (burner?.displayName ?? burner?.name ?? '')
  },

  /**
   * Finds the zone that the running generator does not feed: the one that the coach names, if it names any, and whose
   * condition holds.
   */
  findLockedZone(this: HvacSvc): void {
    this.activeDisabled = ''
    for (const [room, { genOvrdeZone, genOvrdeCondition }] of Object.entries(this.climateZones)) {
      if (genOvrdeZone === undefined || genOvrdeZone !== (this.namedOnGen ?? genOvrdeZone)) continue
      const applies = !genOvrdeCondition?.conditional || chosen(this.services, room, genOvrdeCondition) === true
      if (applies) this.activeDisabled = initialCaps(room)
    }
    this.disabledStatus = this.activeDisabled
    this.raiseGenError()
  },
}
