/*
 * Works out, from a zone's record and the circuits of the coach, what runs there, whether loads
 * are shed, whether hydronic heat lacks a source and whether the temperature reading fails.
 * Nothing is stored here, so every answer reflects the state at the time of the call. The list of
 * running things and the check for a missing source both come down to the same judgement of burner
 * and electric element, which keeps the two consistent.
 */
import type { HvacZone } from '../../../classes/Hvac/HvacZone'
import type { Circuit } from '../../../common/circuit'
import { isPicture } from '../../core/markup'
import type { Services } from '../../services'
import type { HvacPaneCtrl } from './hvacPaneCtrl'

/** Something that runs in a zone now. */
interface Running {
  name: unknown
  icon: string
  cools?: boolean
}

/** The circuits of a zone that energy management may switch off, each behind the name of its room. */
const loads = ['ACStatus', 'HPStatus', 'AC', 'HP', 'AC2', 'HP2', 'CBStatus', 'HVACStatus', 'DehumidStatus']

/** What runs in a zone, and what keeps it from running. */
export const zoneReadings = {
  runningIn(this: HvacPaneCtrl, room: string): Running[] {
    const zone = this.services.hvacSvc.climateZones[room]
    // Only a missing `tm510State` counts as true. When it is false, the entries for cooling and
    // the heat pump are left out, while the others still appear.
    const { customButton, images = {}, indicators, tm510State = true } = zone
    const running: Running[] = []
    // Entries keep the order of the calls below. Without a usable picture the icon falls back to a
    // path, so "cool" gives "img/vardane/cool.svg".
    const add = (isOn: unknown, name: unknown, picture: unknown, icon: string, cools = false) => {
      if (isOn) running.push({ name, icon: isPicture(picture) ? picture : `img/vardane/${icon}.svg`, cools })
    }
    const heater = this.services.hvacSvc.heaterName()
    add(hasHydronicHeat(this, room, zone), heater, images.aquaHot?.indicator, 'tankHeater')
    add(indicators.AC.status && tm510State, 'cooling', images.cool?.indicator, 'cool', true)
    add(indicators.HP.status && tm510State, 'heating', images.heatPump?.indicator, 'heat')
    add(zone.varioHeatIndicator, 'VarioHeat', images.varioHeat?.indicator, 'FurnaceRed')
    add(indicators.Cust.status, customButton?.name, customButton?.indicator, 'auto')
    add(zone.nightIndicator, 'night', undefined, 'night')
    add(zone.dehumidIndicator, 'drying', undefined, 'dehumid')
    return running
  },

  /** Energy management has switched off something that the zone needs. */
  showShedIndicator(this: HvacPaneCtrl, room: string): boolean {
    const { RootState, hvacSvc, powerSvc } = this.services
    if (powerSvc.emsOverride) return false
    // The list of loads counts only for zones that ask for it; the circuits named in `loads` are
    // checked for every zone.
    const watched = hvacSvc.climateZones[room].checkDcDimForEms ? powerSvc.emsLoads : []
    return (
      watched.some(({ room: own, shed, targetRoom }) => (own ?? targetRoom) === room && shed) ||
      loads.some(load => RootState.circuits[`${room}${load}`]?.shed)
    )
  },

  /** The zone wants heat from the hydronic heater, and nothing heats that. */
  noAquaHotSource(this: HvacPaneCtrl, { heatable, indicators, statuses }: HvacZone): boolean {
    if (!heatable || /^furnace$/i.test(this.services.hvacSvc.Hvac.aquahotBurner?.name ?? '')) return false
    const { aquaHotStatus, auto, heatPumpStatus } = statuses
    // A heat pump or automatic mode counts only while the hydronic indicator is on, since either
    // may heat without it.
    const wantsHeat = aquaHotStatus || ((heatPumpStatus || auto) && indicators.AH.status)
    return Boolean(wantsHeat) && !hasHeatSource(this.services)
  },

  tempSensorErrorPresent(this: HvacPaneCtrl, zone: HvacZone): boolean {
    const { components, hideCurrTemp, remoteTempSensorError, showTempErr, temp } = zone
    // A reading of "--" is an error only where the temperature would be seen; a remote sensor's
    // error counts regardless.
    const showsTemperature = components.temperature && (!hideCurrTemp || showTempErr)
    return Boolean(remoteTempSensorError || (temp === '--' && showsTemperature))
  },
}

function hasHydronicHeat(ctrl: HvacPaneCtrl, room: string, zone: HvacZone): unknown {
  const { RootState, dgnSvc, hvacSvc } = ctrl.services
  const { aquaHot, indicators, statuses } = zone
  const hasReport = RootState.circuits[`${room.toLowerCase()}AHStatus`]?.state
  // A report from the room's own circuit is enough by itself; the indicator counts only if a
  // source is not found missing.
  if (aquaHot === false || !(hasReport || (indicators.AH.status && !ctrl.noAquaHotSource(zone)))) return false
  if (!hvacSvc.Hvac.aquahotBurner?.dalwynFurnaceName) return true
  return dgnSvc.hvacUtilities.interiorHeat?.state && statuses.aquaHotStatus && hasHeatSource(ctrl.services)
}

/** Whether a burner or an electric element is on. One that says nothing of itself may well be. */
function hasHeatSource({ RootState: { circuits } }: Services): boolean {
  const { nonRvcAquaHot, waterHtrElectric } = circuits
  if (isShown(nonRvcAquaHot) && waterHtrElectric && !nonRvcAquaHot.state && !waterHtrElectric.state) return false
  const states = sourceStates(circuits)
  // With no states to go by, the answer is yes, so silence raises no warning.
  return states.length === 0 || states.some(Boolean)
}

function sourceStates(circuits: Services['RootState']['circuits']): unknown[] {
  const { diesel, electric, electricStatus, electricStatusHigh: high, electricStatusLow: low } = circuits
  if (isShown(diesel) && diesel.AHActive !== undefined) {
    // Only an explicit false means off: a diesel with false and an electric without `AHActive`
    // give [false, true], hence a source.
    return [diesel, ...(electric ? [electric] : [])].map(({ AHActive }) => AHActive !== false)
  }
  // The single status comes first, then the low and high pair if both exist, then the plain
  // circuit; flattening makes each case one list.
  const elements = [electricStatus ? [electricStatus] : low && high ? [low, high] : (electric ?? [])].flat()
  if (isShown(diesel)) return [diesel, ...elements].map(({ state }) => state)
  // One hidden element empties the whole list, which the caller takes as a possible source.
  return elements.every(isShown) ? elements.map(({ state }) => state) : []
}

const isShown = (circuit: Circuit | undefined): circuit is Circuit => circuit !== undefined && circuit.hide !== true
