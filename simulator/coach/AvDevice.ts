import { hex } from '../bytes'

/** What the installation says of a device. */
export interface AvRecord {
  deviceKey: string
  deviceName: string
  irCodeLocation: string
  GCAddress: string
  GCPort: string
  networkAddr: string
  controlDeviceAddress: { deviceControl: string }
  /** The protocol in which it reports. */
  protocol?: string
}

/** What keys do, and how the console tells it. Any other key of a device is told by its name. */
const keys: Record<string, (device: AvDevice) => string> = {
  powerOn: device => device.turn(true),
  powerOff: device => device.turn(false),
  power: device => device.turn(!device.isOn),
  volumeUp: device => device.setVolume(device.volume + 1),
  volumeDown: device => device.setVolume(device.volume - 1),
  mute: device => device.setVolume(device.volume, !device.isMuted),
  channelUp: device => device.tune(1),
  channelDown: device => device.tune(-1),
  play: device => device.run('PLAY'),
  pause: device => device.run('PAUSE'),
  stop: device => device.run('STOP'),
  fScan: device => device.run('FFW'),
  rScan: device => device.run('FRV'),
}

/** The commands that connect an input: those of ports, and those of a matrix such as "C1". */
const isInput = /^(hdmi\d|TV|[A-K]\d+|.*\/.*|optical \d|Bluetooth)$/
const inputCodes: Record<string, string> = { 'CBL/SAT': '01', 'BD/DVD': '10', TV: '12' }

const stations = ['KXYZ', 'WPNE', 'KRVR', 'WDST']
/** In seconds: how often a device reports by itself. */
const REPORT_TIME = 5

/** A television, a receiver or a player, which does what the keys of its remote say. */
export class AvDevice {
  isOn = false
  /** The command that connected its input last. */
  input = ''
  volume = 20
  isMuted = false
  channel = 2
  /** "PLAY", "PAUSE", "STOP", "FFW" or "FRV", and how far it is, in seconds. */
  playback = 'STOP'
  elapsed = 0
  #sinceReport = 0

  constructor(
    readonly record: AvRecord,
    readonly report: (report: object) => void,
  ) {}

  get name(): string {
    return this.record.deviceName
  }

  /** Gives what the console is told. Without power it hears only its power keys. */
  press(key: string, title: string): string | undefined {
    if (!this.isOn && !key.startsWith('power')) return undefined
    const told = keys[key]?.(this) ?? (isInput.test(key) ? this.connect(key) : `does "${title}"`)
    this.#report()
    return told
  }

  turn(isOn: boolean): string {
    this.isOn = isOn
    this.playback = 'STOP'
    return isOn ? 'turns on' : 'turns off'
  }

  connect(input: string): string {
    this.input = input
    return `takes ${input}`
  }

  setVolume(volume: number, isMuted = false): string {
    this.volume = Math.max(0, Math.min(100, volume))
    this.isMuted = isMuted
    return isMuted ? 'is muted' : `plays at ${this.volume}`
  }

  tune(step: number): string {
    this.channel = Math.max(1, this.channel + step)
    return `is on channel ${this.channel}`
  }

  run(playback: string): string {
    this.playback = playback
    return `is at ${playback}`
  }

  live(seconds: number): void {
    if (this.playback === 'PLAY') this.elapsed += seconds
    this.#sinceReport += seconds
    if (this.isOn && this.#sinceReport >= REPORT_TIME) this.#report()
  }

  #report(): void {
    this.#sinceReport = 0
    const { networkAddr: address, protocol } = this.record
    const feedback = this.#feedback()
    if (Array.isArray(feedback)) this.report({ device: { protocol, address }, feedback })
    else if (feedback) this.report({ protocol, address, ...feedback })
  }

  /** In the words of its make. */
  #feedback(): string[] | object | undefined {
    const { channel, elapsed, input, playback, volume } = this
    switch (this.record.protocol) {
      case 'OppoBluray':
        return [`@UPL ${playback}@UTC 001 004 T ${new Date(elapsed * 1000).toISOString().slice(11, 19)}`]
      case 'IntegraReceiver':
        return [`!1MVL${hex(volume * 2)}\x1a`, `!1SLI${inputCodes[input] ?? '02'}\x1a`]
      case 'DirecTV':
        return { major: channel, callsign: stations[channel % stations.length], title: 'Evening News', rating: 'TV-G' }
    }
  }
}
