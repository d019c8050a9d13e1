/*
 * Runs RGB zones by way of variables that the coach shares. The constructor gathers the numbers of
 * each zone's variables from the circuits, commands write colours and settings into them, and live
 * steps the colour on while the show bit is set in the command variable, which is only read here.
 */
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family } from './Family'

const WRITE = 0xd1
const [TRANSITION, SPEED] = [3, 4]
const SHOW_BIT = 1

/** Each version has its colours and the code of a command in other bits. */
const versions = {
  P8RGBV1: { colors: [0x001f, 0x07e0, 0xf800], white: 0xffff, code: (value: number) => (value >> 2) & 0x3f },
  P8RGBV2: { colors: [0x001f, 0x03e0, 0x7c00], white: 0x7fff, code: (value: number) => (value >> 3) & 0x1f },
}

interface Zone {
  name: string
  version: keyof typeof versions
  /** The numbers of its variables. */
  command: number
  settings: number
  status: number
  /** In seconds. */
  showsFor: number
}

/** The RGB zones of the main controller. Each has three variables: for commands, settings and colour. */
export class ModuleRgb implements Family {
  readonly address = 0x81
  readonly zones: Zone[] = []

  readonly commands: Family['commands'] = {
    [DGN.GENERIC_INDICATOR_COMMAND]: ([, , number, , low, high, operation]) => {
      const { variables } = this.coach
      if (operation !== WRITE) return
      // Where others leave a byte as it is, 0xff is part of a colour.
      if (this.zones.some(({ status }) => status === number)) variables.set(number, low | (high << 8))
      const zone = this.zones.find(({ command }) => command === number)
      if (!zone) return
      const settings = variables.get(zone.settings)
      // The code shares its byte with the show bit: in P8RGBV1 a low byte of 0x0d is code 3 with
      // the bit set.
      const code = versions[zone.version].code(low)
      // The settings hold the transition in their high byte and the speed in their low one, so
      // each command keeps the other half.
      if (code === TRANSITION) variables.set(zone.settings, (settings & 0xff) | (high << 8))
      if (code === SPEED) variables.set(zone.settings, (settings & 0xff00) | high)
      this.coach.tell(`RGB ${zone.name} ${low & SHOW_BIT ? 'shows its colours' : 'keeps its colour'}`)
    },
  }

  constructor(readonly coach: Coach) {
    const circuits = coach.circuits('agsStatus')
    for (const { refName, type, number: status } of circuits) {
      // A name such as "rgb_porch_status" gives the zone "porch"; a zone name with an underscore
      // of its own would not be found.
      const [, name, kind] = refName.split('_')
      if (kind !== 'status') continue
      const numberOf = (kind: string) => circuits.find(other => other.refName === `rgb_${name}_${kind}`)?.number ?? 0
      const [command, settings] = ['command', 'settings'].map(numberOf)
      const zone = { name, version: type as Zone['version'], command, settings, status, showsFor: 0 }
      this.zones.push(zone)
      coach.variables.set(settings, 2)
      coach.variables.set(status, versions[zone.version].white)
    }
  }

  live(seconds: number): void {
    const { variables } = this.coach
    for (const zone of this.zones) {
      if (!(variables.get(zone.command) & SHOW_BIT)) continue
      // The speed is in half seconds for each colour, so the 2 set at the start means one second.
      const pace = (variables.get(zone.settings) & 0xff) / 2
      const place = () => Math.floor(zone.showsFor / pace)
      const before = place()
      zone.showsFor += seconds
      const { colors } = versions[zone.version]
      // Writes only when a step is crossed: at one second each, going from 0.9 to 1.1 sets the
      // second colour. Between steps, a colour set by command stays.
      if (place() !== before) variables.set(zone.status, colors[place() % colors.length])
    }
  }
}
