/*
 * Supplies the zones and the two halves for the first version of the controller and leaves the
 * frame to ModuleRgbPage. In Colors the zone itself holds the slider positions and the red, green
 * and blue shown in the swatch, so sliding works on the zone and letting go sends the result.
 * Modes steps through mode, transition and frequency with the zone's own methods.
 */
import { touch } from '../../app/core/gestures'
import { isModuleSet } from '../../app/devices/lighting/Light'
import type { P8RGBV1 } from '../../classes/Lighting/P8RGBV1'
import { BLACK, css, hueColor, mix, presets, WHITE } from '../../classes/Lighting/rgbColors'
import { JumpToPage } from '../parts/jumpToPage'
import { Slider } from '../parts/slider'
import { Stepper } from '../parts/stepper'
import { useServices } from '../useServices'
import { ModuleRgbPage, Presets, Strips, Transition } from './moduleRgb'

interface OfZone {
  zone: P8RGBV1
}

/** The RGB zones on the first version of the module's controller. */
export function P8Rgbv1() {
  const { rgbLights } = useServices().lightSvc
  // Lights that are not a module's set have no zones of this kind, and the page then gets an empty
  // object instead of failing.
  const zones = isModuleSet(rgbLights) ? rgbLights.zones : {}
  return (
    <ModuleRgbPage zones={zones} nameless="HEY! GIVE THIS ZONE A NAME" Colors={Colors} Modes={Modes} modes="Show/Cycle">
      <JumpToPage to="lights">Lights</JumpToPage>
    </ModuleRgbPage>
  )
}

/** The sliders show the colour that they make, which is sent once the finger leaves them. */
function Colors({ zone }: OfZone) {
  const { lightControl } = useServices()
  const { sliders, sliderRed, sliderGreen, sliderBlue } = zone
  const { rgb, saturation, brightness } = sliders
  const hue = hueColor(rgb)
  const slider = (name: keyof typeof sliders) => ({
    value: sliders[name],
    // The order matters: processSliderChange is handed only the zone, so the new position has to
    // be stored there first.
    slide(value: number) {
      zone.moveSlider(name, value)
      lightControl.processSliderChange(zone)
    },
    // Reads the three values from the zone at the moment of release, since those destructured at
    // render may be older than the last move.
    end() {
      zone.sendUpdatedStatus(zone.sliderRed, zone.sliderGreen, zone.sliderBlue)
      zone.changeMode(0)
    },
  })
  // Blends black into a colour by the saturation slider, so that both ends of the brightness track
  // follow that slider as it moves.
  const dark = (color: typeof hue) => css(mix(color, BLACK, saturation))
  return (
    <>
      <div class="swatch" style={{ backgroundColor: css([sliderRed, sliderGreen, sliderBlue]) }} />
      <Presets zone={zone} presets={presets.p8rgbv1} />
      <Slider name="RGB" max={600} track="hues" {...slider('rgb')} />
      <Slider
        name="Saturation"
        max={100}
        track={[css(mix(hue, WHITE, brightness)), css(BLACK)]}
        {...slider('saturation')}
      />
      <Slider name="Brightness" max={100} track={[dark(hue), dark(WHITE)]} {...slider('brightness')} />
    </>
  )
}

function Modes({ zone }: OfZone) {
  // Swaps 0 and 1, as 1 - 0 is 1 and 1 - 1 is 0. It relies on mode being one of the two: a 2 would
  // give -1.
  return (
    <>
      <button class="bttn" {...touch(() => zone.changeMode(1 - zone.mode))}>
        Mode: {zone.modeArr[zone.mode]}
      </button>
      <Strips zone={zone} />
      <Transition zone={zone} />
      <Stepper
        name="Frequency"
        less={() => zone.updateRGBIndex(false, 'frequency')}
        more={() => zone.updateRGBIndex(true, 'frequency')}
      >
        <span>Frequency: {zone.freqArr[zone.frequency]}</span>
      </Stepper>
    </>
  )
}
