import type { CanData } from '../../../common/can'
import { DIMMER, isModuleSet, type Light, type Primary, type RgbZone } from './Light'
import { commands } from './lightCommands'
import type { LightSvc } from './lightSvc'

/** The colours that an RGB controller reports, by number. */
const reportedColors = ['', 'white', 'red', 'yellow', 'green', 'aqua', 'blue', 'purple']

const primaries: Primary[] = ['red', 'green', 'blue']

/** The RGB zones that are made of dimmer circuits or have an RGB controller of their own. */
export const rgbZones = {
  /** By key, "zone1"; none in a coach whose module drives the colours. */
  rgbZones(this: LightSvc): Record<string, RgbZone> {
    const { rgbLights } = this
    return rgbLights && !isModuleSet(rgbLights) ? rgbLights : {}
  },

  // Which zones there are

  /** Whether a zone is shown; nothing for one whose circuit the coach lacks. */
  checkRGBOpt(this: LightSvc, zone: RgbZone | undefined): boolean | undefined {
    const circuit = zone && this.services.RootState.circuits[zone.refName]
    return circuit && circuit.hide !== true
  },

  showRGBTab(this: LightSvc): boolean {
    return Object.values(this.rgbZones()).some(zone => this.checkRGBOpt(zone))
  },

  /** Counts the zones that are shown, and makes sure that the current one is among them. */
  checkNumRGBs(this: LightSvc): void {
    const zones = this.rgbZones()
    const shown = Object.keys(zones).filter(key => this.checkRGBOpt(zones[key]))
    this.numRGBStrips = shown.length
    if (!shown.includes(this.currentRgbZone)) this.currentRgbZone = shown[0] ?? ''
  },

  checkForRGBPower(this: LightSvc, zones: Record<string, RgbZone>): void {
    this.hasPowerButton = Object.values(zones).some(({ power }) => power)
  },

  checkForRGBShow(this: LightSvc, zones: Record<string, RgbZone>): void {
    this.rgbHasShowButton = Object.values(zones).some(({ show }) => show)
  },

  // What they show

  /** Brings every zone up to date after the status of a light; `data` is that of a dimmer that may power a strip. */
  dcDimRgbStat(this: LightSvc, data?: CanData): void {
    const { RootState, dgnSvc } = this.services
    for (const zone of Object.values(this.rgbZones())) {
      if (data) {
        const strip = zone.strips?.[dgnSvc.refNameAt('dcDim', data[0])?.replace('RgbPower', '') ?? '']
        if (strip) strip.state = data[2] > 0
      }
      if (zone.alternatePower) zone.altState = RootState.circuits[zone.alternatePower]?.state
      readColor(this, zone)
    }
  },

  /** Byte 0 is the number of the zone, byte 5 its colour, byte 7 its colour show. */
  RGB_STATUS(this: LightSvc, data: CanData): void {
    const [number, , , , , color, , show] = data
    const zone = this.rgbZones()[`zone${number}`]
    if (!zone) return
    zone.lastColor = reportedColors[color]
    zone.state = color !== 0
    zone.showRunning = show >= 2
  },

  // Touches

  toggleRgbColor(this: LightSvc, color: string, zone: RgbZone): void {
    const { rgbPercentage, message } = zone.colors[color]
    if (zone.rgbCircuits && rgbPercentage) mixColor(this, color, zone)
    else if (message) this.services.dgnSvc.canHandler(message)
    else console.error(`RGB color command unknown ${color} ${zone.refName}`)
  },
}

/** Tells from its dimmer circuits which of its colours a zone shows, if it is exactly one of them. */
function readColor({ lights, services }: LightSvc, zone: RgbZone): void {
  const { colors, rgbCircuits } = zone
  if (!rgbCircuits) return
  const dimmer = (name: keyof typeof rgbCircuits): Light | undefined =>
    lights[services.dgnSvc.refNameAt('dcDim', rgbCircuits[name]) ?? '']
  const isShown = (color: string) => {
    const { rgbPercentage } = colors[color]
    return rgbPercentage && primaries.every(name => dimmer(name)?.value === rgbPercentage[name])
  }
  const power = dimmer('power')
  if (power) zone.state = power.state
  zone.lastColor = Object.keys(colors).find(isShown) ?? zone.lastColor
}

function mixColor(lightSvc: LightSvc, color: string, zone: RgbZone): void {
  const { messagePGN = DIMMER, rgbCircuits, colors } = zone
  for (const [primary, percentage] of Object.entries(colors[color].rgbPercentage ?? {})) {
    const command = percentage > 0 ? commands.on : commands.off
    lightSvc.sendCommand(messagePGN, Number(rgbCircuits?.[primary as Primary]), percentage, command)
  }
  zone.lastColor = color
}
