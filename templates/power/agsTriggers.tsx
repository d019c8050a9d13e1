/*
 * Shows up to three keys for what may start the generator: low volts, climate load and
 * insufficient shore power. AgsTriggers works out from powerSvc.power which keys exist and what
 * they are called, and Trigger draws each one. A touch doesn't switch directly: the toggle is
 * handed to powerSvc.remoteWarning.
 */
import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { fieldOf } from '../../common/records'
import { useServices } from '../useServices'

/** What the automatic start of the generator goes by. */
export function AgsTriggers() {
  const { RootState, powerSvc } = useServices()
  const { power } = powerSvc
  // A name for the selected floor plan wins over the general one: with plan "35B", the key
  // "35BHvacTriggerName" is looked up before "HvacTriggerName".
  const { climateStart, dalwynInsfShore, insufShoreStart, voltBasedStart } = power
  /** Some floor plans have names of their own. */
  const nameOf = (key: 'LowVoltsName' | 'HvacTriggerName') =>
    (fieldOf(power, `${RootState.selectedFloorPlan}${key}`) ?? power[key]) as string | undefined
  const climateName = nameOf('HvacTriggerName')
  const goesWithClimate = dalwynInsfShore !== undefined
  // With dalwynInsfShore in the configuration the shore key follows climateStart, and false hides
  // it; otherwise insufShoreStart shows it with any value, even false.
  const hasShore = goesWithClimate ? climateStart : insufShoreStart !== undefined
  // Where it comes and goes, it keeps its place: the next touch must not hit another key.
  const hasPlace = goesWithClimate || 'insufShoreStart' in power
  return (
    <>
      <p class="quiet">AGS Triggers:</p>
      <div class="buttonArea agsTriggers">
        {!power.hideLowVolts && (
          <Trigger isOn={voltBasedStart} toggle={() => powerSvc.voltStartToggle()}>
            Low
            <br />
            {markup(nameOf('LowVoltsName') ?? 'Volts')}
          </Trigger>
        )}
        {!power.hideHvacLoad && climateName !== 'hide' && (
          <Trigger isOn={climateStart} toggle={() => powerSvc.hvacLoadTrig()}>
            {markup(climateName ?? 'HVAC<br>Load')}
          </Trigger>
        )}
        {hasPlace && (
          <Trigger
            isShown={hasShore}
            isOn={insufShoreStart}
            rests={!climateStart}
            toggle={() => powerSvc.insufShoreStartToggle()}
          >
            Insf.
            <br />
            Shore
          </Trigger>
        )}
      </div>
    </>
  )
}

interface Switch {
  isShown?: boolean
  isOn: boolean | undefined
  /** There is nothing to switch now. */
  rests?: boolean
  toggle: () => void
  children: ComponentChildren
}

/**
 * A resting key gets no touch handlers at all, as aria-disabled alone wouldn't stop a touch.
 */
function Trigger({ isShown = true, isOn = false, rests = false, toggle, children }: Switch) {
  const { powerSvc } = useServices()
  return (
    <button
      class={`bttn ${isShown ? '' : 'unseen'} ${isOn ? 'activeBttn' : ''}`}
      aria-pressed={isOn}
      aria-disabled={rests}
      {...(!rests && touch(() => powerSvc.remoteWarning(toggle)))}
    >
      <span>{children}</span>
    </button>
  )
}
