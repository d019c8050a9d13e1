/*
 * Supplies the zones and the two halves for the second version of the controller and leaves the
 * frame to ModuleRgbPage. Colors has a power key, the presets and three sliders; Modes has the
 * show key, strips, transition and speed. The hue and saturation sliders are processed on release,
 * whereas brightness is passed on through the shared sliders service while it moves.
 */
import { touch } from '../../app/core/gestures'
import type { P8RGBV2 } from '../../classes/Lighting/P8RGBV2'
import { css, hueColor, presets, WHITE } from '../../classes/Lighting/rgbColors'
import { Slider } from '../parts/slider'
import { useServices } from '../useServices'
import { ModuleRgbPage, Presets, Strips, Transition } from './moduleRgb'

interface OfZone {
  zone: P8RGBV2
}

/** The RGB zones on the second version of the module's controller. */
export function P8Rgbv2() {
  const { lightSvc } = useServices()
  const zones = Object.entries(lightSvc.rgbLightsV2?.zones ?? {})
  // Filters entries, not values, so that the object rebuilt from them keeps the service's keys,
  // which currentRgbZone has to match.
  const shown = zones.filter(([, zone]) => !zone.hide && lightSvc.showP8RGBZone(zone))
  return (
    <ModuleRgbPage
      zones={Object.fromEntries(shown)}
      nameless="MISSING NAME"
      Colors={Colors}
      Modes={Modes}
      modes="Mode Setup"
    />
  )
}

function Colors({ zone }: OfZone) {
  const { lightControl, sliders: allSliders } = useServices()
  const { red, green, blue, sliders } = zone
  const color = css([red, green, blue])
  const isOn = lightControl.checkZoneActive(zone)
  const slider = (name: 'rgb' | 'saturation') => ({
    value: sliders[name],
    slide: (value: number) => zone.moveSlider(name, value),
    // While the finger moves only moveSlider runs; the processing, and after it the change to mode
    // 0, wait until it leaves.
    end() {
      lightControl.processSliderChangeV2(zone)
      zone.changeMode(0)
    },
  })
  return (
    <>
      <button
        class="bttn tile colorKey chosenColor"
        aria-pressed={isOn}
        style={{ outlineColor: color, backgroundColor: isOn ? color : undefined }}
        {...touch(() => lightControl.rgbZoneMaster(zone))}
      >
        <span>Power</span>
      </button>
      <Presets zone={zone} presets={presets.p8rgbv2} />
      <Slider name="RGB" max={600} track="hues" {...slider('rgb')} />
      <Slider name="Saturation" max={100} track={[css(hueColor(sliders.rgb)), css(WHITE)]} {...slider('saturation')} />
      <Slider
        name="Brightness"
        max={19}
        value={zone.dimmingValue}
        spoken={`${100 - 5 * zone.dimmingValue} %`}
        track={['white', 'black']}
        slide={value => {
          // The scale runs backwards: 0 is spoken as 100 %, 10 as 50 % and 19, the maximum, as 5
          // %, so the slider does not reach 0 %. The value is stored first because
          // adjustDimmingViaSlider gets only the zone and has to find it there.
          zone.dimmingValue = value
          allSliders.slide(zone, () => lightControl.adjustDimmingViaSlider(zone))
        }}
      />
    </>
  )
}

function Modes({ zone }: OfZone) {
  const { choices, lightControl } = useServices()
  // The slider moves over positions in freqArr, not over seconds, and its maximum is the last
  // position. A frequency outside the array gives undefined, which shows as an empty text.
  const speed = zone.freqArr[zone.frequency]
  return (
    <>
      <button
        class={zone.mode === 1 ? 'bttn activeBttn' : 'bttn'}
        aria-pressed={zone.mode === 1}
        {...touch(() => zone.changeMode(1 - zone.mode))}
      >
        Show Mode
      </button>
      <Strips zone={zone} />
      <Transition zone={zone} />
      <Slider
        name="Speed"
        text={speed === undefined ? '' : `${speed} sec`}
        max={zone.freqArr.length - 1}
        value={zone.frequency}
        slide={frequency => choices.slide(zone, { frequency })}
        end={() => lightControl.processFreqChange(zone)}
      />
    </>
  )
}
