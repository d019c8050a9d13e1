/*
 * Draws the page for a leveling system of the `LevelingModel` class, and its help. Status
 * indicators, utility keys and jack keys are all read from the one system object that
 * `levelingSvc` holds. Touches go back through `LevelingKey`, and the jack keys also write a
 * `state` on their button, which is what makes them look lit. Indicators and grid points take
 * their colour from the same function, so a lamp and a dot follow the same rule.
 */
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { Leveling as LevelingModel } from '../../classes/Leveling/Leveling'
import type { GridPoint, StatusIndicator } from '../../classes/Leveling/LevelingSystem'
import { BoxHead } from '../parts/boxHead'
import { EntryRow } from '../parts/entryRow'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { useServices } from '../useServices'
import { Grid, Jacks, LevelingKey } from './jacks'

/**
 * Serves both the grid's points and the status indicators. If the colour for the current state is
 * undefined, no colour is set here and the dot takes whatever the styles give it.
 */
const colorOf = ({ activeColor, inactiveColor, state }: GridPoint) => (state ? activeColor : inactiveColor)

/** The jacks of a leveling system, what they do, and which of them stand. */
export function Leveling() {
  const { backendSvc, levelingSvc } = useServices()
  // Whether the status box is open is kept in the service, not in this component, so taking the
  // page off the screen does not by itself close the box.
  const { levelingSystem: system, statusBoxExpanded } = levelingSvc
  // The check at run time also narrows the type: `additionalStatusBox`, `statusGrid` and
  // `lightsJacks` are read below only once it has passed. With no system, or one of another class,
  // the page draws nothing.
  if (!(system instanceof LevelingModel)) return null
  const indicators = system.additionalStatusBox
  return (
    <div class="contentArea flowing">
      <section class="contentBox lead">
        <BoxHead icon={`img/${backendSvc.icons.leveling}`} title="Leveling" />
        <EntryRow
          label={
            <span class="lamps">
              {indicators.map(indicator => (
                <span key={indicator.refName}>
                  {markup(indicator.abbreviation)} <Indicator of={indicator} />
                </span>
              ))}
            </span>
          }
          name="What these mean"
          isOpen={statusBoxExpanded}
          {...touch(() => {
            levelingSvc.statusBoxExpanded = !statusBoxExpanded
          })}
        />
        {statusBoxExpanded &&
          indicators.map(indicator => (
            <p key={indicator.refName} class="row">
              {markup(indicator.displayName)} <Indicator of={indicator} />
            </p>
          ))}
      </section>
      <section class="contentBox lead staying">
        <div class="keyRow">
          {system.utilityButtons.map(button => (
            <LevelingKey key={button.refName} button={button} />
          ))}
        </div>
      </section>
      <section class="contentBox lead">
        <Jacks
          positions={system.jackButtons}
          upper="retractJack"
          icons={{ retractJack: 'img/frame/arrowUp.svg', extendJack: 'img/frame/arrowDown.svg' }}
          touched={(position, key, isDown) => {
            // `position` is the index that `Jacks` got from mapping this same array, so the entry
            // is there; either of its two keys may still be missing.
            const button = system.jackButtons[position][key]
            // `LevelingKey` looks switched on when its button's `state` is true, so this lights
            // the key on touch and darkens it on release, and only for systems with `lightsJacks`
            // set.
            if (system.lightsJacks && button) button.state = isDown
          }}
        >
          <Grid rows={system.statusGrid} colorOf={colorOf} />
        </Jacks>
      </section>
    </div>
  )
}

function Indicator({ of }: { of: StatusIndicator }) {
  return <i class="dot" role="img" aria-label={of.state ? 'on' : 'off'} style={{ color: colorOf(of) }} />
}

export function LevelingHelp() {
  return (
    <HelpOverlay title="Leveling">
      <HelpTopic title="Operating Jacks">
        Some coaches may require that certain conditions are met to safely operate jacks.
      </HelpTopic>
      <HelpTopic title="Jack Display">Red: The jack has extended or retracted from Level</HelpTopic>
    </HelpOverlay>
  )
}
