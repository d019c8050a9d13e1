import type { ComponentChildren } from 'preact'
import { type CircuitEvent, type CircuitTouchOptions, circuitTouch, type StepCommands } from '../../app/core/gestures'
import { isPicture, markup } from '../../app/core/markup'
import { useServices } from '../useServices'
import { Icon } from './icon'

interface Key extends CircuitTouchOptions {
  refName: string
  /** The path of a picture above the text, "img/vardane/pump.svg". */
  icon?: string
  /** The text on it; the name of the circuit unless given. */
  children?: ComponentChildren
  /** What the key is called, where its text doesn't tell it from others. */
  label?: string
  /** Whether it looks switched on; unless given, the state of the circuit tells. */
  isOn?: boolean
  /** The classes that make it look on and off. */
  active?: string
  idle?: string
  /** A colour of its own, as a configuration may give it. */
  color?: string
  /** Where the steps of a touch go, and what they send there; unless given, what the circuit is configured to do. */
  drive?: (event: CircuitEvent) => void
  commands?: StepCommands
  /** The circuit moves something by which somebody could be hurt, perhaps also `fromAfar`. */
  moves?: boolean
  fromAfar?: boolean
}

/** In ms: how often what is held is told to go on. */
const HOLD_INTERVAL = 1000

/** Drives one circuit and shows its state: `<CircuitKey refName="waterPump" />`. Without its circuit it rests, unless it drives something else. */
export function CircuitKey({
  refName,
  icon,
  children,
  label,
  isOn,
  active = 'activeBttn',
  idle = '',
  color,
  drive,
  commands,
  moves,
  fromAfar,
  ...options
}: Key) {
  const { RootState, dgnSvc, exteriorCtrl } = useServices()
  const circuit = RootState.circuits[refName]
  const isLocked = () => options.isLocked?.() || exteriorCtrl.isLockedMachinery(refName)
  const looksOn = isOn ?? circuit?.state === true
  const send = drive ?? ((event: CircuitEvent) => dgnSvc.configCan(refName, event))
  const touches = moves
    ? exteriorCtrl.machineryTouch({ drives: refName, isLocked, fromAfar }, HOLD_INTERVAL)
    : circuitTouch(commands ?? circuit, send, { ...options, isLocked })
  return (
    <button
      class={`bttn ${icon ? 'tile' : ''} ${looksOn ? active : idle}`}
      style={{ backgroundColor: color }}
      aria-label={label}
      aria-pressed={looksOn}
      aria-disabled={!(circuit || drive) || isLocked()}
      {...touches}
    >
      {icon && <Icon path={icon} />}
      <span>{children ?? markup(circuit?.name)}</span>
    </button>
  )
}

/** The picture that a configuration gives a circuit, as `icon` of its key. */
export function pictureOf(image: unknown): string | undefined {
  return isPicture(image) ? image : undefined
}
