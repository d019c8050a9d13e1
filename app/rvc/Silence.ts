import type { Timer } from '../../common/timers'
import { Service } from '../core/Service'
import type { Services } from '../services'

/** In seconds: for how long a module holds a message back whose filter doesn't tell, and what a device takes by itself. */
const USUAL_PAUSE = 60
const PACE = 15

/** Tells a device that has fallen silent from one that only says the same again, which the module holds back for a while. */
export class Silence extends Service {
  /** When the coach was within hearing again, in ms of `performance.now()`. */
  #hearsSince = 0

  constructor(services: Services) {
    super(services)
    for (const { listeners } of [services.bleSocketSvc, services.webSocketSvc]) {
      listeners.on('ready', () => {
        this.#hearsSince = performance.now()
      })
    }
  }

  /** Does what `awaitSilence` of `SocketSvc` says. */
  await(timer: Timer, ms: number, action: () => void): void {
    const { SocketSvc, socketCanSvc } = this.services
    const { reading } = socketCanSvc
    const { DGN = '', at = performance.now() } = reading ?? {}
    const left = () => Math.max(at, this.#hearsSince) + Math.max(ms, this.#pauseOf(DGN)) - performance.now()
    const wait = () => {
      timer.after(SocketSvc.isReady() ? Math.max(left(), 0) : ms, () => {
        if (!SocketSvc.isReady() || left() > 0) return wait()
        if (reading) socketCanSvc.latest.miss(reading)
        action()
      })
    }
    wait()
  }

  /** In ms: for how long nothing may be heard of a device that says the same message again and again. */
  #pauseOf(DGN: string): number {
    const { SocketSvc, bleSocketSvc, webSocketSvc } = this.services
    const kind = SocketSvc.activeSocket()
    const { canPrep } = { local: bleSocketSvc, remote: webSocketSvc }[kind]
    return 1000 * ((canPrep?.pauseOf(DGN, kind) ?? USUAL_PAUSE) + PACE)
  }
}
