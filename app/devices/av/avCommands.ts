import type { AvActivity } from '../../../classes/AV/AvActivity'
import { type CommandSection, commandIn, type IrCodeFile } from '../../../classes/AV/IrCodeFile'
import { isIpAddress } from '../../../classes/ReadAndWrite/ipAddress'
import { messageOf } from '../../../common/errors'
import { ownFile } from '../../config/downloads'
import type { AvScreenCtrl } from './AvScreenCtrl'

/** In ms: how long a link may take to send what turns a device on. */
const PATIENCE = 60_000

/** How a command is sent. */
interface Sending {
  /** How often an IR gateway repeats a code by itself. */
  frequency?: number
  /** In ms between the steps of a command, in place of its own. */
  spacing?: number
  /** Has the gateway stop repeating it. */
  stop?: boolean
}

/** The commands of devices, and their way to them. */
export const avCommands = {
  /**
   * Reads the command file of a model; nothing where that fails.
   *
   * Every call gives a file of its own, since each switch changes the one that it gets.
   */
  async getIRCodes(this: AvScreenCtrl, file = ''): Promise<IrCodeFile | undefined> {
    try {
      if (!/^[^/\\]+\.json$/.test(file)) throw new Error('This is no command file')
      return (await ownFile(this.services, `avSetup/irCodes/${file}`)) as IrCodeFile
    } catch (error) {
      console.error(`${file} was not read: ${messageOf(error)}`)
      return undefined
    }
  },

  /** Sends a command of a device, if it has that: `sendIR('powerOn', key, section)`. */
  sendIR(
    this: AvScreenCtrl,
    name: string,
    key: string,
    section: CommandSection | undefined,
    { frequency = 1, spacing, stop = false }: Sending = {},
  ): void {
    const { command = [], irSpacing = 0 } = commandIn(section, name) ?? {}
    const { controlDeviceAddress: { GCAddress, networkAddr } = {}, GCPort } = this.av.deviceList[key] ?? {}
    console.log(`${name} for ${key}`)
    for (const [step, text] of [command].flat().filter(Boolean).entries()) {
      const wait = step * (spacing ?? irSpacing)
      const code = stop ? undefined : text.replace('{{frequency}}', String(frequency))
      switch (section?.type.control) {
        case 'IRControl':
          this.sendCode(GCAddress, GCPort, code, wait)
          break
        case 'IPControl':
          this.sendText(networkAddr, text, wait)
          break
        case 'CANControl':
          this.services.dgnSvc.canHandler([text])
      }
    }
  },

  /**
   * Sends a command that a zone needs to a device, which may have been turned on so many ms before it can take one.
   *
   * Of those that wait for that, only the last of each zone is sent, and none that came before it was turned on or off.
   */
  timedIR(
    this: AvScreenCtrl,
    name: string,
    key: string,
    section: CommandSection | undefined,
    { zone = '', wait = 0 } = {},
  ): void {
    const warmUp = this.warmUps.get(key) ?? { timer: this.services.coachTimers.create(), waiting: new Map() }
    const { timer, waiting } = warmUp
    this.warmUps.set(key, warmUp)
    if (wait || !zone) waiting.clear()
    waiting.set(zone, () => this.sendIR(name, key, section))
    if (timer.running) return
    const sendAll = () => {
      for (const send of waiting.values()) send()
      waiting.clear()
    }
    if (!wait) {
      sendAll()
      return
    }
    // On a slow link it hears only later that it is to turn on.
    timer.after(PATIENCE, sendAll)
    this.textsSent().then(() => timer.running && timer.after(wait, sendAll))
  },

  /** Has one of the three ports of an IR gateway send a code, or end what it sends. */
  sendCode(this: AvScreenCtrl, address: unknown, port = '', code?: string, delay = 0): void {
    if (!/^[1-3]$/.test(port)) return
    this.sendText(address, code ? `sendir,1:${port},${code}` : `stopir,1:${port}\r\n`, delay)
  },

  /** Sends a text to a device on the coach's network. What has no address there gets none. */
  sendText(this: AvScreenCtrl, address: unknown, text: string, delay = 0): void {
    if (!isIpAddress(address)) return
    this.sendEmit('tcpAV', { controlCommand: text, controlDeviceIpAddress: address }, delay)
  },

  /** Waits until the link to the module has sent the commands so far. */
  async textsSent(this: AvScreenCtrl): Promise<void> {
    const { SocketSvc, bleSocketSvc, coachTimers } = this.services
    // They reach the link a moment after they were sent from here.
    await new Promise<void>(resolve => coachTimers.after(0, resolve))
    // Without a connection there is nothing to wait for.
    if (SocketSvc.activeSocket() === 'local') await bleSocketSvc.inTurn(async () => {}).catch(() => {})
  },

  /**
   * The link has lost a text. What that was to turn on is off, and is turned on by the next touch. What it was to turn off is
   * as before, and goes off with any zone.
   */
  textLost(this: AvScreenCtrl, { data }: { data: string }): void {
    const { controlCommand, controlDeviceIpAddress } = JSON.parse(data)
    const isLost = (name: string, key: string, { remoteIR }: AvActivity) => {
      const { command = [] } = commandIn(remoteIR, name) ?? {}
      const { controlDeviceAddress: { GCAddress, networkAddr } = {}, GCPort } = this.av.deviceList[key] ?? {}
      // Devices of one model have the same commands.
      return [command].flat().some(text => {
        const code = `sendir,1:${GCPort},${text.replace('{{frequency}}', '1')}`
        return (
          (controlCommand === code && controlDeviceIpAddress === GCAddress) ||
          (controlCommand === text && controlDeviceIpAddress === networkAddr)
        )
      })
    }
    for (const [key, activity] of Object.entries(this.activities)) {
      if (isLost('powerOn', key, activity)) activity.state = false
    }
    for (const [key, activity] of Object.entries(this.turnedOff)) {
      if (isLost('powerOff', key, activity)) this.activities[key] ??= activity
    }
  },

  /** Hands something to the link after so many ms. */
  sendEmit(this: AvScreenCtrl, event: string, data: object, delay = 0): void {
    const { SocketSvc, coachTimers } = this.services
    coachTimers.after(delay, () => SocketSvc.emit(event, { data: JSON.stringify(data) }))
  },
}
