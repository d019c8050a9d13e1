/*
 * Shows the fan of a climate zone as speed keys, with a slider and its percentage where the zone
 * has one. Keys send a speed at once through hvacPaneCtrl.setFan, while the slider passes its
 * values to choices.slide and calls sendFanValue when the movement ends.
 */
import { touch } from '../../app/core/gestures'
import { markup, plain } from '../../app/core/markup'
import type { HvacZone } from '../../classes/Hvac/HvacZone'
import { Icon } from '../parts/icon'
import { useSlide } from '../parts/useSlide'
import { useServices } from '../useServices'

interface OfRoom {
  room: string
  /** Leaves out the speed that the zone chooses by itself. */
  isManual?: boolean
}

/** How fast the fan of a zone runs: a few speeds, or a slider. */
export function FanKeys({ room, isManual = false }: OfRoom) {
  const { hvacPaneCtrl, hvacSvc } = useServices()
  const zone = hvacSvc.climateZones[room]
  const keys = hvacPaneCtrl.fanKeys(room).filter(({ speed }) => !isManual || speed !== 'auto')
  // hideFans is overruled by a slider, and the speed keys then return along with it. AHOnly hides
  // everything in either case.
  if (zone.AHOnly || (zone.hideFans && !zone.hasSlider)) return null
  return (
    <div class="speeds">
      <Icon path="img/vardane/fanWhite.svg" />
      {zone.hasSlider && <Slider zone={zone} />}
      {zone.hasSlider && <span class="quiet">{zone.fanValue ?? 0}%</span>}
      <div class="segments">
        {keys.map(({ speed, name, isOn, rests }) => (
          <button
            key={speed}
            class={isOn ? 'bttn activeBttn' : 'bttn'}
            aria-label={`Fan ${plain(name)}`}
            aria-pressed={isOn}
            aria-disabled={rests && !isOn}
            {...touch(() => hvacPaneCtrl.setFan(room, speed))}
          >
            <span>{markup(name)}</span>
          </button>
        ))}
      </div>
    </div>
  )
}

/**
 * Expects a zone that has a slider, as its limits are read from there. The range ends at 100, and
 * a zone without a value yet starts at 0.
 */
function Slider({ zone }: { zone: HvacZone }) {
  const { choices, hvacPaneCtrl } = useServices()
  const slide = useSlide({
    begin: () => hvacPaneCtrl.fanSlide(zone),
    slide: fanValue => choices.slide(zone, { fanValue }),
    end: () => hvacPaneCtrl.sendFanValue(zone),
  })
  return (
    <input
      class="isRange"
      type="range"
      aria-label="Fan speed"
      min={Number(zone.minFanSliderValue)}
      max={100}
      step={Number(zone.fanSliderStepValue)}
      value={zone.fanValue ?? 0}
      disabled={hvacPaneCtrl.disableSlider(zone)}
      {...slide}
    />
  )
}
