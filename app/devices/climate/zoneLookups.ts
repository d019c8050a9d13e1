import { type HvacZone, isSame, type ZoneStatuses } from '../../../classes/Hvac/HvacZone'
import { fieldOf } from '../../../common/records'
import { initialCaps } from '../../core/filters'
import { holds } from '../../state/conditions'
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

  /**
   * What a room is set to. Without a thermostat, its circuits tell that as far as it has any: while none for a speed of its fan
   * is on, that runs by itself. A touch comes first, until they have had time to tell it.
   */
  statusesOf(this: HvacSvc, room: string): ZoneStatuses {
    const { statuses, type } = this.climateZones[room]
    if (type !== 'nonRvc') return statuses
    const isOn = (name: string) => {
      const circuit = this.services.RootState.circuits[room + name]
      return circuit && Boolean(circuit.state)
    }
    const speeds = ['High', 'Med', 'Low'].filter(speed => isOn(`Fan${speed}`) !== undefined)
    return {
      ...statuses,
      coolStatus: isOn('Cool') ?? statuses.coolStatus,
      heatPumpStatus: isOn('Heat') ?? statuses.heatPumpStatus,
      fanSp: speeds.length > 0 ? (speeds.find(speed => isOn(`Fan${speed}`)) ?? 'Auto') : statuses.fanSp,
      ...this.services.choices.chosen(statuses),
    }
  },

  /** What the owner calls a room. It may have another name in some floor plans. */
  nameOf(this: HvacSvc, room: string): string {
    const zone = (this.Hvac[room] ?? {}) as Partial<HvacZone>
    const inPlan = fieldOf(zone, `${this.services.RootState.selectedFloorPlan}display`)
    return String(inPlan ?? zone.display ?? initialCaps(room))
  },

  /** What the owner calls the hydronic heater. */
  heaterName(this: HvacSvc): string | undefined {
    const { aquahotBurner } = this.Hvac
    return aquahotBurner?.displayName ?? aquahotBurner?.name
  },

  /** The name of the furnace that heats a zone, where and while it has one in place of the hydronic heater. */
  checkFurnaceText(this: HvacSvc, { furnaceText, furnaceTextCondition, refName }: HvacZone): string | undefined {
    return holds(this.services, refName, furnaceTextCondition) ? furnaceText : undefined
  },
}
