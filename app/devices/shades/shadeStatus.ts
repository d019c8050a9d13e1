import { bits } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { partsOf, type Shade } from './Shade'
import type { ShadeSvc } from './shadeSvc'

/** Each side with its name, and what was reported of it last. */
const sides = [
  ['dayCircuit', 'day', 'dayUpState', 'dayDownState'],
  ['nightCircuit', 'night', 'nightUpState', 'nightDownState'],
] as const

/** Which way the shades move, as told by whatever moves them. */
export const shadeStatus = {
  /** The status of a shade controller, key FEDE, or of a dimmer output, key FEDA, with the circuit that names its shade. */
  WINDOW_SHADE_CONTROL_STATUS(this: ShadeSvc, key: string, data: CanData, circuit?: Circuit): void {
    if (key === 'FEDE') {
      const [up, down] = [bits(data[3], 4, 2) === 1, bits(data[3], 6, 2) === 1]
      // Joggable controllers also have an instance in byte 1, which a module may leave out.
      const joggable = data[1] === 0xff ? data[0] : data[1]
      for (const shade of this.all) note(shade, shade.location === 'joggable' ? joggable : data[0], up, down)
    } else if (key === 'FEDA' && circuit) {
      noteOutput(this.shades[String(circuit.shade)], circuit.refName.toLowerCase(), data[2] >= 128)
    } else {
      this.services.dgnSvc.throwError(`ERROR: This DGN ${key} is not currently supported for shade status`)
    }
  },

  /** One of the module's own outputs: the lowest bits of byte 2 are 1 on the way up, and 0 on the way down or at rest. */
  P8shadeModuleStatus(this: ShadeSvc, name: string, data: CanData): void {
    const shade = this.shades[name]
    const motion = bits(data[2], 0, 2)
    if (shade) note(shade, data[1], motion === 1, motion === 0)
  },
}

/** Only the first controller of a side counts. */
function note(shade: Shade, instance: number, up: boolean, down: boolean): void {
  const isInverted = 'invertShadeState' in shade && (up || down)
  for (const [side, , upState, downState] of sides) {
    const { joggable, shade: instances } = partsOf(shade[side])
    if ((shade.location === 'joggable' ? joggable : instances)?.[0] !== instance) continue
    shade[upState] = up !== isInverted
    shade[downState] = down !== isInverted
  }
}

/** The name of the output tells side and direction, "galleydayup". */
function noteOutput(shade: Shade | undefined, name: string, isOn: boolean): void {
  for (const [, side, upState, downState] of sides) {
    if (!shade || !name.includes(side)) continue
    if (name.includes('up')) shade[upState] = isOn
    else if (name.includes('down')) shade[downState] = isOn
  }
}
