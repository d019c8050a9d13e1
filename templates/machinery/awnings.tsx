/*
 * Draws the awnings' part of the machinery: a head with the interlock notice, a box of controls
 * that concern them all, then a box of keys for each awning. A key finds its button under the
 * awning's refName plus a suffix, and draws nothing if there is none, so one layout serves awnings
 * with different equipment. Control and Tilt prepare their own touch handlers through
 * exteriorCtrl, while the other keys leave that to Mover.
 */
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { Awning } from '../../classes/Awning/Awning'
import { CareFreeAwning } from '../../classes/Awning/CareFreeAwning'
import type { Circuit } from '../../common/circuit'
import { useServices } from '../useServices'
import { InterlockNotice } from './interlockNotice'
import { MachineryHead } from './machineryHead'
import { Face, type Movement, Mover } from './mover'
import { Fault, inOrder, MoverBox } from './moverBox'

/** The awnings, but for those that tell where they are: they have keys of their own. */
export function Awnings() {
  const { dgnSvc, RootState } = useServices()
  const awnings = inOrder(dgnSvc.awnings).filter(awning => !(awning instanceof CareFreeAwning))
  return (
    <>
      <MachineryHead>
        <InterlockNotice kind="awning" />
      </MachineryHead>
      {RootState.hasAwningControls && (
        <MoverBox name="Awning Controls">
          {Object.values(dgnSvc.awningControls).map(control => (
            <Control key={control.refName} control={control} />
          ))}
        </MoverBox>
      )}
      {awnings.map(awning => (
        <OneAwning key={awning.refName} awning={awning} />
      ))}
    </>
  )
}

/** In ms: how often a control that is held is told so. */
const HOLD_INTERVAL = 1000

/** What concerns all awnings: it sends what it is configured to, or locks them. */
function Control({ control }: { control: Circuit }) {
  const { exteriorCtrl } = useServices()
  const { name = '', refName } = control
  const isOn = control.state === true
  // The kind of control is read from its refName, which is case-sensitive: "Lock" has to be
  // spelled so. The look is turned round for a lock: with state true it shows the open padlock and
  // an unlit key, otherwise the closed padlock and a lit one.
  if (refName.includes('Lock')) {
    const toggle = touch(() => exteriorCtrl.awningLockControl(refName))
    return <Face of="" label={name} icon={isOn ? 'unlock' : 'lock'} isOn={!isOn} {...toggle} />
  }
  const key = exteriorCtrl.machineryTouch({ drives: refName, kind: 'awning' }, HOLD_INTERVAL)
  return <Face of="" label={name} isOn={isOn} {...key} />
}

function OneAwning({ awning }: { awning: Awning }) {
  const { exteriorSvc } = useServices()
  const { buttonCount, buttons, displayName, refName } = awning
  // For a refName "patio" this looks at "patioExt" and "patioRet"; either one being on counts as
  // moving, and a missing one does not.
  const isMoving = [`${refName}Ext`, `${refName}Ret`].some(name => buttons[name]?.state === true)
  // The stop key goes out of sight only where its button asks for that and the awning is at rest.
  // It is passed on as isUnseen, so the key is still rendered.
  const hidesStop = buttons[`${refName}Stop`]?.hideWhenStopped && !isMoving
  return (
    <MoverBox
      name={markup(displayName)}
      beside={<Fault circuit={exteriorSvc.exteriorAwningFaults[refName]} text="exteriorPageAwningFault" />}
      above={buttons[`${refName}TiltFront`] && <TiltStatus />}
    >
      {buttonCount > 1 && <Key awning={awning} way="Ext" usual="Open" icon="arrowUp" />}
      {buttonCount > 1 && <Key awning={awning} way="Ret" usual="Close" icon="arrowDown" />}
      <Key awning={awning} way="Stop" isUnseen={hidesStop} />
      <Tilt awning={awning} way="TiltFront" />
      <Tilt awning={awning} way="TiltRear" />
      <Key awning={awning} way="Toggle" icon="power" />
    </MoverBox>
  )
}

interface OfAwning extends Partial<Movement> {
  awning: Awning
  /** What the refName of its circuit ends in. */
  way: string
  /** Its label, where the configuration gives none. */
  usual?: string
}

function Key({ awning, way, usual = '', ...look }: OfAwning) {
  // A missing or hidden button ends here, which is why OneAwning can name the stop, tilt and
  // toggle keys without checking for them first.
  const button = awning.buttons[awning.refName + way]
  if (!button || button.hide) return null
  const { displayName, refName } = button
  return <Mover kind="awning" refName={refName} of={awning.displayName} label={displayName || usual} {...look} />
}

/** Tilts the awning only as the finger leaves, whatever else it is configured with. */
function Tilt({ awning, way }: OfAwning) {
  const { exteriorCtrl } = useServices()
  // This runs even for an awning that cannot tilt, since the check for a button comes later, in
  // Key.
  const key = exteriorCtrl.machineryKey('awning', awning.refName + way)
  // The empty press and hold come after the spread so that they replace the key's actions as a
  // whole; the other way round, the configured ones would win.
  const touches = exteriorCtrl.machineryTouch({ ...key, actions: { press: '', hold: '' } }, HOLD_INTERVAL)
  return <Key awning={awning} way={way} touches={touches} />
}

/** Which way the awnings hang. */
function TiltStatus() {
  // These flags belong to the service and not to one awning, so each awning with a front tilt
  // shows the same words.
  const { awningTiltClosed, awningTiltLeft, awningTiltRight } = useServices().exteriorSvc
  return (
    <div class="statusArea">
      {awningTiltClosed && <span>CLOSED</span>}
      {awningTiltLeft && <span>OPEN - TILTED LEFT</span>}
      {awningTiltRight && <span>OPEN - TILTED RIGHT</span>}
    </div>
  )
}
