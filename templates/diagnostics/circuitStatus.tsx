/*
 * Lists the coach's numbered outputs, each with a lamp for its state. CircuitStatus picks the
 * tables to show from dgnSvc.circuits, and Outputs puts the numbers of one table in order. The
 * table says what an output feeds, whereas its state is looked up in RootState.circuits by
 * refName.
 */
import { Fragment } from 'preact'
import { markup } from '../../app/core/markup'
import { processCircuitStatus } from '../../app/screens/circuitNames'
import type { CircuitTable } from '../../common/circuit'
import { Lamp } from '../parts/lamp'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

/**
 * Headings and selection in one: a table whose name is not a key here is not shown.
 */
const titles: Record<string, string> = { dcDim: 'DC Dim Outputs', P8DcLoad: 'P8 DC Load Outputs' }

/** The outputs by number, and which of them are on. */
export function CircuitStatus() {
  const { dgnSvc, lightSvc } = useServices()
  lightSvc.setDynamicLights()
  // Object.hasOwn looks only at the names written above, so inherited ones such as "toString"
  // cannot match. The sections follow the order in dgnSvc.circuits, not that of the titles.
  const tables = Object.entries(dgnSvc.circuits).filter(([name]) => Object.hasOwn(titles, name))
  return (
    <SettingsPage icon="img/diagnostics/info.svg" title="Circuit Status" back="diagnostics">
      {tables.map(([name, circuits]) => (
        <Fragment key={name}>
          <b>{titles[name]}</b>
          <Outputs circuits={circuits} />
        </Fragment>
      ))}
    </SettingsPage>
  )
}

/** An output that feeds several circuits has them under "5a", "5b" ... as well; it is listed once. */
function Outputs({ circuits }: { circuits: CircuitTable }) {
  const { RootState } = useServices()
  // Of the keys "0", "5", "5a" and "12", only "5" and "12" remain.
  const numbers = Object.keys(circuits).filter(number => /^\d+$/.test(number) && Number(number) > 0)
  // Compared as numbers, since as text "12" would come before "5". The filter has made a new
  // array, so sorting in place leaves the table alone.
  return numbers
    .sort((one, other) => Number(one) - Number(other))
    .map(number => {
      const circuit = circuits[number]
      if (!circuit) return null
      const known = RootState.circuits[circuit.refName]
      // Either sign is enough to light the lamp. A circuit that RootState does not know leaves
      // both undefined, and the output is shown as off.
      const isOn = known?.state === true || known?.circuitDiagStatus === true
      return (
        <div key={number} class="row">
          <span>
            {number.padStart(2, '0')} - {markup(processCircuitStatus(circuit))}
          </span>
          <Lamp isOn={isOn} />
        </div>
      )
    })
}
