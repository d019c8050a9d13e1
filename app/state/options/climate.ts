import type { CanData } from '../../../common/can'
import type { CvCircuit } from '../../../common/circuit'
import { isRecord } from '../../../common/records'
import type { Services } from '../../services'
import type { BackendSvc } from '../backendSvc'
import { entryOf, writeField } from '../fields'
import type { Report } from '../variables'
import { showScreen } from './pages'
import type { SystemOption } from './SystemOption'

/** What a climate zone can do, or which rooms have floor heat. */
export function equipRoom(services: Services, option: SystemOption, { state, hide }: Report): void {
  // One room or a list.
  const rooms = [option.room ?? []].flat()
  if (option.system === 'floorHeat') for (const room of rooms) hideFloorHeat(services, room, hide)
  else for (const room of rooms) equipZone(services, room, String(option.system), state)
}

function hideFloorHeat({ hvacSvc, messageCenterSvc }: Services, room: string, hide: boolean): void {
  const zone = entryOf(hvacSvc.Hvac.floorHeat?.zones ?? {}, room)
  if (zone) zone.hide = hide
  if (hide) messageCenterSvc.releaseError('floorheatErr', `${room}floortempSensor`)
}

function equipZone(services: Services, room: string, ability: string, state: boolean): void {
  const { hvacSvc } = services
  const zone = hvacSvc.climateZones[room]
  if (!zone) return
  writeField(zone, ability, state)
  zone.autoOrOff = hvacSvc.autoOrOffButton(room)
  if (!zone.autoRemoveZone) return
  zone.hidden = zone.coolable === false && !zone.heatPump && !zone.aquaHot
  showClimateScreen(services)
}

/** Where no zone, floor or heater is left, the vent fans have a screen of their own in place of the climate. */
function showClimateScreen(services: Services): void {
  const { dgnSvc, hvacSvc } = services
  const pages = (hvacSvc.hvacButtons ?? []).map(button => hvacSvc.Hvac[button])
  const isAnyShown = pages.some(page => isRecord(page) && !page.hidden)
  showScreen(services, 'hvac', isAnyShown)
  if (dgnSvc.hasFans && !dgnSvc.fansHidden) showScreen(services, 'fans', !isAnyShown)
}

export const generatorClimate = {
  /** Which zone rests while the generator runs: it feeds only some of them. */
  processGenHvac(this: BackendSvc, variable: CvCircuit, [, , number]: CanData): void {
    const { hvacSvc, powerSvc } = this.services
    hvacSvc.roomLimitOnGen = (variable.maxRoomsOnGen as number | undefined) ?? 2
    hvacSvc.namedOnGen = number
    if (powerSvc.power.acPower?.genRun) hvacSvc.findLockedZone()
  },
}
