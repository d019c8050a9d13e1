import { markup } from '../../app/core/markup'
import { Caution } from '../parts/caution'
import { useServices } from '../useServices'

/** Stands before the machinery. From afar it is the end of the way. */
export function ExteriorConfirm() {
  const { RootState, exteriorCtrl, exteriorSvc } = useServices()
  if (exteriorCtrl.isAway) return <AwayFromCoach />
  return (
    <Caution answer="Confirm" onAnswer={() => RootState.changeScreen('exterior', 'footer')}>
      {markup(exteriorSvc.userWarningMessage)}
    </Caution>
  )
}

/** Machinery is moved only by somebody who sees it. */
export function AwayFromCoach() {
  const { RootState, exteriorSvc } = useServices()
  return (
    <Caution answer="Acknowledge" onAnswer={() => RootState.changeScreen('home', 'footer')}>
      {markup(exteriorSvc.remoteOperatorWarningMessage)}
    </Caution>
  )
}
