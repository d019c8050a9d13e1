/*
 * Draws the home screen's box of small controls, each a single key or a pair of keys with a name
 * between them. The configured ones come from dgnSvc, while jacks, shades and the bed lift have
 * fixed circuits and appear when backendSvc reports them. What is offered also depends on the
 * connection: over a remote one some controls vanish and others give way to a line that says so.
 */
import type { ComponentChildren } from 'preact'
import { hide } from '../../app/core/filters'
import { markup, plain } from '../../app/core/markup'
import type { Circuit } from '../../common/circuit'
import { Mover } from '../machinery/mover'
import { CircuitKey, pictureOf } from '../parts/circuitKey'
import { FaultText } from '../parts/faultText'
import { Icon } from '../parts/icon'
import { JlAudioPanel } from '../radio/jlAudioPanel'
import { useServices } from '../useServices'

/** A key of the configuration for the home screen, or two that drive something to and fro. */
interface Utility extends Circuit {
  /**
   * One entry makes a switch. With more, the first two become the left and right key of a pair.
   */
  directions: { refName: string; direction: string; indicator?: string }[]
  secondaryIndicator?: { color: string }
}

/** What has no page of its own: switches, jacks, a pair of shades, a bed lift. */
export function Utilities() {
  const { RootState, SocketSvc, backendSvc, dgnSvc } = useServices()
  // Over a remote connection the configured pairs are left out and the jacks become a notice,
  // while switches and the shade pair stay. The bed lift makes its own test.
  const isRemote = SocketSvc.activeSocket() === 'remote'
  // Drops hidden entries first. The next step keeps a utility only if the circuits of all its
  // directions exist, so a pair with one circuit missing disappears as a whole.
  const utilities = hide(Object.values(dgnSvc.homeScreenUtilities) as Utility[])
  // Some circuits are there only with a certain device.
  const present = utilities.filter(({ directions }) => directions.every(({ refName }) => RootState.circuits[refName]))
  return (
    <>
      <div class="utilities">
        {present.map(utility => {
          if (utility.directions.length === 1) return <Switch key={utility.refName} utility={utility} />
          return !isRemote && <Pair key={utility.refName} utility={utility} />
        })}
        {backendSvc.hasJacks() && (isRemote ? <NotFromAfar>Jacks are</NotFromAfar> : <Jacks />)}
        {backendSvc.hasShadePair() && <Shades />}
        {backendSvc.hasBedLift() && <BedLift />}
      </div>
      {backendSvc.views.radio && <JlAudioPanel />}
    </>
  )
}

function Switch({ utility }: { utility: Utility }) {
  const { HomeCtrl, RootState } = useServices()
  const { name, image, secondaryIndicator } = utility
  // Utilities passes only utilities with exactly one direction here, so the first is the whole
  // list.
  const [{ refName, indicator }] = utility.directions
  const circuit = RootState.circuits[refName]
  const isFaulty = circuit?.state === true && circuit.fault === true
  // A picture takes precedence over the indicator dot, which is drawn only for a switch without
  // one.
  const icon = pictureOf(image)
  return (
    <CircuitKey
      refName={refName}
      icon={icon}
      active={isFaulty ? 'flashit' : undefined}
      {...(circuit && HomeCtrl.touchOf(circuit))}
    >
      {!icon && indicator && <Dot color={secondaryIndicator?.color} />}
      {isFaulty ? <FaultText circuit={circuit} /> : markup(name)}
    </CircuitKey>
  )
}

function Pair({ utility }: { utility: Utility }) {
  const [first, second] = utility.directions
  return (
    <div class="keyPair">
      <Direction of={utility.name} {...first} />
      <span>
        {first.indicator && <Dot color={utility.secondaryIndicator?.color} />}
        {markup(utility.name)}
      </span>
      <Direction of={utility.name} {...second} />
    </div>
  )
}

function Direction({ of, refName, direction }: Utility['directions'][number] & { of: string | undefined }) {
  const { RootState, evalSvc } = useServices()
  const circuit = RootState.circuits[refName]
  // The circuit's own buttonName wins over the configured direction. For a utility named "Awning"
  // with direction "Out" and buttonName "Extend", the key reads "Extend" and its label is "Awning
  // Extend", which tells it from the keys of other pairs.
  const name = String(circuit?.buttonName ?? direction)
  return (
    <CircuitKey
      refName={refName}
      moves
      label={plain(`${of} ${name}`)}
      color={circuit && evalSvc.processColorConditional(circuit)}
    >
      {markup(name)}
    </CircuitKey>
  )
}

function Jacks() {
  // The retract key has isOn fixed to false, so it is not shown as on. The extend key takes its
  // state from jackStatus, not from the circuit that it drives, and flashes yellow while that is
  // true.
  const { dmJackIndicator, jackStatus } = useServices().RootState.circuits
  return (
    <div class="keyPair">
      <CircuitKey refName="jackLevelRetract" moves label="Jacks Retract" isOn={false}>
        Ret
      </CircuitKey>
      <span>
        {dmJackIndicator && <Dot color={dmJackIndicator.color} />}
        Jacks
      </span>
      <CircuitKey
        refName="jackLevelExtend"
        moves
        label="Jacks Extend"
        isOn={jackStatus?.state === true}
        active="flashit hvacYellow"
      >
        Ext
      </CircuitKey>
    </div>
  )
}

/**
 * The children begin the sentence and must bring their own verb, as in "Jacks are" or "The bed
 * lift is".
 */
function NotFromAfar({ children }: { children: ComponentChildren }) {
  return (
    <div class="keyPair">
      <span>
        <Icon path="img/frame/lock.svg" />
      </span>
      {children} not available remotely
      <span>
        <Icon path="img/frame/lock.svg" />
      </span>
    </div>
  )
}

function Shades() {
  const { RootState, shadeSvc } = useServices()
  // One circuit names the pair, but the keys drive two others, shadeUp and shadeDown. Each asks
  // for its own lock.
  const { shadeControl } = RootState.circuits
  const name = plain(shadeControl?.name)
  return (
    <div class="keyPair">
      <CircuitKey
        refName="shadeUp"
        moves
        fromAfar
        label={`${name} Open`}
        isLocked={() => shadeSvc.isPairLocked('shadeUp')}
      >
        OPN
      </CircuitKey>
      <span>{markup(shadeControl?.name)}</span>
      <CircuitKey
        refName="shadeDown"
        moves
        fromAfar
        label={`${name} Close`}
        isLocked={() => shadeSvc.isPairLocked('shadeDown')}
      >
        CLS
      </CircuitKey>
    </div>
  )
}

/** Moves only under the eyes of the owner, and under the lock that it has on the page of the lifts. */
function BedLift() {
  // Asks exteriorCtrl and not the kind of connection, so it can differ from the test used for the
  // jacks.
  if (useServices().exteriorCtrl.isAway) return <NotFromAfar>The bed lift is</NotFromAfar>
  return (
    <div class="keyPair">
      <Mover kind="lift" refName="bedLiftRaise" of="Bed Lift" label="Raise" icon="arrowUp" />
      Bed Lift
      <Mover kind="lift" refName="bedLiftLower" of="Bed Lift" label="Lower" icon="arrowDown" />
    </div>
  )
}

/** Its colour comes with the status of the circuit. */
function Dot({ color }: { color: unknown }) {
  // A missing colour becomes the text "undefined", which CSS ignores as invalid. The explicit
  // space at the end is needed because JSX drops the line break after the dot.
  return (
    <>
      <i class="dot" style={{ backgroundColor: String(color) }} />{' '}
    </>
  )
}
