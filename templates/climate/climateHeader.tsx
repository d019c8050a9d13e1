import type { ComponentChildren } from 'preact'
import type { Services } from '../../app/services'
import type { HvacZone } from '../../classes/Hvac/HvacZone'
import { BoxHead } from '../parts/boxHead'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'

interface Header {
  icon: string
  title: string
  /** The zone on view, where it is none of the climate's own. */
  current?: string
  /** What stands at its end. */
  children?: ComponentChildren
}

/** The head of every climate page: its title, and the way to the other zones, to the floors and to the fans. */
export function ClimateHeader({ icon, title, current, children }: Header) {
  const services = useServices()
  const { RootState, hvacSvc } = services
  const open = (room: string) => RootState.changeScreen('hvac', 'footer', room)
  return (
    <>
      <BoxHead icon={icon} title={title}>
        {children}
      </BoxHead>
      <Zones zones={zonesOf(services)} current={current ?? hvacSvc.currentHvacZone} choose={open} idle="hvacZoneBttn" />
    </>
  )
}

/** What the coach has to choose from. */
function zonesOf({ backendSvc: { views }, dgnSvc, hvacSvc }: Services): [room: string, name: string][] {
  const { Hvac, currentHvacZone, hvacButtons = [], singleZone } = hvacSvc
  const recordOf = (room: string) => (Hvac[room] ?? {}) as Partial<HvacZone>
  if (!views.hvac && hvacButtons.length < 2 && !recordOf(currentHvacZone).showSingleNavButton) return []
  const rooms = hvacButtons.filter(room => {
    const { hidden, showSingleNavButton } = recordOf(room)
    return !hidden && (!singleZone || showSingleNavButton || dgnSvc.hasFans)
  })
  const zones = rooms.map((room): [string, string] => [room, room === 'floorHeat' ? 'Floor' : hvacSvc.nameOf(room)])
  return dgnSvc.hasFans && !dgnSvc.fansHidden && !views.fans ? [...zones, ['fans', 'Fans']] : zones
}
