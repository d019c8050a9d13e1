/*
 * Holds what the pages for both versions of the RGB controller share: the frame with its choice of
 * zone and of half, and the preset keys, strip tiles and transition stepper that the halves are
 * built from. ModuleRgbPage is given the zones and two components, settles which zone is on view
 * and renders one half with it. The chosen zone is kept in lightSvc, while the chosen half is
 * state of the page and is lost when it unmounts.
 */
import type { ComponentChildren, FunctionComponent } from 'preact'
import { useState } from 'preact/hooks'
import { circuitTouch } from '../../app/core/gestures'
import type { ModuleRgbStrip, P8RGB } from '../../classes/Lighting/P8RGB'
import { css, isPreset, type Preset } from '../../classes/Lighting/rgbColors'
import { BoxHead } from '../parts/boxHead'
import { Choice } from '../parts/choice'
import { Stepper } from '../parts/stepper'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'
import { ColorKey } from './colorKey'
import { DIMMING_INTERVAL, LightTile } from './lightTile'

interface OfZone {
  zone: P8RGB
}

/**
 * The type parameter ties the zones to the two halves, so each version's components receive their
 * own zone class without a cast.
 */
interface Page<Zone> {
  /** The way to another page, if there is one. */
  children?: ComponentChildren
  zones: Record<string, Zone>
  /** The name of a zone that has none. */
  nameless: string
  /** The two halves of a zone's page, and the title of the second. */
  Colors: FunctionComponent<{ zone: Zone }>
  Modes: FunctionComponent<{ zone: Zone }>
  modes: string
}

/** The zones of either version, one of them on view. */
export function ModuleRgbPage<Zone extends P8RGB>({ children, zones, nameless, Colors, Modes, modes }: Page<Zone>) {
  const { backendSvc, lightSvc } = useServices()
  // Kept per zone, so each remembers its own half. After choosing modes for a zone "a" this is {
  // a: 'modes' }; a zone "b" has no entry and opens on its colours, and going back to "a" finds
  // its modes again.
  const [shown, show] = useState<Record<string, 'colors' | 'modes'>>({})
  // The zone that was chosen may have gone since.
  const current = lightSvc.currentRgbZone in zones ? lightSvc.currentRgbZone : Object.keys(zones)[0]
  // With no zones at all, current is undefined and so is this, and neither the choice of half nor
  // a half is drawn.
  const zone = zones[current]
  const half = shown[current] ?? 'colors'
  const choose = (key: string) => {
    lightSvc.currentRgbZone = key
  }
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon={`img/${backendSvc.icons.p8rgbv2}`} title="RGB">
          {children}
        </BoxHead>
        <Zones
          zones={Object.entries(zones).map(([key, { displayName }]) => [key, String(displayName || nameless)])}
          current={current}
          choose={choose}
        />
        {zone && (
          <>
            <Choice
              options={[
                ['colors', 'Color Selection'],
                ['modes', modes],
              ]}
              current={half}
              choose={half => show({ ...shown, [current]: half })}
            />
            {half === 'colors' ? <Colors zone={zone} /> : <Modes zone={zone} />}
          </>
        )}
      </section>
    </div>
  )
}

/** The colours that have a name. */
export function Presets({ zone, presets }: OfZone & { presets: Preset[] }) {
  // A preset's preview, where it has one, colours the key only: choosePreset and isPreset get the
  // whole preset.
  const { lightControl } = useServices()
  return (
    <div class="buttonArea">
      {presets.map(preset => (
        <ColorKey
          key={preset.name}
          name={preset.name}
          color={css(preset.preview ?? preset.color)}
          isChosen={isPreset(preset, zone)}
          choose={() => lightControl.choosePreset(preset, zone)}
        />
      ))}
    </div>
  )
}

export function Strips({ zone }: OfZone) {
  const { RootState, lightControl } = useServices()
  // A strip can be hidden by its own flag or by that of the circuit that powers it. If that
  // circuit is not in RootState the strip stays, since undefined is not true.
  const isShown = ({ hide, powerRefName }: ModuleRgbStrip) => !hide && RootState.circuits[powerRefName]?.hide !== true
  const strips = Object.entries(zone.strips).filter(([, strip]) => isShown(strip))
  return (
    <div class="buttonArea">
      {strips.map(([key, strip]) => (
        <LightTile
          key={key}
          name={strip.name}
          isOn={lightControl.isStripOn(strip)}
          dimmable={strip.dimmable === true}
          {...circuitTouch(strip, event => lightControl.p8RGBTouchEvent(strip, event), {
            holdInterval: DIMMING_INTERVAL,
          })}
        />
      ))}
    </div>
  )
}

/** How a show goes from one colour to the next. */
export function Transition({ zone }: OfZone) {
  // The zone holds an index, and the words come from transArr. The boolean gives the direction of
  // the step, true for more; how the index moves at either end is up to updateRGBIndex.
  return (
    <Stepper
      name="Transition"
      less={() => zone.updateRGBIndex(false, 'transition')}
      more={() => zone.updateRGBIndex(true, 'transition')}
    >
      <span>Transition: {zone.transArr[zone.transition]}</span>
    </Stepper>
  )
}
