import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import type { Light } from './Light'
import type { LightSvc } from './lightSvc'

/** What the coach's dimmers and the module's own outputs tell of their lights. Levels come in steps of 0.5 %. */
export const lightStatus = {
  DC_DIMMER_STATUS_3(this: LightSvc, data: CanData): void {
    const [number, , level, , , , status] = data
    const lights = lightsOn(this, 'dcDim', number)
    for (const light of lights) updateLight(this, light, level / 2, (status & 0x04) !== 0)
    if (lights.length > 0) this.dcDimRgbStat(data)
  },

  DC_DIMMER_STATUS_1(this: LightSvc, data: CanData): void {
    const [number, master, red, green, blue, , white] = data
    const lights = lightsOn(this, 'dcDim1', number)
    const whiteLevel = white === 0xff ? 0 : white / 2
    for (const light of lights) {
      light.RGBStatus = { redLevel: red / 2, greenLevel: green / 2, blueLevel: blue / 2, whiteLevel }
      updateLight(this, light, master / 2, master > 0)
    }
    if (lights.length > 0) this.dcDimRgbStat()
  },

  P8LightStatus(this: LightSvc, data: CanData): void {
    const [, number, , level] = data
    // A light that is only switched tells its state in another message.
    const lights = lightsOn(this, 'P8DcLoad', number).filter(({ isPWM }) => isPWM !== false)
    for (const light of lights) updateLight(this, light, level / 2, level > 0 && level < 255)
    if (lights.length > 0) this.dcDimRgbStat()
  },

  /** Counts an output as a light's or not, after an option has connected another circuit to it. */
  addRemoveLight(this: LightSvc, { circuit, type }: Circuit): void {
    this.lightCircuits = this.lightCircuits.filter(number => number !== circuit)
    if (type === 'light') this.lightCircuits.push(circuit as number)
  },
}

/** The lights on an output of a section; none if something else is connected there. */
function lightsOn({ lights, services }: LightSvc, section: string, number: number): Light[] {
  const circuits = services.backendSvc.circuitsOn(section, number)
  return circuits.filter(({ type }) => type === 'light').flatMap(({ refName }) => lights[refName] ?? [])
}

function updateLight({ lights, rgbStatus, services }: LightSvc, light: Light, value: number, state: boolean): void {
  const { refName, room, matchingRefName } = light
  light.value = value
  services.choices.report(light, { state })
  if (room && /rgb/i.test(room)) rgbStatus[refName] = light
  const match = matchingRefName && lights[matchingRefName]
  if (match) match.state = state
}
