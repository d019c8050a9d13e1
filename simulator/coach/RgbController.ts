import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'

const [OFF, WHITE, LAST] = [0, 1, 7]
/** Stand for a colour in a command: one starts the show, one switches the zone off if it is on, and on if it is off. */
const [SHOW, OVER] = [8, 9]
/** In seconds: how long a colour of the show lasts. */
const PACE = 2

/** Strips of coloured lamps, numbered as zones, with a controller that knows seven colours and a show of them. */
export class RgbController implements Family {
  readonly address = 0x9c
  readonly zones: { number: number; color: number; showsFor: number | undefined }[]

  readonly messages: Message[] = [
    {
      dgn: DGN.RGB_STATUS,
      every: 5,
      onChange: true,
      data: () =>
        this.zones.map(({ number, color, showsFor }) => [number, 0, 0, 0, 0, color, 0, showsFor === undefined ? 1 : 2]),
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.RGB_COMMAND]: ([number, asked]) => {
      const zone = this.zones.find(zone => zone.number === number)
      if (!zone) return
      const color = asked !== OVER ? asked : zone.color === OFF ? WHITE : OFF
      zone.showsFor = color === SHOW ? 0 : undefined
      zone.color = color === SHOW ? WHITE : color
      this.coach.tell(`RGB zone ${number} ${color === OFF ? 'off' : 'on'}`)
    },
  }

  constructor(readonly coach: Coach) {
    const { rgb = {} } = coach.configuration as { rgb?: Record<string, { rgbCircuits?: unknown }> }
    const own = Object.entries(rgb).filter(([, zone]) => !zone.rgbCircuits)
    this.zones = own.map(([key]) => ({ number: Number(key.replace('zone', '')), color: OFF, showsFor: undefined }))
  }

  live(seconds: number): void {
    for (const zone of this.zones) {
      if (zone.showsFor === undefined) continue
      zone.showsFor += seconds
      zone.color = WHITE + (Math.floor(zone.showsFor / PACE) % LAST)
    }
  }
}
