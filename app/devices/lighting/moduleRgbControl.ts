import type { ModuleRgbStrip, P8RGB } from '../../../classes/Lighting/P8RGB'
import type { P8RGBV2 } from '../../../classes/Lighting/P8RGBV2'
import { BLACK, hueColor, mix, type Preset, WHITE } from '../../../classes/Lighting/rgbColors'
import type { CircuitEvent } from '../../core/gestures'
import type { LightControl } from './lightControl'

/** In ms: what a slider or a held strip asks for leaves a moment later. */
const MOMENT = 50
/** In ms: for so long a new speed stands, whatever the module still reports. */
const SPEED_HOLD = 6000

/** The screens of the RGB zones on the module's own controller, in either of its versions. */
export const moduleRgbControl = {
  // Colours

  /** Gives a zone one of the named colours, which ends its show. */
  choosePreset(this: LightControl, { color, preview = color, rgb, saturation }: Preset, zone: P8RGB): void {
    zone.sendUpdatedStatus(...color)
    Object.assign(zone.sliders, { rgb, saturation, brightness: 0 })
    zone.setSliderColor(...preview)
    zone.changeMode(0)
  },

  /** Shows the colour that the sliders of a first-version zone make: one darkens it, one lightens it. */
  processSliderChange(this: LightControl, zone: P8RGB): void {
    const { rgb, saturation, brightness } = zone.sliders
    zone.setSliderColor(...mix(mix(hueColor(rgb), WHITE, brightness), BLACK, saturation))
  },

  /** Sends the colour that the sliders of a second-version zone make, where saturation lightens it. */
  processSliderChangeV2(this: LightControl, zone: P8RGBV2): void {
    this.services.timers.after(MOMENT, () => {
      const { rgb, saturation } = zone.sliders
      zone.sendUpdatedStatus(...mix(hueColor(rgb), WHITE, saturation))
    })
  },

  // Speed and brightness of the second version

  processFreqChange(this: LightControl, zone: P8RGBV2): void {
    this.services.timers.after(MOMENT, () => {
      zone.receiveSpeedStatus = false
      zone.sendUpdatedCommand('freq', zone.freqArr[zone.frequency] * 2)
      this.speedHold.after(SPEED_HOLD, () => hearSpeeds(this))
    })
  },

  /** The slider takes 5 % with each step; at 0 the zone is brightest. */
  adjustDimmingViaSlider(this: LightControl, zone: P8RGBV2): void {
    const { circuits } = this.services.RootState
    const ofStrips = Object.values(zone.strips).map(({ powerRefName }) => circuits[powerRefName]?.circuit)
    for (const circuit of zone.brightnessSliderCircuits || ofStrips) {
      if (circuit !== undefined) zone.sendBrightnessVal(circuit, (20 - zone.dimmingValue) * 10)
    }
  },

  // Strips

  isStripOn(this: LightControl, { powerRefName }: ModuleRgbStrip): boolean {
    return this.services.RootState.circuits[powerRefName]?.state === true
  },

  checkZoneActive(this: LightControl, { strips }: P8RGB): boolean {
    return Object.values(strips).some(strip => this.isStripOn(strip))
  },

  /** Switches off the strips that are on, or all of them on where none is. */
  rgbZoneMaster(this: LightControl, zone: P8RGB): void {
    const strips = Object.values(zone.strips)
    const lit = strips.filter(strip => this.isStripOn(strip))
    touchStrips(this, lit.length > 0 ? lit : strips, 'pressRelease')
  },

  /** Passes a touch on to a strip. A finger that leaves takes back what it has just asked for by holding. */
  p8RGBTouchEvent(this: LightControl, strip: ModuleRgbStrip, event: CircuitEvent): void {
    if (event === 'hold') this.stripHold.after(MOMENT, () => this.services.dgnSvc.configCanForRGB(strip, event))
    else touchStrips(this, [strip], event)
  },
}

/** Several strips may hang on one circuit, which tells each of them whether to go on or off: it changes after the last. */
function touchStrips({ services, stripHold }: LightControl, strips: ModuleRgbStrip[], event: CircuitEvent): void {
  const { RootState, choices, dgnSvc } = services
  stripHold.stop()
  const switched = strips.filter(strip => dgnSvc.configCanForRGB(strip, event))
  const powers = new Set(switched.flatMap(({ powerRefName }) => RootState.circuits[powerRefName] ?? []))
  for (const power of powers) choices.choose(power, { state: !power.state })
}

/** Every zone follows its module again, beginning with what that has now. */
function hearSpeeds({ services }: LightControl): void {
  for (const zone of Object.values(services.lightSvc.rgbLightsV2?.zones ?? {})) {
    if (zone.receiveSpeedStatus) continue
    zone.receiveSpeedStatus = true
    zone.requestSettings()
  }
}
