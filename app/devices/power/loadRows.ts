/*
 * Turns the circuits and the managed loads of the coach into pairs of name and status for the
 * page. Fixed rows come first, each only if its circuit is there, then the remaining loads by
 * priority. A status is worked out afresh at each call from what other services have stored in the
 * circuits, and nothing is changed here.
 */
import type { Circuit } from '../../../common/circuit'
import { capitalize } from '../../core/filters'
import type { Services } from '../../services'
import type { PowerCtrl } from './powerCtrl'

type Row = [name: string, status: string]

/** The loads that may be shed, as the page of the energy management lists them. */
export const loadRows = {
  loadRows(this: PowerCtrl): Row[] {
    const { services } = this
    const { RootState, hvacSvc, powerSvc } = services
    const { circuits, emsDisableText } = RootState
    const { blockHeat, dishStatus, dryerStatus, electricStatus, waterHtrElectricStatus } = circuits
    const { name: burner, specialEmsFurnace } = hvacSvc.Hvac.aquahotBurner ?? {}
    // Without a configured burner this is true as well, as undefined differs from "Furnace".
    const hasHydronicHeat = specialEmsFurnace || burner !== 'Furnace'
    const status = (...loads: (Circuit | undefined)[]) => statusOf(services, loads)
    // A text for disabled management replaces the status of each load that goes through here.
    const managed = (...loads: (Circuit | undefined)[]) => emsDisableText ?? status(...loads)
    // The filter and the sort both make new arrays, so the service's own list keeps its order. The
    // lowest priority number comes first.
    const listed = powerSvc.emsLoads.filter(({ hide }) => !hide).toSorted((one, other) => one.priority - other.priority)
    const rows: (Row | false | undefined)[] = [
      // Heaters tell what they do also while nobody manages the energy.
      blockHeat && [blockHeat.name || 'Block Heater', status(circuits.blockHeaterStatus)],
      hasHydronicHeat && electricStatus && [electricStatus.name || 'Aqua-Hot Elec', status(electricStatus)],
      waterHtrElectricStatus &&
        !waterHtrElectricStatus.hide && [waterHtrElectricStatus.name || 'Water Htr', status(waterHtrElectricStatus)],
      dryerStatus && [dryerStatus.name || 'Dryer', managed(dryerStatus)],
      dishStatus && [dishStatus.name || 'Dish', managed(dishStatus)],
      ...['front', 'rear'].map((side): Row | undefined => {
        const load = floorLoad(services, side)
        return load && [load.name || `${capitalize(side)} Floor`, managed(load)]
      }),
      ...['rear', 'mid', 'front'].map((room): Row | undefined => {
        const loads = [circuits[`${room}ACStatus`], circuits[`${room}HPStatus`]]
        // Cooling and heat pump share one row, so either of them running shows "On". A room
        // without a key of its own gets no row, even if it has loads.
        return hvacSvc.hvacButtons?.includes(room) && loads.some(Boolean)
          ? [unitName(services, room), managed(...loads)]
          : undefined
      }),
      ...listed.map((load): Row => [load.dynamicNameDisplay || load.name, managed(load)]),
    ]
    return rows.filter(row => row !== undefined && row !== false)
  },
}

/** Of one load, or of several that serve the same purpose. */
function statusOf({ powerSvc }: Services, loads: (Circuit | undefined)[]): string {
  // A coach may lack one of the two circuits of a room, so the gaps go before anything is read
  // from them.
  const present = loads.filter(load => load !== undefined)
  const shed = present.find(({ shed, unpoweredOn }) => shed || unpoweredOn)
  // One running load outweighs a shed one. With the override on, a shed load counts as running
  // too.
  if (present.some(({ state }) => state) || (shed && powerSvc.emsOverride)) return 'On'
  if (!shed) return 'Off'
  // The load's own text for missing power shows only while there is none; with power back, or
  // without such a text, it says "Shed".
  return (!powerSvc.powerStatus() && shed.unpoweredText) || 'Shed'
}

function floorLoad({ RootState, dgnSvc, hvacSvc }: Services, side: string): Circuit | undefined {
  // Only an explicit false takes the floor away: an option that is missing leaves it in the list.
  const isThere = dgnSvc.disableOptions[`${side}FloorHeat`]?.state !== false
  return isThere && !hvacSvc.Hvac.floorHeat?.zones[side]?.hide ? RootState.circuits[`${side}FHStatus`] : undefined
}

/** "Rear A/C | H.P." */
function unitName({ hvacSvc }: Services, room: string): string {
  const { coolable, heatPump } = hvacSvc.climateZones[room] ?? {}
  return `${capitalize(room)} ${[coolable && 'A/C', heatPump && 'H.P.'].filter(Boolean).join(' | ')}`
}
