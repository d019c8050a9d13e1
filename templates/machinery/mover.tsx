import { useLayoutEffect } from 'preact/hooks'
import { type Touches, touch } from '../../app/core/gestures'
import { markup, plain } from '../../app/core/markup'
import type { KeyState } from '../../app/devices/exterior/keyStates'
import type { MachineryKind } from '../../app/devices/exterior/operationMessages'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

export interface Movement {
  kind: MachineryKind
  /** The circuit that it drives. */
  refName: string
  /** What it moves, which tells it from the keys of others. */
  of: string | undefined
  label: string
  icon?: FaceIcon
  /** What it does, where that is not simply to drive its circuit. */
  touches?: Touches
  /** Whether it looks switched on; unless given, the state of the circuit tells. */
  isOn?: boolean
  /** Only its place is kept. */
  isUnseen?: boolean
}

/** The key that moves something outside the coach, or what stands in its place while it may not. */
export function Mover({ kind, refName, of, label, icon, touches, isOn, isUnseen }: Movement) {
  const { RootState, backendSvc, exteriorCtrl, gestures } = useServices()
  const state = exteriorCtrl.keyState(refName)
  // A finger that was aimed at what stood here before must not move anything.
  useLayoutEffect(() => gestures.settle(), [state])
  const key = exteriorCtrl.machineryKey(kind, refName)
  const idle = kind === 'lift' ? 'tvLift' : undefined
  const face = { of, isOn: isOn ?? RootState.circuits[refName]?.state === true, idle, isUnseen }
  switch (state) {
    case 'empty':
      return <span />
    case 'free':
      return (
        <Face
          {...face}
          label={label}
          icon={icon}
          rests={!touches && (key.isLocked?.() || key.waits?.())}
          {...(touches ?? exteriorCtrl.machineryTouch(key))}
        />
      )
    case 'unlock':
      return (
        <Face
          {...face}
          label="Locked by Park brake - Tap to unlock"
          icon="unlock"
          {...touch(() => exteriorCtrl.unlockAwning(refName))}
        />
      )
    case 'askForBed':
      return <Face {...face} label="Bed Lift" {...touch(() => exteriorCtrl.bedLift())} />
    case 'driveBed':
      return (
        <Face
          {...face}
          label="Bed Lift"
          icon="lock"
          isUnderWay={backendSvc.bedLiftStatus === 'bedMoving'}
          {...touch(() => exteriorCtrl.driveBed('press'))}
        />
      )
    default: {
      const explains = state === 'locked' && (kind === 'slide' || kind === 'machine')
      const reason = explains ? touch(() => exteriorCtrl.processSlideLockout(refName)) : {}
      return <Face {...face} label={label} firstStep={firstSteps[state]} icon="lock" rests {...reason} />
    }
  }
}

/** What has to be done before a key can be used. */
const firstSteps: { [state in KeyState]?: string } = { raiseBed: 'Raise Bed', openSlide: 'Open Slide' }

type FaceIcon = 'arrowUp' | 'arrowDown' | 'key' | 'lock' | 'unlock' | 'power'

interface FaceOfKey extends Partial<Touches> {
  of: string | undefined
  label: string
  /** What has to be done before it can be used. It says this in place of its label. */
  firstStep?: string
  icon?: FaceIcon
  isOn?: boolean
  /** The class of its colours while it is off. */
  idle?: string
  /** It moves nothing now. */
  rests?: boolean
  isUnderWay?: boolean
  isUnseen?: boolean
}

/** A key for a heavy thing: its icon over its text. */
export function Face({
  of,
  label,
  firstStep,
  icon,
  isOn = false,
  idle = 'exteriorBttn',
  rests = false,
  isUnderWay,
  isUnseen,
  ...touches
}: FaceOfKey) {
  const resting = firstStep ? 'onlyTells' : idle
  return (
    <button
      class={`bttn ${isOn ? 'activeBttn' : resting} ${isUnderWay ? 'underWay' : ''} ${isUnseen ? 'unseen' : ''}`}
      aria-label={plain(`${label} ${of ?? ''}`).trim() + (firstStep ? `, ${firstStep}` : '')}
      aria-pressed={isOn}
      aria-disabled={rests}
      {...touches}
    >
      {icon && <Icon path={`img/frame/${icon}.svg`} />}
      <span class="controlText">{firstStep ? `* ${firstStep}` : markup(label)}</span>
    </button>
  )
}
