import { markup } from '../../app/core/markup'
import { Caution } from '../parts/caution'
import { useServices } from '../useServices'
import { AwayFromCoach } from './exteriorConfirm'

/** What the owner has to acknowledge before machinery of a kind moves. */
export function Acknowledgement() {
  const { exteriorCtrl, exteriorSvc } = useServices()
  if (exteriorCtrl.isAway) return <AwayFromCoach />
  return (
    <Caution answer="Acknowledge" onAnswer={() => exteriorCtrl.acknowledge()}>
      {markup(exteriorSvc.currentAcknowledgementMessage)}
    </Caution>
  )
}
