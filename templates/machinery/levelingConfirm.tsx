/*
 * Puts a warning in front of the leveling page and picks which page and help belong to the system
 * in use. A remote connection gets a message whose only answer leads home; otherwise confirming
 * opens the Lippert page or the general one.
 */
import { markup } from '../../app/core/markup'
import { Caution } from '../parts/caution'
import { useServices } from '../useServices'
import { LevelingHelp } from './leveling'
import { LippertLevelingHelp } from './lippertLeveling'

/** Stands before the jacks. From afar it is the end of the way. */
export function LevelingConfirm() {
  const { RootState, SocketSvc, levelingSvc } = useServices()
  // This is tested before a page is chosen, so over a remote connection this screen offers no way
  // on to the jacks.
  if (SocketSvc.activeSocket() === 'remote') {
    return (
      <Caution answer="Acknowledge" onAnswer={() => RootState.changeScreen('home', 'footer')}>
        You are using a remote connection
        <br />
        (WiFi or cellular data).
        <br />
        To operate leveling controls, you must be connected locally.
      </Caution>
    )
  }
  // `LevelingConfirmHelp` makes the same test on `levelingSvc.lippert`; keep the two alike, or the
  // help will describe a different page from the one that opens.
  const page = levelingSvc.lippert ? 'lippertLeveling' : 'leveling'
  return (
    <Caution answer="Confirm" onAnswer={() => RootState.changeScreen(page, 'footer')}>
      {markup(levelingSvc.levelingSystem?.warningText)}
    </Caution>
  )
}

export function LevelingConfirmHelp() {
  return useServices().levelingSvc.lippert ? <LippertLevelingHelp /> : <LevelingHelp />
}
