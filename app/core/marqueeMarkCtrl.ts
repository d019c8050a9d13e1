import type { Services } from '../services'
import { Service } from './Service'

/** In ms: the page comes up as the banner closes. */
const MOVEMENT = 300

/** Opens and closes the status banner. */
export class MarqueeMarkCtrl extends Service {
  /** Only the banner's lower edge is in view. */
  closed = false
  readonly #autoClose = this.services.timers.create()

  constructor(services: Services) {
    super(services)
    services.SocketSvc.on('ready', () => this.#closeOnceLoaded())
  }

  setHeader(closed: boolean): void {
    this.closed = closed
  }

  /** What the owner has chosen stays until the next connection. */
  toggleHeader(): void {
    this.#autoClose.stop()
    this.services.gestures.settle()
    this.setHeader(!this.closed)
  }

  /** Closes the banner when the panel is connected and knows its coach. */
  #closeOnceLoaded(): void {
    // A download begins a few seconds after the link is ready.
    this.#autoClose.after(4500, () =>
      this.#autoClose.every(1000, () => {
        if (this.#isLoaded()) this.#autoClose.after(1000, () => this.#close())
      }),
    )
  }

  #isLoaded(): boolean {
    const { configLoaderSvc, SocketSvc } = this.services
    const { downloading, writingConfig, writeLocked, downloadingFailure } = configLoaderSvc
    const loading = downloading || writingConfig || writeLocked || downloadingFailure
    return !loading && SocketSvc.isReady() && SocketSvc.configDataReady
  }

  #close(): void {
    const { gestures } = this.services
    if (gestures.isTouched) {
      this.#autoClose.after(1000, () => this.#close())
      return
    }
    gestures.settle(MOVEMENT)
    this.setHeader(true)
    console.log('Closed Header.')
  }
}
