import { capitalize } from '../../app/core/filters'
import { markup } from '../../app/core/markup'
import type { Shade } from '../../app/devices/shades/Shade'
import { isLocked } from '../../app/devices/shades/shadeLocks'
import { Icon } from '../parts/icon'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'
import { ShadeSides } from './shadeSides'

/** The shades of the coach, room by room, each in a box of its own. */
export function Shades() {
  const { backendSvc, shadeSvc } = useServices()
  const { currentShadeZone, roomButtons = [], shadeButtons = [] } = shadeSvc
  const rooms = roomButtons.length > 1 ? shadeButtons : []
  const choose = (room: string) => {
    shadeSvc.currentShadeZone = room
  }
  return (
    <div class="contentArea">
      <section class="contentBox">
        <header>
          <Icon path={`img/${backendSvc.icons.shades}`} />
          Shades
        </header>
        <Zones zones={rooms.map(room => [room, nameOf(room)])} current={currentShadeZone} choose={choose} />
        <Master room={currentShadeZone} />
      </section>
      {shadeSvc.roomShades.map(([name, shade]) => (
        <section key={name} class="contentBox">
          <header>{markup(shade.shadeName)}</header>
          <Lock shade={shade} />
          <ShadeSides name={name} title={shade.shadeName ?? name} />
        </section>
      ))}
    </div>
  )
}

const nameOf = (room: string) => (room.includes('/') ? room.toUpperCase() : capitalize(room))

function Master({ room }: { room: string }) {
  const { shadeSvc } = useServices()
  const name = shadeSvc.masterOf(room)
  const master = shadeSvc.shades[name]
  if (!master || master.hide === true) return null
  const title = `${nameOf(room)} Master`
  return (
    <>
      {title}
      <ShadeSides name={name} title={title} />
    </>
  )
}

/** Why some keys of a shade rest. */
function Lock({ shade }: { shade: Shade }) {
  const { SocketSvc, shadeSvc } = useServices()
  if (!isLocked(shadeSvc, shade, 'up') && !isLocked(shadeSvc, shade, 'down')) return null
  const reason = SocketSvc.activeSocket() === 'remote' ? 'Locked when remote' : shadeSvc.shadeMessage
  return <p class="quiet">{markup(reason)}</p>
}
