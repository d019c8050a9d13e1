import type { FunctionComponent } from 'preact'
import type { ExteriorPage } from '../../app/devices/exterior/exteriorSvc'
import { useServices } from '../useServices'
import { Awnings } from './awnings'
import { BedLiftWarning } from './bedLiftWarning'
import { AwayFromCoach } from './exteriorConfirm'
import { Lifts } from './lifts'
import { Machine } from './machine'
import { ResetLiftPage } from './resetLiftPage'
import { SlideLockoutMessage } from './slideLockoutMessage'
import { Slides } from './slides'

const pages: Record<ExteriorPage, FunctionComponent> = {
  slide: Slides,
  awning: Awnings,
  lifts: Lifts,
  machine: Machine,
}

/** Whatever moves outside the coach, a page for each kind, and the questions about it. */
export function Exterior() {
  const { backendSvc, exteriorCtrl } = useServices()
  // The link may change while it is on view.
  if (exteriorCtrl.isAway) return <AwayFromCoach />
  const Page = pages[exteriorCtrl.page]
  return (
    <div class="contentArea">
      <Page />
      {exteriorCtrl.bedLiftWarning && <BedLiftWarning />}
      {exteriorCtrl.showSlideLockoutMessage && <SlideLockoutMessage />}
      {backendSvc.bedLiftStatus === 'resetLift' && <ResetLiftPage />}
    </div>
  )
}
