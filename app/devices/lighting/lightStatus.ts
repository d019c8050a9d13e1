import type { Circuit } from '../../config/CoachConfig'
import type { CanData } from '../../rvc/can'
import type { Light } from './Light'
import type { LightSvc } from './lightSvc'

/** What the coach's dimmers and the module's own outputs tell of their lights. Levels come in steps of 0.5 %. */
export const lightStatus = {
  DC_DIMMER_STATUS_3(this: LightSvc, data: CanData): void {
    const [circuit, , level, , , , status] = data
    const light = this.lightOf('dcDim', circuit)
    if (!light) return
    this.updateLight(light, level / 2, (status & 0x04) !== 0)
    this.dcDimRgbStat(data)
  },

  DC_DIMMER_STATUS_1(this: LightSvc, data: CanData): void {
    const [circuit, master, red, green, blue, , white] = data
    const light = this.lightOf('dcDim1', circuit)
    if (!light) return
    const whiteLevel = white === 0xff ? 0 : white / 2
    light.RGBStatus = { redLevel: red / 2, greenLevel: green / 2, blueLevel: blue / 2, whiteLevel }
    this.updateLight(light, master / 2, master > 0)
    this.dcDimRgbStat()
  },

  P8LightStatus(this: LightSvc, data: CanData): void {
    const [, circuit, , level] = data
    const light = this.lightOf('P8DcLoad', circuit)
    if (!light) return
    this.updateLight(light, level / 2, level > 0 && level < 255)
    this.dcDimRgbStat()
  },

  /** The light on an output of a section; nothing if something else is connected there. */
  lightOf(this: LightSvc, section: string, number: number): Light | undefined {
    const circuit = this.services.dgnSvc.circuits[section]?.[number]
    return circuit?.type === 'light' ? this.lights[circuit.refName] : undefined
  },

  updateLight(this: LightSvc, light: Light, value: number, state: boolean): void {
    const { refName, room, matchingRefName } = light
    light.value = value
    light.state = state
    if (room && /rgb/i.test(room)) this.rgbStatus[refName] = light
    const match = matchingRefName && this.lights[matchingRefName]
    if (match) match.state = state
  },

  /** Counts an output as a light's or not, after an option has connected another circuit to it. */
  addRemoveLight(this: LightSvc, { circuit, type }: Circuit): void {
    this.lightCircuits = this.lightCircuits.filter(number => number !== circuit)
    if (type === 'light') this.lightCircuits.push(circuit as number)
  },
}
