import type { Circuit } from '../../common/circuit'
import { useServices } from '../useServices'

/** Lit while the circuit is on that the key of another one names as its indicator; nothing for a key without one. */
export function IndicatorDot({ of }: { of: Circuit }) {
  const { RootState } = useServices()
  if (!of.indicatorBtn) return null
  const isOn = RootState.circuits[of.indicatorBtn]?.state === true
  return <i class={isOn ? 'dot good' : 'dot off'} role="img" aria-label={isOn ? 'On' : 'Off'} />
}
