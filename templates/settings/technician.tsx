/*
 * Shows the circuits and reported faults, and above them either a login or the technician's
 * options. Nearly all state is held by backendCtrl: corner touches and the login go to it, and its
 * userHidden decides which of the two is drawn. Behind the options stand two further gates,
 * independent of each other: a word for the initial setup and a PIN for the list of variables. The
 * circuits and faults below do not depend on any of these.
 */
import { Fragment } from 'preact'
import { useState } from 'preact/hooks'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { processCircuitStatus } from '../../app/screens/circuitNames'
import type { Services } from '../../app/services'
import type { DeviceFaultReport } from '../../app/state/deviceFaults'
import { BoxHead } from '../parts/boxHead'
import { EntryRow } from '../parts/entryRow'
import { KeyedField } from '../parts/keyedField'
import { Lamp } from '../parts/lamp'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'

/** Circuits and faults for service staff. A tap on each corner, or a word, shows the options for technicians. */
export function Technician() {
  const { RootState, SocketSvc, backendCtrl, backendSvc } = useServices()
  return (
    <div class="contentArea">
      <section class="contentBox">
        <div class="keyPair">
          <Corner number={1} />
          Technician
          <Corner number={2} />
        </div>
        {backendCtrl.userHidden ? <Login /> : <Options />}
        <div class="keyPair">
          <Corner number={3} />
          <button class="bttn" {...touch(() => RootState.changeScreen('diagnostics', 'footer'))}>
            Back
          </button>
          <Corner number={4} />
        </div>
      </section>
      <section class="contentBox">
        <Circuits />
      </section>
      <section class="contentBox">
        <BoxHead title="Faults" />
        {SocketSvc.activeSocket() === 'local' && (
          <p class="helpText">Devices tell their faults over the remote connection only.</p>
        )}
        {Object.entries(backendSvc.errorList).map(([address, report]) => (
          <Device key={address} report={report} />
        ))}
      </section>
    </div>
  )
}

/**
 * The key carries no text, so aria-label is its only name. It just reports its number, 1 to 4;
 * what the touches add up to is not decided here.
 */
const Corner = ({ number }: { number: number }) => {
  const { backendCtrl } = useServices()
  return <button class="iconKey" aria-label={`Corner ${number}`} {...touch(() => backendCtrl.userShow(number))} />
}

/** The sections of the configuration; a touch on one shows its circuits, and which of them are on. */
function Circuits() {
  const services = useServices()
  const { RootState, backendCtrl, backendSvc } = services
  // One key is held for all sections, so at most one is open. With 'a' open, touching 'b' closes
  // 'a' and opens 'b'; touching 'b' again sets the empty text, which closes it. As the key lives
  // in backendCtrl, it outlasts this component.
  const toggle = (section: string) => {
    backendCtrl.section = section === backendCtrl.section ? '' : section
  }
  // The key, not the name, tells which section is open, so two sections of the same name do not
  // open together; the name falls back to the key when undefined. Circuit numbers that are whole
  // numbers come out in rising order, 2 before 10, however the configuration lists them. A lamp is
  // lit only by a state of exactly true, so a circuit that RootState does not know stays dark.
  return Object.entries(backendSvc.circuits).map(([key, { name = key, circuits }]) => (
    <Fragment key={key}>
      <EntryRow label={name} isOpen={key === backendCtrl.section} {...touch(() => toggle(key))} />
      {key === backendCtrl.section && (
        <>
          {name === 'HVAC' && temperatures(services).map(text => <p key={text}>{text}</p>)}
          {Object.entries(circuits).map(([number, circuit]) => (
            <div key={number} class="row">
              <span>
                {number} - {markup(processCircuitStatus(circuit))}
              </span>
              <Lamp isOn={RootState.circuits[circuit.refName]?.state === true} />
            </div>
          ))}
        </>
      )}
    </Fragment>
  ))
}

/**
 * Compares with undefined rather than testing for truth, so that a reading of 0 is kept. Zones of
 * { bedroom: { temp: 71 }, hall: {} } give the single line 'bedroom : 71', the room's key standing
 * in for the name it lacks.
 */
function temperatures({ hvacSvc }: Services): string[] {
  return Object.entries(hvacSvc.climateZones)
    .filter(([, { temp }]) => temp !== undefined)
    .map(([room, { name = room, temp }]) => `${name} : ${temp}`)
}

/** What a device is, and the faults that it has reported. */
function Device({ report: { ProductInfo, ErrorList = {} } }: { report: DeviceFaultReport }) {
  // Each device keeps its own flag, so several can be open at once, and all are closed again when
  // the page is left. A report without an ErrorList counts as 0 faults and opens to nothing.
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <EntryRow
        label={ProductInfo.join(' ')}
        value={Object.keys(ErrorList).length}
        isOpen={isOpen}
        {...touch(() => setOpen(!isOpen))}
      />
      {isOpen &&
        Object.entries(ErrorList).map(([key, { currentData: fault }]) => (
          <Readings
            key={key}
            of={[
              ['Fault:', fault.fmi],
              ['SPN:', String(fault.spn)],
              ['Device:', fault.DSA],
              ['Count:', String(fault.occurenceCnt)],
              ['Time:', fault.timestamp],
            ]}
          />
        ))}
    </>
  )
}

/**
 * Works in two steps: until techVerify is set there is only a key that calls techPrompt, and then
 * the field appears. checkCred is given no argument, so each change of the word is written to
 * backendCtrl.techLogin before OK can be touched.
 */
function Login() {
  const { backendCtrl } = useServices()
  const setWord = (word: string) => {
    backendCtrl.techLogin = word
  }
  if (!backendCtrl.techVerify) {
    return (
      <button class="bttn" {...touch(() => backendCtrl.techPrompt())}>
        Login
      </button>
    )
  }
  return (
    <KeyedField
      label="Login"
      secret
      value={backendCtrl.techLogin}
      change={setWord}
      verb="OK"
      take={() => backendCtrl.checkCred()}
    />
  )
}

/**
 * The floor plan row is there for every technician. With initDev set, the setup word is asked for
 * until halvornSecure is true, and then the setup itself takes its place. In the same way
 * devAccount swaps the PIN pad for the variables.
 */
function Options() {
  const { RootState, backendCtrl } = useServices()
  const openFloorPlans = () => RootState.changeScreen('manualFloorplanSelectionWarning', 'footer')
  return (
    <>
      <EntryRow label="Select Floor Plan" {...touch(openFloorPlans)} />
      {backendCtrl.initDev && (backendCtrl.halvornSecure ? <InitialSetup /> : <SetupWord />)}
      {backendCtrl.devAccount ? <Variables /> : <PinPad />}
    </>
  )
}

function SetupWord() {
  const { backendCtrl } = useServices()
  // Unlike the login word, this one stays in the component and is handed over as an argument. It
  // is gone as soon as InitialSetup replaces the field.
  const [word, setWord] = useState('')
  const open = () => backendCtrl.enterSecure(word)
  return <KeyedField label="Initial Setup" secret value={word} change={setWord} verb="Open" take={open} />
}

function InitialSetup() {
  const { backendCtrl } = useServices()
  // This is the controller's own array, not a copy. The rows are keyed by index because the
  // address changes with each letter typed; with the address as key the input would be replaced
  // and lose its focus.
  const { ipAddresses } = backendCtrl
  return (
    <>
      {ipAddresses.map((address, index) => (
        <label key={index} class="row">
          IP Address {index + 1}
          <input
            placeholder="New IP Address"
            value={address}
            onInput={event => {
              // Writes straight into that array, since initSave is called without arguments and
              // has to find the edited addresses in the controller.
              ipAddresses[index] = event.currentTarget.value
            }}
          />
        </label>
      ))}
      <div class="keyRow">
        <button class="bttn" {...touch(() => backendCtrl.addIp())}>
          Add IP Address
        </button>
        <button class="bttn activeBttn" {...touch(() => backendCtrl.initSave())}>
          Save
        </button>
      </div>
    </>
  )
}

/**
 * The entry is shown only as dots: three characters give '•••', and an empty entry gives an empty
 * text, for which 'PIN' steps in. The caption of a key is also what pinPad receives, so 'clear'
 * and 'okay' cannot be reworded here without changing that call.
 */
function PinPad() {
  const { backendCtrl } = useServices()
  return (
    <>
      <p class="pin">{'•'.repeat(backendCtrl.pinEntry.length) || 'PIN'}</p>
      <div class="buttonArea">
        {['1', '2', '3', '4', '5', '6', '7', '8', '9', 'clear', '0', 'okay'].map(key => (
          <button key={key} class="bttn" {...touch(() => backendCtrl.pinPad(key))}>
            {key}
          </button>
        ))}
      </div>
    </>
  )
}

/** For developers: the last value of every variable that says what the coach has. */
function Variables() {
  // The entries are already pairs of name and value, the form in which Readings takes its rows
  // elsewhere.
  const { backendOptions } = useServices().RootState
  return <Readings of={Object.entries(backendOptions)} />
}
