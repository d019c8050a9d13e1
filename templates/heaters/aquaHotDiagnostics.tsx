/*
 * Shows the state of the Aqua-Hot heater on four tabs: a summary, its faults, its raw inputs and
 * outputs, and a test of single outputs. Which tab is drawn depends on RootState.currentAqhPage,
 * the fault list on the service's currentFaultPage, and the group of readings on
 * RootState.currentAhDiagPage, so no component here keeps a position of its own. Readings come
 * from waterHeaterStatus.waterHeater1 and faults from waterHeaterFaults.waterHeater1. Touches go
 * through aquaHotSvc or change the screen.
 */
import { touch } from '../../app/core/gestures'
import type { AquaHotSvc } from '../../app/devices/heaters/aquaHotSvc'
import { Choice } from '../parts/choice'
import { EntryRow } from '../parts/entryRow'
import { Readings } from '../parts/readings'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'
import { AquaHotTest, numbered, TestWarning } from './aquaHotTest'

/** The hydronic heater as its owner or a technician wants to know it. */
export function AquaHotDiagnostics() {
  const { RootState, aquaHotSvc } = useServices()
  const { currentAqhPage: page } = RootState
  const open = (page: string) => {
    // The TEST key leads to the warning first; the page becomes 'test' only when Next is touched
    // in TestWarning.
    aquaHotSvc.setCurrentAqhPage(page === 'test' ? 'testWarning' : page)
    // The faults are asked for again at each touch of FAULTS, even when that tab is already open.
    if (page === 'faults') aquaHotSvc.requestFaults()
  }
  return (
    <SettingsPage icon="img/vardane/tankHeater.svg" title="Aqua-Hot" back="diagnostics">
      <Choice
        options={[
          ['home', 'HOME'],
          ['faults', 'FAULTS'],
          ['diag', 'DIAG'],
          ['test', 'TEST'],
        ]}
        current={page}
        choose={open}
      />
      {page === 'home' && <Overview />}
      {page === 'faults' && (aquaHotSvc.currentFaultPage === 'current' ? <Faults /> : <HistoricFaults />)}
      {page === 'diag' && <States />}
      {page === 'test' && <AquaHotTest />}
      {page === 'testWarning' && <TestWarning />}
    </SettingsPage>
  )
}

function Overview() {
  const { aquaHotSvc } = useServices()
  // The defaults stand in only for undefined; a null reading would pass through as it is.
  const {
    aquahotStatus,
    combustionHome = '--',
    coolantLevelStatus = '--',
    status,
  } = aquaHotSvc.waterHeaterStatus.waterHeater1
  // Without communication the electric row repeats that status, because electricText() is not
  // asked then.
  const isSilent = aquahotStatus === 'No Communication'
  return (
    <Readings
      of={[
        ['Aqua-Hot Status:', aquahotStatus],
        ['Electric Status:', isSilent ? aquahotStatus : aquaHotSvc.electricText()],
        ['Burner Status:', combustionHome],
        ['Coolant Level:', coolantLevelStatus],
        ['System Status:', status],
      ]}
    />
  )
}

function Faults() {
  const { RootState, aquaHotSvc } = useServices()
  // The record holds entries without a fault too, so only those with hasFault count for "No
  // Fault", the list and the RESET key.
  const faults = Object.entries(aquaHotSvc.waterHeaterFaults.waterHeater1).filter(([, { hasFault }]) => hasFault)
  return (
    <>
      {faults.length === 0 && <p class="quiet">No Fault</p>}
      {faults.map(([key, fault]) => (
        <div key={key}>
          <EntryRow
            label={fault.description}
            isOpen={fault.expanded}
            {...touch(() => {
              // The flag lives on the fault itself, not in this component, so a row stays open
              // when the tab is left and opened again, as long as the service keeps the same
              // object.
              fault.expanded = !fault.expanded
            })}
          />
          {fault.expanded && (
            <Readings
              of={[
                ['Initial Fault Date:', withoutZone(fault.initFaultDate)],
                ['Most Recent Fault Date:', withoutZone(fault.mostRecentFaultDate)],
              ]}
            />
          )}
        </div>
      ))}
      {faults.length > 0 && (
        <button class="bttn" {...touch(() => RootState.changeScreen('resetAquaHotFault', 'footer'))}>
          RESET
        </button>
      )}
      {aquaHotSvc.historicFaults.length > 0 && (
        <EntryRow label="Historic Faults" {...touch(() => aquaHotSvc.setCurrentFaultPage())} />
      )}
      <Support />
    </>
  )
}

/** "Sat Jan 02 2027 10:00:05", which is local time anyway. */
const withoutZone = (date: string) => date.replace(/ GMT.*/, '')

/** The faults that the heater had last, as it lists them itself. */
function HistoricFaults() {
  const { aquaHotSvc } = useServices()
  return (
    <>
      <p class="quiet">Press the Faults button to return to current faults.</p>
      {aquaHotSvc.historicFaults.map((fault, i) => (
        <p key={i}>
          {i + 1} : {fault}
        </p>
      ))}
      <Support />
    </>
  )
}

function Support() {
  const { build } = useServices()
  return (
    <Readings
      of={[
        ['Aqua-Hot Support', build.heaterSupportPage],
        ['Telephone', build.heaterSupportTelephone],
      ]}
    />
  )
}

/** A reading with its title, and the command that the coach lacks where the heater lacks what it is about. */
type State = [title: string, reading: string, command?: string]

/** Only some heaters have it. */
const lowSensor: State = ['LOW TMP SENSOR', 'sensorStatusLowTemp']

/**
 * Each key is a value of currentAhDiagPage, and a value without an entry here would make States
 * throw. A page is a list of sections, and an empty heading draws no title. The reading name is
 * looked up in waterHeater1; the command is never sent from here, it only decides whether the row
 * is hidden. So numbered(5, 'FAN ZONE', ...) starts with the row "FAN ZONE 1", which reads
 * outputStatusZoneFan1 and hides with testFan1.
 */
const states: Record<string, [heading: string, states: State[]][]> = {
  opMode: [
    [
      '',
      [
        ['BURNER', 'combustion'],
        ['SYSTEM VOLTAGE', 'voltageStatus'],
        ['ELECTRIC', 'electric'],
        ...numbered(5, 'HEAT ZONE', 'heatingZone', 'heatingZone'),
        ['PREHEAT', 'enginePreheat', 'enginePreheat'],
      ],
    ],
  ],
  coach: [
    [
      'OUTPUTS TO COACH',
      [
        ...numbered(5, 'FAN ZONE', 'outputStatusZoneFan', 'testFan'),
        ['BURNER IND.', 'outputStatusBurnerIndicator', 'testBurnerStatus'],
        ...numbered(2, 'BOOST', 'outputStatusBoostPump', 'testBoostPump'),
        lowSensor,
      ],
    ],
  ],
  ah: [
    [
      'OUTPUTS TO AQUA-HOT',
      [
        ['ELECTRIC', 'outputStatusElectricLow', 'testElectricLow'],
        ['BURNER', 'outputStatusDiesel', 'testBurner'],
        ...numbered(4, 'PUMP', 'outputStatusPump', 'testPump'),
        lowSensor,
      ],
    ],
    [
      'INPUTS FROM AQUA-HOT',
      [
        ['BURNER STATUS', 'sensorStatusDieselBurner', 'testBurner'],
        ['LOW LVL SENSOR', 'sensorStatusLowLevel'],
        lowSensor,
        ['CONTROL THERM', 'sensorStatusControlThermostat'],
      ],
    ],
  ],
}

/**
 * Filters the rows of the chosen page by what the heater has, then turns each into a title and its
 * value.
 */
function States() {
  const { RootState, aquaHotSvc } = useServices()
  const { currentAhDiagPage } = RootState
  return (
    <>
      {states[currentAhDiagPage].map(([heading, states]) => (
        <div key={heading}>
          {heading && <b>{heading}</b>}
          <Readings
            of={states.filter(state => isThere(aquaHotSvc, state)).map(state => readingOf(aquaHotSvc, state))}
          />
        </div>
      ))}
      <Choice
        options={[
          ['opMode', 'OPERATING MODE'],
          ['coach', 'COACH OUTPUTS'],
          ['ah', 'AQUA-HOT I/O'],
        ]}
        current={currentAhDiagPage}
        choose={page => aquaHotSvc.setDiagnosticsPage(page)}
      />
    </>
  )
}

/**
 * Compares by identity, so each page must list the shared lowSensor constant; a copy with the same
 * texts would be treated as an ordinary row. Rows without a command, such as SYSTEM VOLTAGE, pass
 * undefined to hides.
 */
const isThere = (heater: AquaHotSvc, state: State) =>
  state === lowSensor ? heater.isOf400Series() : !heater.hides(state[2])

/**
 * 'electric' is no field of the status but a mark for the text that the service composes.
 * Elsewhere '--' replaces only null and undefined, so a reading of false is kept.
 */
const readingOf = (heater: AquaHotSvc, [title, reading]: State): [string, string | boolean] => [
  title,
  reading === 'electric' ? heater.electricText() : (heater.waterHeaterStatus.waterHeater1[reading] ?? '--'),
]
