import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { fieldOf } from '../../common/records'
import { useServices } from '../useServices'

/** What the automatic start of the generator goes by. */
export function AgsTriggers() {
  const { RootState, powerSvc } = useServices()
  const { power } = powerSvc
  const { climateStart, dalwynInsfShore, insufShoreStart, voltBasedStart } = power
  /** Some floor plans have names of their own. */
  const nameOf = (key: 'LowVoltsName' | 'HvacTriggerName') =>
    (fieldOf(power, `${RootState.selectedFloorPlan}${key}`) ?? power[key]) as string | undefined
  const climateName = nameOf('HvacTriggerName')
  const hasShore = dalwynInsfShore === undefined ? insufShoreStart !== undefined : climateStart
  return (
    <>
      <p class="quiet">AGS Triggers:</p>
      <div class="buttonArea">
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
        {hasShore && (
          <Trigger isOn={insufShoreStart} toggle={() => powerSvc.insufShoreStartToggle()}>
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
  isOn: boolean | undefined
  toggle: () => void
  children: ComponentChildren
}

function Trigger({ isOn = false, toggle, children }: Switch) {
  const { powerSvc } = useServices()
  return (
    <button
      class={isOn ? 'bttn activeBttn' : 'bttn'}
      aria-pressed={isOn}
      {...touch(() => powerSvc.remoteWarning(toggle))}
    >
      <span>{children}</span>
    </button>
  )
}
