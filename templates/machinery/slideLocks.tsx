import { markup } from '../../app/core/markup'
import type { MachineryKind } from '../../app/devices/exterior/operationMessages'
import { useServices } from '../useServices'
import { Face } from './mover'
import { MoverBox } from './moverBox'

/** The locks of slides. `kind` is the machinery whose text has to be acknowledged before they are used, if any. */
export function SlideLocks({ kind }: { kind?: MachineryKind }) {
  const { dgnSvc, exteriorCtrl } = useServices()
  return Object.entries(dgnSvc.slideLocks).map(([refName, record]) => {
    const { name = '', lock = '', unlock = '' } = record
    const isLocked = exteriorCtrl.slideLockStatus(record)
    // However long the finger stays, a lock has only these two.
    const actions = { hold: '', holdRelease: 'pressRelease' }
    const drives = (circuit: string) =>
      exteriorCtrl.machineryTouch({ drives: circuit, actions, kind, does: 'switches' })
    return (
      <MoverBox key={refName} name={markup(`${name.trim()} Lock`)}>
        <Face of={name} label="Lock" icon="lock" isOn={isLocked === true} {...drives(lock)} />
        <Face of={name} label="Unlock" icon="unlock" isOn={isLocked === false} {...drives(unlock)} />
      </MoverBox>
    )
  })
}
