/*
 * Draws the page of the zone that hvacSvc.currentHvacZone names. Schedule mode replaces it
 * entirely; otherwise Hvac sets out the header, the zone and the heat sources. Zone then decides
 * what can be operated: tempOverride leaves only warnings and a message, while hideOps takes away
 * the mode and fan keys but keeps the dial and the utilities. State is read from the services at
 * each render, and the touches handled here go to hvacPaneCtrl.
 */
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { VarioHeatEntry } from '../heaters/heaterEntry'
import { HeatSources } from '../heaters/heatSources'
import { Icon } from '../parts/icon'
import { Notice } from '../parts/notice'
import { useServices } from '../useServices'
import { ClimateHeader } from './climateHeader'
import { ClimateUtilities } from './climateUtilities'
import { Dial } from './dial'
import { FanKeys } from './fanKeys'
import { ScheduleMode } from './scheduleMode'

interface OfRoom {
  room: string
}

/** One climate zone: what it is set to, what it is like, and how to get there. */
export function Hvac() {
  const { backendSvc, hvacSvc } = useServices()
  // The current room may have no entry in climateZones. Zone is then left out, as it destructures
  // that entry, and HeatSources is still shown because tempOverride reads as undefined.
  const { climateZones, currentHvacZone: room, showScheduleMode } = hvacSvc
  if (showScheduleMode) return <ScheduleMode />
  return (
    <div class="contentArea">
      <section class="contentBox">
        <ClimateHeader icon={`img/${backendSvc.icons.hvac}`} title="Climate Control">
          <Sync room={room} />
        </ClimateHeader>
        {climateZones[room] && <Zone room={room} />}
      </section>
      {!climateZones[room]?.tempOverride && <HeatSources />}
    </div>
  )
}

/** Gives the settings of a zone to the rooms that it is configured with. */
function Sync({ room }: OfRoom) {
  // The turning icon follows fakeSyncingSpin alone and does not hold back another touch.
  const { hvacPaneCtrl } = useServices()
  if (!hvacPaneCtrl.hasSync(room)) return null
  return (
    <button class="jumpToPage" {...touch(() => hvacPaneCtrl.syncHvacZones(room))}>
      <span class={hvacPaneCtrl.fakeSyncingSpin ? 'rotateOpenIcon' : ''}>
        <Icon path="img/diagnostics/refresh.svg" />
      </span>
      Sync
    </button>
  )
}

/**
 * May only be rendered for a room that is in climateZones, which Hvac checks beforehand.
 */
function Zone({ room }: OfRoom) {
  const { hvacSvc } = useServices()
  // The notice tests genOvrdeZone against undefined, so even a false or empty value brings it up
  // when there are no warnings.
  const { genOvrdeZone, hideOps, hvacWarningMessage, tempOverride } = hvacSvc.climateZones[room]
  // All warnings are put into the markup, and the ones that differ from hvacWarningMessage are
  // merely given the class "unseen". The text is also the key, so it has to be unique within a
  // room.
  const warnings = hvacSvc.warningsFor(room)
  return (
    <>
      {(warnings.length > 0 || genOvrdeZone !== undefined) && (
        <Notice>
          <div class="oneOf">
            {warnings.map(text => (
              <div key={text} class={text === hvacWarningMessage ? undefined : 'unseen'}>
                {markup(text)}
              </div>
            ))}
          </div>
          {genOvrdeZone !== undefined && <GeneratorLimit />}
        </Notice>
      )}
      {tempOverride ? (
        <InvalidTemperature />
      ) : (
        <>
          <Dial room={room} isBig />
          {!hideOps && (
            <>
              <Modes room={room} />
              <FanKeys room={room} />
            </>
          )}
          <ClimateUtilities room={room} />
          <VarioHeatEntry room={room} />
        </>
      )}
    </>
  )
}

/** The generator feeds only some of the air conditioners. */
function GeneratorLimit() {
  const { hvacSvc, powerSvc } = useServices()
  // A coach without a limit gets Infinity, which no number of buttons exceeds, so the line about
  // the limit remains unseen.
  const { climateZones, hvacButtons = [], roomLimitOnGen = Infinity } = hvacSvc
  // Counts the air conditioning buttons there are, not the units that run. With three buttons and
  // a limit of 2 the line reads "Max of 2 A/Cs on gen power" while the generator runs; with two
  // buttons it stays unseen.
  const isLimited = powerSvc.power.acPower?.genRun && hvacButtons.length > roomLimitOnGen
  // Finds the first locked zone in the order of climateZones; further ones are not named. Its line
  // sits inside the one about the limit.
  const locked = Object.keys(climateZones).find(room => hvacSvc.isLocked(room))
  return (
    <div class={isLimited ? undefined : 'unseen'}>
      Max of {roomLimitOnGen} A/C{roomLimitOnGen !== 1 && 's'} on gen power
      <div class={locked ? undefined : 'unseen'}>Disabled Zone: {locked && markup(hvacSvc.nameOf(locked))}</div>
    </div>
  )
}

/**
 * Takes the place of the dial and all keys of the zone, and Hvac leaves out the heat sources in
 * the same case.
 */
function InvalidTemperature() {
  return (
    <p>
      <b class="warning">INVALID TEMPERATURE DETECTED!</b>
      <br />
      To continue using climate control in this room, operate manually from the touch screen inside your coach.
    </p>
  )
}

/**
 * modeKeys settles which modes a room has and how each key looks, so nothing is decided here. A
 * resting key is marked with aria-disabled rather than disabled, which keeps it focusable and its
 * handler attached.
 */
function Modes({ room }: OfRoom) {
  const { hvacPaneCtrl } = useServices()
  return (
    <div class="buttonArea">
      {hvacPaneCtrl.modeKeys(room).map(({ mode, name, icon, isOn, rests, isOverridden }) => (
        <button
          key={mode}
          class={`bttn tile ${isOn ? 'activeBttn' : ''} ${isOverridden ? 'overridden' : ''}`}
          aria-pressed={isOn}
          aria-disabled={rests}
          {...touch(() => hvacPaneCtrl.pressMode(room, mode))}
        >
          <Icon path={icon} />
          <span>{markup(name)}</span>
        </button>
      ))}
    </div>
  )
}
