import type { ComponentChildren } from 'preact'
import { markup } from '../../app/core/markup'
import type { Circuit } from '../../common/circuit'
import { fieldOf } from '../../common/records'
import { BoxHead } from '../parts/boxHead'

interface Moved {
  name: ComponentChildren
  /** What stands beside its name, and between that and the keys. Neither may change its height under a finger. */
  beside?: ComponentChildren
  above?: ComponentChildren
  /** Its keys, two to a line. */
  children: ComponentChildren
}

/** One thing that moves: its name and its keys. */
export function MoverBox({ name, beside, above, children }: Moved) {
  return (
    <section class="contentBox">
      <BoxHead title={name}>{beside}</BoxHead>
      {above}
      <div class="movers">{children}</div>
    </section>
  )
}

type FaultField = 'exteriorPageSlideFault' | 'exteriorPageAwningFault' | 'exteriorPageLiftFault'

/** The fault of something that moves, beside its name, while the circuit that tells of it is on. */
export function Fault({ circuit, text }: { circuit: Circuit | undefined; text: FaultField }) {
  return circuit && <span class={circuit.state ? 'fault' : 'fault unseen'}>{markup(fieldOf(circuit, text))}</span>
}

/** Those that are shown, in the order that the configuration gives them. */
export function inOrder<Kind extends { hide?: boolean; priority?: number }>(all: Kind[]): Kind[] {
  return all.filter(({ hide }) => !hide).toSorted((one, other) => (one.priority ?? 0) - (other.priority ?? 0))
}
