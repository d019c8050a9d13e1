/*
 * Puts the tank box together: a head, the levels lying or upright, the keys, and the AquaGo entry
 * at the end. The direction of tankSvc chooses between the two kinds of levels.
 */
import { AquaGoEntry } from '../heaters/heaterEntry'
import { BoxHead } from '../parts/boxHead'
import { JumpToPage } from '../parts/jumpToPage'
import { useServices } from '../useServices'
import { TankKeys } from './tankKeys'
import { LyingTanks, UprightTanks } from './tankLevels'

/** How full the tanks are, and what pumps and heats their water. */
export function TanksWidget() {
  const { tankSvc } = useServices()
  // A coach can have an AquaGo without tanks; then its entry stands alone, without head or keys.
  if (!tankSvc.tanksExist) return <AquaGoEntry />
  return (
    <>
      <BoxHead icon="img/vardane/tanks.svg" title="Tanks">
        {tankSvc.showTankDumps() && <JumpToPage to="tankDumps">Tank Dumps</JumpToPage>}
      </BoxHead>
      {tankSvc.direction === 'horizontal' ? <LyingTanks /> : <UprightTanks />}
      <TankKeys />
      <AquaGoEntry />
    </>
  )
}
