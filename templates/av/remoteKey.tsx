import { gestures, type Touches, touch } from '../../app/core/gestures'
import { type AvCommand, commandIn } from '../../classes/AV/IrCodeFile'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** The remote of the zone: what its device can do, and how keys for that are touched. */
export function useRemote() {
  const { av_qvCtrl } = useServices()
  const { remoteIR } = av_qvCtrl.remote[av_qvCtrl.zone] ?? {}
  const find = (name: string): AvCommand | undefined => commandIn(remoteIR, name)
  const press = (name: string, holdEnd?: () => void): Touches => {
    const send = () => av_qvCtrl.buttonPress(name)
    if (!av_qvCtrl.isRepeated(name)) return touch(send)
    return gestures({ touch: send, touchEnd: () => av_qvCtrl.endRepeat(), holdEnd })
  }
  return {
    remoteIR,
    find,
    /** Whether it has all of these commands. */
    has: (...names: string[]) => names.every(find),
    /** Sends a command, perhaps again and again while the finger stays. */
    tap: (name: string) => press(name),
    /** The same for a key that is made to be held: what is repeated also hears of the end of that. */
    hold: (name: string) => press(name, () => av_qvCtrl.buttonPress(name, 'stopIR')),
  }
}

interface Key {
  /** Its command. */
  name: string
  /** What it is called; as the device titles the command unless given. */
  label?: string
  /** The picture that it shows instead, "av/play". */
  icon?: string
  /** Of the picture: "good", "caution", "warning" or "cooling". */
  color?: string
  isHeld?: boolean
  isActive?: boolean
  isGrey?: boolean
}

/** A key of the remote. It is grey, and sends nothing, where the device has no such command. */
export function RemoteKey({ name, label, icon, color = '', isHeld, isActive, isGrey }: Key) {
  const { av_qvCtrl } = useServices()
  const { find, hold, tap } = useRemote()
  const command = find(name)
  const title = label ?? command?.title
  // Keeps the place, so that the others are where a finger expects them.
  if (!title) return <i class="bttn" aria-disabled="true" />
  return (
    <button
      class={`bttn ${isActive ? 'activeBttn' : color}`}
      aria-label={icon && title}
      aria-disabled={isGrey || av_qvCtrl.greyOut(command)}
      aria-pressed={isActive}
      {...(isHeld ? hold(name) : tap(name))}
    >
      {icon ? <Icon path={`img/${icon}.svg`} /> : title}
    </button>
  )
}
