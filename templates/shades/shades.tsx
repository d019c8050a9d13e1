/*
 * Lays out the shades page: zone keys, a lock notice and the room's master in the first box, then
 * a box for each shade in roomShades. The room is shared state in shadeSvc: choosing a zone writes
 * currentShadeZone, and the master is looked up from it. The keys themselves come from ShadeSides,
 * for master and single shade alike.
 */
import { capitalize } from '../../app/core/filters'
import { markup } from '../../app/core/markup'
import { hasLock } from '../../app/devices/shades/shadeLocks'
import { BoxHead } from '../parts/boxHead'
import { Notice } from '../parts/notice'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'
import { ShadeSides } from './shadeSides'

/** The shades of the coach, room by room, each in a box of its own. */
export function Shades() {
  const { backendSvc, shadeSvc } = useServices()
  const { currentShadeZone, roomButtons, shadeButtons = [] } = shadeSvc
  // With one room or none there is nothing to choose, so the zones get an empty list.
  const rooms = roomButtons.length > 1 ? shadeButtons : []
  const choose = (room: string) => {
    shadeSvc.currentShadeZone = room
  }
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon={`img/${backendSvc.icons.shades}`} title="Shades" />
        <Zones zones={rooms.map(room => [room, nameOf(room)])} current={currentShadeZone} choose={choose} />
        <Lock />
        <Master room={currentShadeZone} />
      </section>
      {shadeSvc.roomShades.map(([name, shade]) => (
        <section key={name} class="contentBox shadeBorder">
          <BoxHead title={<span class="shadeName">{markup(shade.shadeName)}</span>} />
          <ShadeSides name={name} title={shade.shadeName ?? name} />
        </section>
      ))}
    </div>
  )
}

/**
 * A name with a slash is put in capitals as a whole, so 'bed/bath' becomes 'BED/BATH'; others go
 * through capitalize.
 */
const nameOf = (room: string) => (room.includes('/') ? room.toUpperCase() : capitalize(room))

function Master({ room }: { room: string }) {
  const { shadeSvc } = useServices()
  const name = shadeSvc.masterOf(room)
  const master = shadeSvc.shades[name]
  // ShadeSides reads fields of the shade without checking that it exists, so a room without a
  // master must stop here.
  if (!master || master.hide === true) return null
  const title = `${nameOf(room)} Master`
  return (
    <>
      {title}
      <ShadeSides name={name} title={title} />
    </>
  )
}

/** Why some keys rest, on a page with shades that have a lock. */
function Lock() {
  const { SocketSvc, shadeSvc } = useServices()
  // One shade with a lock in either direction is enough for the notice to be considered; it then
  // shows only while passed is false.
  if (!shadeSvc.roomShades.some(([, shade]) => hasLock(shade, 'up') || hasLock(shade, 'down'))) return null
  // Over the remote connection the fixed reason takes precedence over shadeMessage.
  const reason = SocketSvc.activeSocket() === 'remote' ? 'Locked when remote' : shadeSvc.shadeMessage
  return <Notice isShown={!shadeSvc.passed}>{markup(reason)}</Notice>
}
