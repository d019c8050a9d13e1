import type { Circuit } from '../../common/circuit'
import { useServices } from '../useServices'
import { Lamp } from './lamp'

/** Lit while the circuit is on that the key of another one names as its indicator; nothing for a key without one. */
export function IndicatorDot({ of }: { of: Circuit }) {
  const { RootState } = useServices()
  if (!of.indicatorBtn) return null
  return <Lamp isOn={RootState.circuits[of.indicatorBtn]?.state === true} />
}
