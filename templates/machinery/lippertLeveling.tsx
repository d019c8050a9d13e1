/*
 * Draws the page of a Lippert leveling system: process keys, jack keys around a picture of the
 * coach, jack type and placement, process status and faults. Everything shown is read from
 * `levelingSvc.lippert`, and most touches end in a method of that object. Pressing a jack key also
 * reports a count to the system, which in turn gives the colours of the grid, so the colours
 * reflect touches and not measured positions. Changing type or placement alters which dots are
 * visible.
 */
import { gestures, touch } from '../../app/core/gestures'
import type { LippertLeveling as LippertSystem } from '../../classes/Leveling/LippertLeveling'
import { BoxHead } from '../parts/boxHead'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { PopUp } from '../parts/popUp'
import { useServices } from '../useServices'
import { Grid, Jacks, LevelingKey } from './jacks'

/** In ms: how long a finger rests on the type of the jacks to change it. */
const TYPE_HOLD = 3000
/** The corners, which are all that the picture shows of electric jacks on the sides. */
const cornerPoints = ['frontLeft', 'frontRight', 'bottomLeft', 'bottomRight']

/** What the colours of the jacks are worth. */
const COLORS = 'The colors count the touches on the keys of a jack. They do not measure where it is.'

/** The jacks, process and faults of a system that has a touchpad of its own. */
export function LippertLeveling() {
  const { backendSvc, levelingSvc } = useServices()
  const system = levelingSvc.lippert
  // The service may hold no Lippert system, and all that follows reads from it.
  if (!system) return null
  // Keys are found by their exact display name. If no button has that name, `LevelingKey` gets
  // undefined and leaves an empty span, so the rest of the row still draws.
  const buttonNamed = (name: string) => system.utilityButtons.find(({ displayName }) => displayName === name)
  // What runs by itself can be aborted at once: the module may hold back for seconds that it does.
  const run = (refName: string) => (isDown: boolean) => isDown && system.showProcess(refName)
  // The jack type needs a hold of 3000 ms, while the placement beside it changes on a plain touch.
  // Clear Faults is lit by the number of faults in `errorDict`, not by its button's own state. An
  // empty process status is replaced by a non-breaking space, so its line keeps its height.
  return (
    <div class="contentArea flowing">
      <section class="contentBox lead staying">
        <BoxHead icon={`img/${backendSvc.icons.leveling}`} title="Leveling" />
        <div class="keyRow">
          <LevelingKey button={buttonNamed('Abort Process')} active="redBttn" />
          <LevelingKey button={buttonNamed('Auto Level')} touched={run('autoLevel')} />
          <LevelingKey button={buttonNamed('Retract All')} touched={run('allRetract')} />
        </div>
      </section>
      <section class="contentBox">
        <JackArea system={system} />
        <p class="quiet">{COLORS}</p>
      </section>
      <section class="contentBox">
        <div class="keyRow">
          <button
            class="bttn"
            aria-label={`Jack Type ${system.jackType}`}
            {...gestures({ hold: () => system.setJackType(), holdInterval: TYPE_HOLD })}
          >
            <span>Jack Type</span> {system.jackType}
          </button>
          <button class="bttn" aria-label={`Jacks on ${system.jackAngle}`} {...touch(() => system.setJackAngle())}>
            {system.jackAngle}
          </button>
        </div>
        <BoxHead title="Current Process/Status" />
        <p>{system.processStatus || '\u00a0'}</p>
        <BoxHead title="Fault Status" />
        <LevelingKey
          button={buttonNamed('Clear Faults')}
          active="redBttn"
          isOn={system.errorDict.size > 0}
          touched={isDown => isDown && system.setFaultClear()}
        />
        {[...system.errorDict].map(([code, fault]) => (
          <p key={code} class="warning">
            {' - '}
            {fault}
          </p>
        ))}
        {system.errorDict.size > 0 && (
          <p>If fault has been cleared recently and still visible on screen, refresh app!!</p>
        )}
      </section>
      {system.warnsOfHitch && <HitchWarning system={system} />}
    </div>
  )
}

/**
 * Adapts the shared `Jacks` and `Grid` to the chosen jack type and placement. Here extend stands
 * above retract, the reverse of the general leveling page.
 */
function JackArea({ system }: { system: LippertSystem }) {
  const isElectricSides = system.jackType === 'ELECTRIC' && system.jackAngle === 'Sides'
  const isHydraulicSides = system.jackType === 'HYDRAULIC' && system.jackAngle === 'Sides'
  // The grid is rebuilt on each render from the system's own points, so a change of type or
  // placement shows without any stored copy to update.
  const rows = system.statusGrid.map(row =>
    row.map(point => {
      const role = point.displayName ?? ''
      // With electric jacks on the sides a point's own `hide` is ignored: `frontLeft` shows even
      // if flagged hidden, and `rear` or a point without a name is hidden. With hydraulic jacks on
      // the sides the flag counts, and `rear` is hidden as well. In other cases the flag alone
      // decides.
      const hide = isElectricSides ? !cornerPoints.includes(role) : point.hide || (isHydraulicSides && role === 'rear')
      // The spread makes a new point, so the system's own `hide` flags stay as they were and are
      // there again when the type or placement changes.
      return { ...point, hide }
    }),
  )
  return (
    <Jacks
      positions={system.jackButtons}
      hasCorners={isElectricSides}
      upper="extendJack"
      icons={{ extendJack: 'img/frame/plus.svg', retractJack: 'img/frame/minus.svg' }}
      touched={(position, key, isDown) => {
        const button = system.jackButtons[position]?.[key]
        // A jack may lack one of its keys. Where there is one, its state follows the finger, which
        // lights it while it is held.
        if (button) button.state = isDown
        // Counted on touch only, so a press and its release make one step however long the hold.
        // Two presses on extend and one on retract pass 1, 1 and -1.
        if (isDown) system.countTouch(position, key === 'extendJack' ? 1 : -1)
      }}
    >
      <Grid rows={rows} colorOf={point => system.colorOf(point)} />
    </Jacks>
  )
}

/** It holds up nothing: frames and stops go on behind it. */
function HitchWarning({ system }: { system: LippertSystem }) {
  return (
    <PopUp title="Warning">
      <p>
        The Hitch Height process has been activated. Once this process is finished, verify that the REAR jacks are fully
        retracted.
      </p>
      <div class="keyRow">
        <button
          class="bttn"
          {...touch(() => {
            // The page draws this pop-up only while the flag is set, so clearing it is what closes
            // the warning. The handler sends no command to the jacks.
            system.warnsOfHitch = false
          })}
        >
          OK
        </button>
      </div>
    </PopUp>
  )
}

export function LippertLevelingHelp() {
  return (
    <HelpOverlay title="Leveling">
      <HelpTopic title="Change Jack Type">
        Press and hold Jack Type for 3 seconds to toggle between Hydraulic and Electric types.
      </HelpTopic>
      <HelpTopic title="Jack Color Display">
        RED - The jack is retracted from Level
        <br />
        GREEN - The jack is Level
        <br />
        BLUE - The jack is extended from Level
        <br />
        {COLORS}
      </HelpTopic>
    </HelpOverlay>
  )
}
