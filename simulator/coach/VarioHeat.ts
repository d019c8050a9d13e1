import { readU16, twoBytes } from '../bytes'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { BUSY, FAULT } from './heaterFaults'

const INSTANCE = 200
const [OFF, ON] = [0xf0, 0xf2]

/** By its code: what it runs on, and the degrees Celsius that this adds to its room in an hour. */
const modes: Record<number, { name: string; power: number }> = {
  0: { name: 'off', power: 0 },
  1: { name: 'gas', power: 14 },
  2: { name: 'electric', power: 7 },
  4: { name: 'gas and electric', power: 21 },
}

/** An air heater that blows into the rear room. */
export class VarioHeat implements Family {
  readonly address = 0x66
  mode = 0
  /** In degrees Celsius. */
  setPoint = 0
  /** Somebody uses its control panel, and it takes nothing else. */
  isBusy = false

  readonly messages: Message[] = [
    {
      dgn: DGN.THERMOSTAT_STATUS_1,
      every: 5,
      onChange: true,
      data: () => [this.#status()],
      failed: status => status.with(7, FAULT),
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.THERMOSTAT_COMMAND_1]: data => {
      if (data[0] !== INSTANCE || this.isBusy) return
      const setPoint = data[1] === OFF ? 0 : readU16(data, 3) / 10 - 273
      if (data[6] === this.mode && setPoint === this.setPoint) return
      this.mode = data[6]
      this.setPoint = setPoint
      this.coach.tell(`VarioHeat ${modes[this.mode]?.name} ${setPoint.toFixed(1)}°C`)
    },
  }

  constructor(readonly coach: Coach) {}

  age(hours: number): void {
    const room = this.coach.climate.find('rear')
    if (room.temperature < this.setPoint) room.temperature += (modes[this.mode]?.power ?? 0) * hours
  }

  /** On or off, set point, mode, faults. */
  #status(): number[] {
    const setPoint = twoBytes((this.setPoint + 273) * 10)
    return [INSTANCE, this.mode === 0 ? OFF : ON, 0, ...setPoint, 0, this.mode, this.isBusy ? BUSY : 0]
  }
}
