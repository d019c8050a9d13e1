import type { Socket } from 'socket.io'
import type { Tell } from './Tell'

/** Where support people follow the logs of panels whose owners have let them in. */
export class SupportRooms {
  /** The lines of every room that a panel is in, by its number. */
  readonly open = new Map<string, string[]>()

  constructor(readonly tell: Tell = () => {}) {}

  join(panel: Socket): void {
    let room = ''
    panel.on('join', ({ channel }: { channel: string }) => {
      room = channel
      this.open.set(room, [])
      this.tell(`remote help in room ${room}`)
    })
    panel.on('logEmitter', ({ data }: { data: unknown }) => this.open.get(room)?.push(JSON.stringify(data)))
    panel.on('leave', () => {
      this.open.delete(room)
      this.tell(`no remote help in room ${room} any more`)
    })
  }
}
