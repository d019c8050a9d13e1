/** In percent per second: to a level that was asked for, and while somebody holds the key. */
const FADE = 200
const RAMP = 25
/** A ramp never makes it dark. */
const DIMMEST = 5
/** Stands for the level that it had when it was last on. */
const LAST_LEVEL = 251
const UNLIMITED = 255

/** A lamp, pump or relay of the coach. */
export class Output {
  lastCommand = 0
  locked = false
  #target: number
  #speed = FADE
  #lastLevel = 100
  #ramp: 'up' | 'down' | undefined
  #lastRamp: 'up' | 'down' = 'up'
  /** What it does by itself after some seconds. */
  #next: { level: number; seconds: number } | undefined
  /** Seconds that it still flashes. */
  #flashes = 0

  constructor(
    readonly fades: boolean,
    /** In percent; on its way while it fades. */
    public level = 0,
  ) {
    this.#target = level
  }

  get isOn(): boolean {
    return this.#target > 0 || this.#flashes > 0
  }

  /** It has the level that it was told to have. */
  get isSettled(): boolean {
    return !this.#ramp && this.level === this.#target
  }

  set(level: number, speed = FADE): void {
    this.#ramp = undefined
    this.#next = undefined
    this.#flashes = 0
    this.#speed = speed
    this.#target = this.fades || !level ? level : 100
    if (level) this.#lastLevel = level
  }

  turn(isOn: boolean): void {
    this.set(isOn ? 100 : 0)
  }

  /** Does what a command says; level and duration are in the units of the bus. */
  obey(command: number, level: number, duration: number): void {
    if (this.locked && command !== 0x22) return
    this.lastCommand = command
    const wanted = level === LAST_LEVEL ? this.#lastLevel : Math.min(level, 200) / 2
    switch (command) {
      case 0x00: // level
        this.set(wanted)
        break
      case 0x01: // on
        this.#switchOn(wanted, duration)
        break
      case 0x02: // on later
        this.#next = { level: wanted, seconds: secondsOf(duration) }
        break
      case 0x03: // off
      case 0x06: // off, for a later recall
        this.set(0)
        break
      case 0x04:
        this.#stop()
        break
      case 0x05: // on or off
        if (this.isOn) this.set(0)
        else this.#switchOn(wanted, duration)
        break
      case 0x11: // level, slowly
        this.set(wanted, RAMP)
        break
      case 0x12: // on or off, slowly
        this.set(this.isOn ? 0 : wanted, RAMP)
        break
      case 0x13:
        this.#startRamp('up')
        break
      case 0x14:
        this.#startRamp('down')
        break
      case 0x15: // the other way than last time; it comes every second while the key is held
        if (!this.#ramp) this.#startRamp(this.#nextRamp())
        break
      case 0x21:
        this.locked = true
        break
      case 0x22:
        this.locked = false
        break
      case 0x31:
        this.#flashes = secondsOf(duration)
    }
  }

  live(seconds: number): void {
    if (this.#next) {
      this.#next.seconds -= seconds
      if (this.#next.seconds <= 0) this.set(this.#next.level)
    }
    this.#flashes = Math.max(0, this.#flashes - seconds)
    if (this.#ramp) this.#follow(this.#ramp, seconds)
    const target = this.#flashes ? 100 * Math.round(this.#flashes % 1) : this.#target
    const step = this.fades ? this.#speed * seconds : 100
    this.level += Math.max(-step, Math.min(step, target - this.level))
  }

  #switchOn(level: number, duration: number): void {
    this.set(level)
    if (duration !== UNLIMITED) this.#next = { level: 0, seconds: secondsOf(duration) }
  }

  #nextRamp(): 'up' | 'down' {
    if (!this.isOn) return 'up'
    return this.#target === 100 || this.#lastRamp === 'up' ? 'down' : 'up'
  }

  #startRamp(way: 'up' | 'down'): void {
    if (!this.fades) return
    this.#ramp = way
    this.#lastRamp = way
  }

  #follow(way: 'up' | 'down', seconds: number): void {
    const step = way === 'up' ? RAMP * seconds : -RAMP * seconds
    this.#target = Math.max(DIMMEST, Math.min(100, this.#target + step))
    // At its end it comes back for as long as the key is held.
    if (this.#target === 100) this.#startRamp('down')
    if (this.#target === DIMMEST) this.#startRamp('up')
  }

  /** Stays as it is. */
  #stop(): void {
    if (this.#ramp || this.#speed === RAMP) this.set(this.level)
  }
}

/** Up to four minutes a duration counts seconds, beyond it minutes from the fifth on. */
const secondsOf = (duration: number) => (duration <= 240 ? duration : (duration - 236) * 60)
