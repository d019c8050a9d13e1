/*
 * Lists the lifts that are not hidden, by priority, each in a box with one key for each entry in
 * its `directions`. Those entries pair a direction's name with the circuit it drives: the circuit
 * goes to `Mover`, while the name picks the arrow and stands in as the label when the circuit has
 * no display name, or an empty one.
 */
import { markup } from '../../app/core/markup'
import { useServices } from '../useServices'
import { InterlockNotice } from './interlockNotice'
import { MachineryHead } from './machineryHead'
import { Mover } from './mover'
import { Fault, inOrder, MoverBox } from './moverBox'

/** The lifts, with a key for each of their directions. */
export function Lifts() {
  const { RootState, dgnSvc, exteriorSvc } = useServices()
  return (
    <>
      <MachineryHead>{exteriorSvc.hasConfigWarningMessages && <InterlockNotice kind="lift" />}</MachineryHead>
      {inOrder(Object.values(dgnSvc.lifts)).map(({ directions, name, refName: lift }) => (
        <MoverBox
          key={lift}
          name={markup(name)}
          beside={<Fault circuit={exteriorSvc.exteriorLiftFaults[lift]} text="exteriorPageLiftFault" />}
        >
          {Object.entries(directions).map(([direction, refName]) => (
            <Mover
              key={refName}
              kind="lift"
              refName={refName}
              of={name}
              label={RootState.circuits[refName]?.displayName || direction}
              icon={arrows[direction]}
            />
          ))}
        </MoverBox>
      ))}
    </>
  )
}

/**
 * Looked up by the exact direction name, capitals included: `Raise` gives `arrowUp`, while `raise`
 * finds nothing and its key is drawn without an icon.
 */
const arrows: Record<string, 'arrowUp' | 'arrowDown' | undefined> = {
  Up: 'arrowUp',
  Raise: 'arrowUp',
  Ext: 'arrowUp',
  Down: 'arrowDown',
  Lower: 'arrowDown',
  Ret: 'arrowDown',
}
