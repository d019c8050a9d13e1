/*
 * Lists the machines that are not hidden, by priority, each with keys to extend and retract and
 * sometimes one to stop, followed by the slide locks. `Mover` decides what each key does and
 * whether it is locked; this code supplies its circuit, text and arrow.
 */
import { markup } from '../../app/core/markup'
import type { Machine as MachineRecord } from '../../app/devices/exterior/Machinery'
import { useServices } from '../useServices'
import { InterlockNotice } from './interlockNotice'
import { MachineryHead } from './machineryHead'
import { Mover } from './mover'
import { inOrder, MoverBox } from './moverBox'
import { SlideLocks } from './slideLocks'

/** What else extends and retracts, such as a bunk or a lift gate. */
export function Machine() {
  const { dgnSvc } = useServices()
  return (
    <>
      <MachineryHead>
        <InterlockNotice kind="machine" />
      </MachineryHead>
      {inOrder(Object.values(dgnSvc.machines)).map(machine => (
        <OneMachine key={machine.refName} machine={machine} />
      ))}
      <SlideLocks />
    </>
  )
}

function OneMachine({ machine }: { machine: MachineRecord }) {
  const { RootState } = useServices()
  const { buttonCount, ext = '', name, ret = '', stop } = machine
  const key = (refName: string, usual: string, arrow: 'arrowUp' | 'arrowDown') => {
    // A circuit that is not in the list gives an empty object, so the usual text and the arrow are
    // used instead of the lookup failing.
    const { buttonText, hideArrow } = RootState.circuits[refName] ?? {}
    return (
      <Mover
        kind="machine"
        refName={refName}
        of={name}
        label={buttonText || usual}
        icon={hideArrow ? undefined : arrow}
      />
    )
  }
  // The stop key needs both a `buttonCount` of exactly 3 and a `stop` circuit: a machine with a
  // count of 2 shows two keys even if it names one.
  return (
    <MoverBox name={markup(name)}>
      {key(ext, 'Extend', 'arrowUp')}
      {key(ret, 'Retract', 'arrowDown')}
      {buttonCount === 3 && stop && <Mover kind="machine" refName={stop} of={name} label="Stop" />}
    </MoverBox>
  )
}
