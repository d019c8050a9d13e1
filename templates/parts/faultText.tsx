import { markup } from '../../app/core/markup'
import type { Circuit } from '../../common/circuit'

/** What the key of a circuit says while that has a fault. */
export function FaultText({ circuit }: { circuit: Circuit }) {
  const message = markup(String(circuit.faultMessage ?? 'Fault'))
  if (circuit.showOnlyFaultMessage) return <>{message}</>
  return (
    <>
      {markup(circuit.name)}
      <br />
      {message}
    </>
  )
}
