/*
 * Draws the door locks as a page and as a widget, both from `dgnSvc.doorLocks` and through the
 * same `Door`. A momentary door becomes one button, any other door a pair of lock and unlock keys.
 * Touches go out through `dgnSvc` or `doorLockCtrl`, while the highlight is read from the state of
 * the door or its circuit, so it follows that state and not the touch. A separate caution screen
 * leads on to the page once it is answered.
 */
import { circuitTouch } from '../../app/core/gestures'
import { markup, plain } from '../../app/core/markup'
import type { DoorLock } from '../../app/devices/exterior/Machinery'
import { BoxHead } from '../parts/boxHead'
import { Caution } from '../parts/caution'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** The locks of all doors. */
export function DoorLocks() {
  const { backendSvc, dgnSvc } = useServices()
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon={`img/${backendSvc.icons.doorLocks}`} title="Door Locks" />
        {Object.values(dgnSvc.doorLocks).map(door => (
          <Door key={door.refName} door={door} />
        ))}
      </section>
    </div>
  )
}

/** What the home screen shows of them. */
export function DoorLockWidget() {
  const { dgnSvc } = useServices()
  return (
    <>
      <BoxHead icon="img/frame/lock.svg" title="Door Locks" />
      {Object.values(dgnSvc.doorLocks).map(door => (
        <Door key={door.refName} door={door} />
      ))}
    </>
  )
}

function Door({ door }: { door: DoorLock }) {
  const { dgnSvc } = useServices()
  // The labels for screen readers are attributes and need a string, hence `plain`; the name on
  // view goes through `markup` instead.
  const name = plain(door.name)
  if (door.operation === 'momentary') {
    const touches = circuitTouch(door, event => dgnSvc.touchCan(door, event))
    return (
      <button class={`bttn ${door.state === true ? 'activeBttn' : ''}`} aria-pressed={door.state === true} {...touches}>
        {markup(door.name)}
      </button>
    )
  }
  return (
    <div class="keyPair">
      <LockKey door={door} way="lock" label={`Lock ${name}`} />
      <span>{markup(door.name)}</span>
      <LockKey door={door} way="unlock" label={`Unlock ${name}`} />
    </div>
  )
}

/** Locks or unlocks a door, by a command of its own or by a circuit that may have a text in place of the icon. */
function LockKey({ door, way, label }: { door: DoorLock; way: 'lock' | 'unlock'; label: string }) {
  const { RootState, doorLockCtrl } = useServices()
  const drivesCircuit = door.operation === 'twoDcCircuit'
  // For the way `lock` this reads `lockRef`, for `unlock` it reads `unlockRef`. A door of another
  // operation has no circuit here, so its keys are never highlighted and show the icon.
  const circuit = drivesCircuit ? RootState.circuits[door[`${way}Ref`] ?? ''] : undefined
  const isOn = circuit?.state === true
  // A `twoDcCircuit` door whose reference matches no circuit still takes the first branch, and
  // `circuit` is then passed on as `undefined`.
  const touches = drivesCircuit ? doorLockCtrl.circuitTouch(door, circuit) : doorLockCtrl.switchTouch(door, way)
  return (
    <button class={`bttn ${isOn ? 'activeBttn' : ''}`} aria-label={label} aria-pressed={isOn} {...touches}>
      {circuit?.buttonName ? markup(circuit.buttonName) : <Icon path={`img/frame/${way}.svg`} />}
    </button>
  )
}

/** Stands before the locks when the coach is out of sight. */
export function DoorLockConfirm() {
  const { RootState } = useServices()
  return (
    <Caution answer="Proceed" onAnswer={() => RootState.changeScreen('doorLocks', 'footer')}>
      Please use caution when locking and unlocking your coach over remote connection.
    </Caution>
  )
}
