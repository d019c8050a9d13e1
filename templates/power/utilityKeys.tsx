/*
 * Turns a record of configured circuits into a row of keys. Each key takes its look from the state
 * of its circuit and passes its commands and touch events on to powerSvc.
 */
import { hide } from '../../app/core/filters'
import { markup } from '../../app/core/markup'
import { isUtilityOn } from '../../app/devices/power/energyManagement'
import type { Circuit } from '../../common/circuit'
import { CircuitKey, pictureOf } from '../parts/circuitKey'
import { useServices } from '../useServices'

/** The keys that a configuration adds to one side of the power: `<UtilityKeys of={powerSvc.acUtils} />`. */
export function UtilityKeys({ of }: { of: Record<string, Circuit> }) {
  const { powerSvc } = useServices()
  // A circuit without a priority counts as 0: priorities 2, none and 1 come out as none, 1, 2.
  // Equal ones keep their order, and toSorted leaves the list it is given unchanged.
  const utilities = hide(Object.values(of)).toSorted((one, other) => (one.priority ?? 0) - (other.priority ?? 0))
  if (utilities.length === 0) return null
  return (
    <div class="buttonArea">
      {utilities.map(utility => {
        // A shed circuit is drawn as on, but in yellow and with a text. Setting noShed overrides
        // the shed flag, and then isUtilityOn alone decides.
        const isShed = utility.shed === true && !utility.noShed
        return (
          <CircuitKey
            key={utility.refName}
            refName={utility.refName}
            icon={pictureOf(utility.image) ?? 'img/vardane/agsIcon.svg'}
            isOn={isShed || isUtilityOn(utility)}
            active={isShed ? 'hvacYellow' : undefined}
            commands={powerSvc.utilityCommands(utility)}
            drive={event => powerSvc.powerUtilityTouchEvent(utility, event)}
          >
            {markup(utility.name)} {isShed && (utility.shedText ?? 'SHED')}
          </CircuitKey>
        )
      })}
    </div>
  )
}
