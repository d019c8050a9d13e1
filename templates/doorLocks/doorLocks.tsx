import { circuitTouch, type Touches } from '../../app/core/gestures'
import { markup, plain } from '../../app/core/markup'
import type { DoorLock } from '../../app/devices/exterior/Machinery'
import { actionOf } from '../../common/circuit'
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
  const { RootState, dgnSvc, doorLockCtrl } = useServices()
  const name = plain(door.name)
  if (door.operation === 'momentary') {
    const touches = circuitTouch(event => {
      const commands = actionOf(door, event)
      if (commands) dgnSvc.canHandler(commands)
    })
    return (
      <button class={`bttn ${door.state === true ? 'activeBttn' : ''}`} aria-pressed={door.state === true} {...touches}>
        {markup(door.name)}
      </button>
    )
  }
  const [lock, unlock] = [door.lockRef, door.unlockRef].map(refName => RootState.circuits[refName ?? ''])
  const drivesCircuits = door.operation === 'twoDcCircuit'
  return (
    <div class="keyPair">
      <LockKey
        icon="lock"
        label={`Lock ${name}`}
        text={drivesCircuits ? lock?.buttonName : undefined}
        isOn={drivesCircuits && lock?.state === true}
        touches={drivesCircuits ? doorLockCtrl.circuitTouch(door, lock) : doorLockCtrl.switchTouch(door, 'lock')}
      />
      <span>{markup(door.name)}</span>
      <LockKey
        icon="unlock"
        label={`Unlock ${name}`}
        text={drivesCircuits ? unlock?.buttonName : undefined}
        isOn={drivesCircuits && unlock?.state === true}
        touches={drivesCircuits ? doorLockCtrl.circuitTouch(door, unlock) : doorLockCtrl.switchTouch(door, 'unlock')}
      />
    </div>
  )
}

interface Key {
  icon: 'lock' | 'unlock'
  label: string
  /** In place of the icon. */
  text: string | undefined
  isOn: boolean
  touches: Touches
}

function LockKey({ icon, label, text, isOn, touches }: Key) {
  return (
    <button class={`bttn ${isOn ? 'activeBttn' : ''}`} aria-label={label} aria-pressed={isOn} {...touches}>
      {text ? markup(text) : <Icon path={`img/frame/${icon}.svg`} />}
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
