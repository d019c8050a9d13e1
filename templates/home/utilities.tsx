import { hide } from '../../app/core/filters'
import { markup } from '../../app/core/markup'
import type { Circuit } from '../../common/circuit'
import { CircuitKey, pictureOf } from '../parts/circuitKey'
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
  const isFaulty = circuit?.state === true && circuit.fault === true
  const icon = pictureOf(image)
  return (
    <CircuitKey
      refName={refName}
      icon={icon}
      active={isFaulty ? 'flashit' : undefined}
      drive={event => HomeCtrl.addWarning(refName, event)}
    >
      {!icon && indicator && <Dot color={secondaryIndicator?.color} />}
      {isFaulty ? <Fault circuit={circuit} /> : markup(name)}
    </CircuitKey>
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
  const [first, second] = utility.directions
  return (
    <div class="keyPair">
      <Direction {...first} />
      <span>
        {first.indicator && <Dot color={utility.secondaryIndicator?.color} />}
        {markup(utility.name)}
      </span>
      <Direction {...second} />
    </div>
  )
}

function Direction({ refName, direction }: Utility['directions'][number]) {
  const { RootState, evalSvc } = useServices()
  const circuit = RootState.circuits[refName]
  return (
    <CircuitKey refName={refName} color={circuit && evalSvc.processColorConditional(circuit)}>
      {markup(String(circuit?.buttonName ?? direction))}
    </CircuitKey>
  )
}

function Jacks() {
  const { dmJackIndicator, jackStatus } = useServices().RootState.circuits
  return (
    <div class="keyPair">
      <CircuitKey refName="jackLevelRetract" isOn={false}>
        Ret
      </CircuitKey>
      <span>
        {dmJackIndicator && <Dot color={dmJackIndicator.color} />}
        Jacks
      </span>
      <CircuitKey refName="jackLevelExtend" isOn={jackStatus?.state === true} active="flashit hvacYellow">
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
  const { RootState, shadeSvc } = useServices()
  return (
    <div class="keyPair">
      <CircuitKey refName="shadeUp" drive={event => shadeSvc.shadePair('shadeUp', event)}>
        OPN
      </CircuitKey>
      <span>{markup(RootState.circuits.shadeControl?.name)}</span>
      <CircuitKey refName="shadeDown" drive={event => shadeSvc.shadePair('shadeDown', event)}>
        CLS
      </CircuitKey>
    </div>
  )
}

function BedLift() {
  return (
    <div class="keyPair">
      <CircuitKey refName="bedLiftRaise" label="Raise">
        <Icon path="img/frame/up.svg" />
      </CircuitKey>
      Bed Lift
      <CircuitKey refName="bedLiftLower" label="Lower">
        <Icon path="img/frame/down.svg" />
      </CircuitKey>
    </div>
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
