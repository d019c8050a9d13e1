import type { AvActivityBar } from '../../../classes/AV/AvNavigationEntry'
import { type CommandSection, commandIn } from '../../../classes/AV/IrCodeFile'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** The keys that drive what plays the sound, whatever is on the remote. */
const soundKeys = ['volumeUp', 'volumeDown', 'mute', 'bass']

/** The keys of the remote. */
export const remoteKeys = {
  /**
   * Sends the command of a key on the remote of the zone: when a finger touches it, and with "stopIR" when it ends a hold.
   *
   * Some are repeated until then, or until `endRepeat`.
   */
  buttonPress(this: AvScreenCtrl, name: string, stopIR?: 'stopIR'): void {
    if (stopIR) this.endRepeat()
    const receiver = receiverOf(this, name)
    if (!receiver) return
    const { key, target, section } = receiver
    const isRepeating = this.isRepeated(name)
    if (isRepeating && !stopIR) this.repeatCommand(name, target, section)
    else this.sendIR(name, target, section, { stop: isRepeating })
    const activity = this.activities[key]
    if (activity && name.startsWith('power')) activity.state = name === 'power' ? !activity.state : name === 'powerOn'
  },

  /** Whether the command of a key is repeated while a finger holds that. */
  isRepeated(this: AvScreenCtrl, name: string): boolean {
    return commandIn(receiverOf(this, name)?.section, name)?.repeat !== undefined
  },

  /**
   * Sends a command now, and again and again while its key is held.
   *
   * Each waits until the one before has left. On a slow link they would go on for long after the finger has gone.
   */
  repeatCommand(this: AvScreenCtrl, name: string, key: string, section: CommandSection | undefined): void {
    const { repeat = 200, frequency } = commandIn(section, name) ?? {}
    this.endRepeat()
    const held = this.services.coachTimers.create()
    this.repeatTmr = held
    let isWaiting = false
    const sendAgain = async () => {
      if (isWaiting) return
      isWaiting = true
      await this.textsSent()
      isWaiting = false
      if (held.running) this.sendIR(name, key, section, { frequency })
    }
    this.sendIR(name, key, section)
    held.after(this.repeatDelay, () => held.every(repeat, sendAgain))
  },

  /** The finger has left the key. */
  endRepeat(this: AvScreenCtrl): void {
    this.repeatTmr.stop()
  },
}

/** Who takes the command of a key, and what that knows. `key` is the device on the remote. */
function receiverOf(av: AvScreenCtrl, name: string) {
  const { key, remoteIR } = av.remote[av.zone] ?? {}
  const action = commandIn(remoteIR, name)
  if (!key || !action || action.title === 'Cameras') return undefined
  const target = soundKeys.includes(name) ? soundDevice(av, key, name) : key
  return { key, target, section: target === key ? remoteIR : av.activities[target].remoteIR }
}

/** Who takes a key for the sound: the receiver, a switch that has such keys, the device on the remote itself, or the display. */
function soundDevice({ activities, navigation, zone }: AvScreenCtrl, key: string, name: string): string {
  const { TV, [key]: source }: Partial<AvActivityBar> = navigation[zone] ?? {}
  const commandOf = (device = '', command = name) => commandIn(activities[device]?.remoteIR, command)?.command
  const [receiver] = Object.keys(TV?.audio ?? {})
  const hub = commandOf(source?.switchKey, 'volumeUp') && source?.switchKey
  return [receiver, hub, key, TV?.key].find(device => commandOf(device)) ?? key
}
