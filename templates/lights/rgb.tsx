/*
 * Draws the page for RGB zones that are made of circuits and named colours. Rgb looks up the zone
 * on view and hands it to Switches, for its strips, power key and show, and to Colors, for one key
 * per colour. The zone's showRunning flag runs through all of it: it lights the power key, gives
 * the show key its colour, goes into the look of each strip and clears the mark on the chosen
 * colour.
 */
import { capitalize } from '../../app/core/filters'
import { type CircuitEvent, circuitTouch, touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { RgbStrip, RgbZone } from '../../app/devices/lighting/Light'
import { BoxHead } from '../parts/boxHead'
import { Icon } from '../parts/icon'
import { JumpToPage } from '../parts/jumpToPage'
import { Zones } from '../parts/zones'
import { useServices } from '../useServices'
import { ColorKey } from './colorKey'
import { LightTile } from './lightTile'
import { LightUtilities } from './lightUtilities'

/** The RGB zones: their strips, colours and colour shows. */
export function Rgb() {
  const { backendSvc, lightControl, lightSvc } = useServices()
  // If currentRgbZone names none of the zones this is undefined, and only the head, the choice of
  // zone and the utilities of the room "rgb" are drawn.
  const zone = lightSvc.rgbZones()[lightSvc.currentRgbZone]
  const choose = (key: string) => {
    lightSvc.currentRgbZone = key
  }
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon={`img/${backendSvc.icons.p8rgbv2}`} title="RGB">
          <JumpToPage to="lights">Lights</JumpToPage>
        </BoxHead>
        <Zones zones={lightControl.getRgbZones()} current={lightSvc.currentRgbZone} choose={choose} />
        {zone && (
          <>
            <Switches zone={zone} />
            <Colors zone={zone} />
          </>
        )}
        <LightUtilities room="rgb" />
      </section>
    </div>
  )
}

/** What switches the zone as a whole or in parts, and its colour shows. */
function Switches({ zone }: { zone: RgbZone }) {
  const { dgnSvc, lightSvc } = useServices()
  // A zone may come without strips, and Object.values throws on undefined, hence the empty object.
  // A lastColor that is not among the colours just leaves the show key without a background.
  const { colors, lastColor = '', power, refName, show, showRunning, state, strips = {} } = zone
  // A running show counts as on even when the zone's own state is not true.
  const isOn = state === true || showRunning === true
  const shownStrips = Object.values(strips).filter(strip => dgnSvc.checkCircuit(strip.refName))
  return (
    <div class="buttonArea">
      {shownStrips.map(strip => (
        <Strip key={strip.refName} strip={strip} zone={zone} />
      ))}
      {lightSvc.hasPowerButton && (
        <button
          class={isOn ? 'bttn tile activeBttn' : 'bttn tile'}
          aria-pressed={isOn}
          {...touch(() => dgnSvc.canHandler(power))}
        >
          RGB
        </button>
      )}
      {show && (
        <>
          <button
            class={showRunning ? 'bttn tile colorKey' : 'bttn tile'}
            aria-pressed={showRunning === true}
            style={{ backgroundColor: showRunning ? colors[lastColor]?.buttonColor : undefined }}
            {...touch(() => dgnSvc.canHandler(show))}
          >
            <span>RGB Show</span>
          </button>
          {Object.values(lightSvc.rgbModes[refName] ?? {}).map(mode => (
            <LightTile
              key={mode.refName}
              name={mode.name}
              isOn={mode.state === true}
              dimmable={mode.dimmable === true}
              {...circuitTouch(mode, event => dgnSvc.configCan(mode, event))}
            />
          ))}
        </>
      )}
    </div>
  )
}

function Strip({ strip, zone }: { strip: RgbStrip; zone: RgbZone }) {
  const { RootState, lightControl } = useServices()
  const circuit = RootState.circuits[strip.refName]
  // A strip whose circuit is not in RootState counts as unlocked, and it gets the plain power
  // icon.
  const isLocked = circuit?.circuitLocked === true
  // The result is a class name, and aria-pressed is worked out by comparing it with "activeBttn".
  // If that class is renamed, both this method's result and the comparison have to change
  // together.
  const look = lightControl.stripPowerStatus(strip.refName, zone, isLocked, zone.showRunning === true)
  const { hold, holdRelease, state } = strip
  // The press itself is dropped, so rgbStripDimmable hears only of the events that come after it.
  // The lock goes along as an argument because a locked strip still has its touch handlers.
  const act = (event: CircuitEvent) => event !== 'press' && lightControl.rgbStripDimmable(strip, isLocked, event)
  return (
    <button
      class={`bttn tile ${look}`}
      aria-pressed={look === 'activeBttn'}
      // Only one that is lit can be dimmed.
      {...circuitTouch(state ? { hold, holdRelease } : {}, act)}
    >
      <Icon path={`img/vardane/${circuit?.dimmable ? 'dimPower' : 'power'}.svg`} />
      <span>{markup(strip.name)}</span>
    </button>
  )
}

function Colors({ zone }: { zone: RgbZone }) {
  // The colour's key in zone.colors is what toggleRgbColor receives; the capital letter is for the
  // label only.
  const { lightSvc } = useServices()
  // With the zone on, no show running and lastColor "red", the key for red is marked. Once a show
  // starts this is undefined, which equals no key, so none is marked.
  const current = zone.state && !zone.showRunning ? zone.lastColor : undefined
  return (
    <div class="buttonArea">
      {Object.entries(zone.colors).map(([color, { buttonColor }]) => (
        <ColorKey
          key={color}
          name={capitalize(color)}
          color={buttonColor}
          isChosen={color === current}
          choose={() => lightSvc.toggleRgbColor(color, zone)}
        />
      ))}
    </div>
  )
}
