import { u16 } from '../bytes'
import type { Tell } from '../Tell'
import type { Climate } from './Climate'
import { DGN } from './DGN'
import { type Family, type Message, presentation } from './Family'
import type { Generator } from './Generator'

const loads = { front: 1, mid: 2, rear: 3, washer: 4, electric: 5 }
const ON = 200
/** Off because there is not enough power. */
const SHED = 253

/** Shore power, the transfer switch, the inverter with its charger, and the loads that energy management watches. */
export class AcPower implements Family {
  readonly address = 0x42
  shore = true
  /** The heating element of the hydronic heater. */
  #electric = false

  readonly messages: Message[] = [
    {
      dgn: DGN.ATS_STATUS,
      every: 5,
      onChange: true,
      data: () => [[1, { generator: 0, shore: 1, none: 3 }[this.source]]],
    },
    { dgn: DGN.ATS_AC_STATUS_1, every: 0.5, data: () => this.#legs() },
    { dgn: DGN.ATS_AC_STATUS_3, every: 5, data: () => [[6, this.source === 'shore' ? 0x08 : 0]] },
    { dgn: DGN.CHARGER_AC_STATUS_1, every: 0.5, data: () => [[1, ...line(this.source === 'none' ? 0 : 120, 8)]] },
    { dgn: DGN.INVERTER_AC_STATUS_1, every: 0.5, data: () => [[65, ...line(120, 6)]] },
    { dgn: DGN.INVERTER_STATUS, every: 5, onChange: true, data: () => [[1, this.source === 'none' ? 1 : 2]] },
    {
      dgn: DGN.CHARGER_STATUS,
      every: 5,
      onChange: true,
      data: () => [[1, ...u16(13.6 * 20), ...current(this.charging), 100, this.#charger]],
    },
    { dgn: DGN.CHARGER_CONFIGURATION_STATUS_2, every: 60, data: () => [[1, 200]] },
    {
      dgn: DGN.AC_LOAD_STATUS,
      every: 5,
      onChange: true,
      data: () => Object.values(loads).map(load => [load, 0xff, this.#load(load)]),
    },
    ...presentation(25, 5),
  ]

  readonly commands: Family['commands'] = {
    [DGN.AC_LOAD_COMMAND]: ([load, , level]) => {
      if (load !== loads.electric) return
      this.#electric = level > 0
      this.tell(`electric heating element ${level ? 'on' : 'off'}`)
    },
  }

  constructor(
    readonly generator: Generator,
    readonly climate: Climate,
    readonly tell: Tell,
  ) {}

  get source(): 'generator' | 'shore' | 'none' {
    if (this.generator.isRunning) return 'generator'
    return this.shore ? 'shore' : 'none'
  }

  /** Amperes into the house battery. */
  get charging(): number {
    return this.source === 'none' ? 0 : 20
  }

  setShore(isOn: boolean): void {
    this.shore = isOn
    this.tell(`shore power ${isOn ? 'on' : 'off'}`)
  }

  /** Float, or nothing to charge with. */
  get #charger(): number {
    return this.charging ? 6 : 1
  }

  #legs(): number[][] {
    const instances = { generator: [9, 137], shore: [25, 153], none: [] }[this.source]
    return instances.map(instance => [instance, ...line(120, 9), 0])
  }

  #load(load: number): number {
    const room = this.climate.rooms[load - 1]
    const isWanted = load <= loads.rear ? room.running === 'cooling' : load === loads.electric && this.#electric
    if (!isWanted) return 0
    return this.source === 'none' ? SHED : ON
  }
}

/** Volts, amperes and 60 Hz. */
const line = (volts: number, amperes: number) => [...u16(volts * 20), ...current(amperes), ...u16(60 * 128)]
const current = (amperes: number) => u16((amperes + 1600) * 20)
