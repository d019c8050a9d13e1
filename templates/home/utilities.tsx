import type { ComponentChildren } from 'preact'
import { hide } from '../../app/core/filters'
import { circuitTouch } from '../../app/core/gestures'
import { isPicture, markup } from '../../app/core/markup'
import { actionOf, type Circuit } from '../../common/circuit'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** A key of the configuration for the home screen, or two that drive something to and fro. */
interface Utility extends Circuit {
  directions: { refName: string; direction: string; indicator?: string }[]
  secondaryIndicator?: { color: string }
}

/** What has no page of its own: switches, jacks, a pair of shades, a bed lift. */
export function Utilities() {
  const { RootState, SocketSvc, backendSvc, dgnSvc } = useServices()
  const isRemote = SocketSvc.activeSocket() === 'remote'
  const utilities = hide(Object.values(dgnSvc.homeScreenUtilities) as Utility[])
  // Some circuits are there only with a certain device.
  const present = utilities.filter(({ directions }) => directions.every(({ refName }) => RootState.circuits[refName]))
  return (
    <div class="utilities">
      {present.map(utility => {
        if (utility.directions.length === 1) return <Switch key={utility.refName} utility={utility} />
        return !isRemote && <Pair key={utility.refName} utility={utility} />
      })}
      {backendSvc.hasJacks() && (isRemote ? <RemoteJacks /> : <Jacks />)}
      {backendSvc.hasShadePair() && <Shades />}
      {backendSvc.hasBedLift() && <BedLift />}
    </div>
  )
}

function Switch({ utility }: { utility: Utility }) {
  const { HomeCtrl, RootState } = useServices()
  const { name, image, secondaryIndicator } = utility
  const [{ refName, indicator }] = utility.directions
  const circuit = RootState.circuits[refName]
  const isOn = circuit.state === true
  const isFaulty = isOn && circuit.fault === true
  const hasPicture = isPicture(image)
  return (
    <button
      class={`bttn tile ${isFaulty ? 'flashit' : isOn ? 'activeBttn' : ''}`}
      {...circuitTouch(event => HomeCtrl.addWarning(refName, event))}
    >
      {hasPicture && <Icon path={image} />}
      <span>
        {!hasPicture && indicator && <Dot color={secondaryIndicator?.color} />}
        {isFaulty ? <Fault circuit={circuit} /> : markup(name)}
      </span>
    </button>
  )
}

function Fault({ circuit }: { circuit: Circuit }) {
  const message = markup(String(circuit.faultMessage ?? 'Fault'))
  if (circuit.showOnlyFaultMessage) return <>{message}</>
  return (
    <>
      {markup(circuit.name)}
      <br />
      {message}
    </>
  )
}

function Pair({ utility }: { utility: Utility }) {
  const { RootState } = useServices()
  const [first, second] = utility.directions
  const label = ({ refName, direction }: typeof first) =>
    markup(String(RootState.circuits[refName].buttonName ?? direction))
  return (
    <div class="keyPair">
      <CircuitKey refName={first.refName}>{label(first)}</CircuitKey>
      <span>
        {first.indicator && <Dot color={utility.secondaryIndicator?.color} />}
        {markup(utility.name)}
      </span>
      <CircuitKey refName={second.refName}>{label(second)}</CircuitKey>
    </div>
  )
}

function Jacks() {
  const { dmJackIndicator, jackStatus } = useServices().RootState.circuits
  return (
    <div class="keyPair">
      <CircuitKey refName="jackLevelRetract" look="">
        Ret
      </CircuitKey>
      <span>
        {dmJackIndicator && <Dot color={dmJackIndicator.color} />}
        Jacks
      </span>
      <CircuitKey refName="jackLevelExtend" look={jackStatus?.state === true ? 'flashit hvacYellow' : ''}>
        Ext
      </CircuitKey>
    </div>
  )
}

function RemoteJacks() {
  return (
    <div class="keyPair">
      <span>
        <Icon path="img/frame/lock.svg" />
      </span>
      Jacks are not available remotely
      <span>
        <Icon path="img/frame/lock.svg" />
      </span>
    </div>
  )
}

function Shades() {
  const { shadeControl } = useServices().RootState.circuits
  return (
    <div class="keyPair">
      <CircuitKey refName="shadeUp">OPN</CircuitKey>
      <span>{markup(shadeControl.name)}</span>
      <CircuitKey refName="shadeDown">CLS</CircuitKey>
    </div>
  )
}

function BedLift() {
  return (
    <div class="keyPair">
      <CircuitKey refName="bedLiftRaise">
        <Icon path="img/frame/up.svg" />
      </CircuitKey>
      Bed Lift
      <CircuitKey refName="bedLiftLower">
        <Icon path="img/frame/down.svg" />
      </CircuitKey>
    </div>
  )
}

interface Key {
  refName: string
  /** In place of the usual look, which tells whether the circuit is on. */
  look?: string
  children: ComponentChildren
}

/** A key that sends what its circuit is configured to do, step by step. */
function CircuitKey({ refName, look, children }: Key) {
  const { RootState, dgnSvc } = useServices()
  const circuit = RootState.circuits[refName]
  return (
    <button
      class={`bttn ${look ?? (circuit.state === true ? 'activeBttn' : '')}`}
      style={{ backgroundColor: dgnSvc.processColorConditional(circuit) }}
      {...circuitTouch(event => {
        const commands = actionOf(circuit, event)
        if (commands) dgnSvc.canHandler(commands)
      })}
    >
      {children}
    </button>
  )
}

/** Its colour comes with the status of the circuit. */
function Dot({ color }: { color: unknown }) {
  return (
    <>
      <i class="dot" style={{ backgroundColor: String(color) }} />{' '}
    </>
  )
}
