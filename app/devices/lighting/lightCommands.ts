import { DC_LOAD, DIMMER, type Light } from './Light'
import type { LightSvc } from './lightSvc'

/** What a light is told to do. */
export const commands = {
  /** Take the level that comes with the command. */
  level: 0x00,
  on: 0x01,
  off: 0x03,
  /** Stay at that level for as long as comes with the command. */
  timed: 0x05,
  /** Off, and keep the present level. */
  memoryOff: 0x06,
}

/** Levels, in steps of 0.5 %, and the one that was kept. */
export const levels = { none: 0x00, full: 0xc8, recall: 0xfb }

const ENDLESS = 0xff

/** The frames that switch one light. */
export const lightCommands = {
  /** Commands a light. One on a dimmer may have a duration, which follows its level in a frame of its own. */
  setLightInstance(this: LightSvc, light: Light, value: number, command: number, duration = ENDLESS): void {
    const { circuit, messagePGN = DIMMER } = light
    this.sendCommand(messagePGN, circuit, value, command)
    if (command === commands.level && duration !== ENDLESS && messagePGN !== DC_LOAD) {
      this.sendCommand(messagePGN, circuit, value, commands.timed, duration)
    }
  },

  /** Commands an output in the layout of its message. One without a number is none. */
  sendCommand(
    this: LightSvc,
    messagePGN: string,
    circuit: number,
    value: number,
    command: number,
    duration = ENDLESS,
  ): void {
    if (!Number.isInteger(circuit)) return
    const bytes = messagePGN === DC_LOAD ? [0x00, command, 0xff] : [command, duration, 0x00]
    this.services.SocketSvc.sendCAN([messagePGN, circuit, 0xff, value, ...bytes, 0xff, 0xff])
  },
}
