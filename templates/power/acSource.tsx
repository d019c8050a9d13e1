/*
 * Draws a box for the incoming AC power: the source in its title, a bar for each line, the utility
 * keys and a way to the EMS page. What appears depends on flags in `backendSvc.views` and
 * `acPower`, and the parts read the services themselves instead of being handed values.
 */
import { capitalize } from '../../app/core/filters'
import { touch } from '../../app/core/gestures'
import { numberOf } from '../../classes/Power/PowerBasics'
import { BoxHead } from '../parts/boxHead'
import { EntryRow } from '../parts/entryRow'
import { Icon } from '../parts/icon'
import { LevelBar } from '../parts/levelBar'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { UtilityKeys } from './utilityKeys'

/** Where the AC power comes from, and how much of it. */
export function AcSource() {
  const { RootState, backendSvc, powerCtrl, powerSvc } = useServices()
  const { emsPage, powerPage } = backendSvc.views
  const { hideBreaker, hideTransferSwitch } = powerSvc.power.acPower ?? {}
  // With `hideBreaker` the title stays "AC Power" even on shore, as the size beside it is gone
  // too.
  const isShore = powerCtrl.isOnShore() && !hideBreaker
  return (
    <section class="contentBox">
      <BoxHead icon={`img/vardane/${isShore ? 'shore' : 'acPower'}.svg`} title={isShore ? 'Shore' : 'AC Power'}>
        {!hideBreaker && <Source />}
      </BoxHead>
      {!hideTransferSwitch && <AcLines />}
      <UtilityKeys of={powerSvc.acUtils} />
      {emsPage && !powerPage && !RootState.emsDisable && <EntryRow label="EMS" to="emsSettings" />}
    </section>
  )
}

/** What feeds the coach; of shore power how much that may be, which a touch changes to the next size. */
function Source() {
  const { RootState, powerCtrl, powerSvc } = useServices()
  const { active = '', specialActive } = powerSvc.power.acPower ?? {}
  const { emsOverride } = RootState.circuits
  // Needs a circuit of this very type that is off; without one, power counts as managed. When true
  // it rules out the breaker key and outranks every other text below.
  const isUnmanaged = emsOverride?.type === 'dalwynEmsOverride' && !emsOverride.state
  const size = `${powerCtrl.shoreAmperes()} A`
  const isShore = powerCtrl.isOnShore() && !isUnmanaged
  if (isShore && powerSvc.canChangeBreakerSize()) {
    const change = touch(() => powerSvc.remoteWarning(() => powerSvc.changeShoreBreakerSize()))
    return (
      <button class="jumpToPage" aria-label={`Shore breaker ${size}`} {...change}>
        {size} <Icon path="img/frame/edit.svg" />
      </button>
    )
  }
  // The order decides: `specialActive` hides the breaker size even on shore, and `active` is used
  // only off shore.
  const source = specialActive ? 'Gen Auto' : isShore ? size : capitalize(active)
  return <span class="jumpToPage">{isUnmanaged ? 'EMS Disabled' : source}</span>
}

export function AcLines() {
  const { powerCtrl, powerSvc } = useServices()
  const lines = powerCtrl.acLines()
  // A size of 0 or none counts as 50, which keeps the division below valid: 25 A fills half the
  // bar, 60 A is cut to 100, and NaN becomes 0.
  const most = powerSvc.power.acPower?.shoreBreakerSize || 50
  // Equal voltages show once: 120 and 120 give "120 V", 120 and 118 give "120 / 118 V".
  const volts = new Set(lines.map(({ volts }) => volts))
  return (
    <>
      {lines.map(({ name, current }) => (
        <div key={name} class="leg">
          <span>{name}</span>
          <LevelBar percent={Math.min((numberOf(current) / most) * 100 || 0, 100)} />
          <span>{current} A</span>
        </div>
      ))}
      {lines.length > 0 && <Readings of={[['Voltage', `${[...volts].join(' / ')} V · ${lines[0].frequency} Hz`]]} />}
    </>
  )
}
