import { gestures, touch } from '../../app/core/gestures'
import { OnOff } from '../parts/onOff'
import { useServices } from '../useServices'

interface Master {
  title: string
  on: () => void
  off: () => void
  /** Goes on as long as "ON" is held. */
  fullOn: () => void
}

/** Switches several lights at once. */
export function LightMaster({ title, on, off, fullOn }: Master) {
  const { SocketSvc } = useServices()
  let isHeld = false
  const hold = () => {
    isHeld = true
    fullOn()
  }
  const holdEnd = () => {
    isHeld = false
  }
  // Only what is repeated: so many commands pile up on a slow link, and what is touched next would wait for them.
  const holdCondition = () => !isHeld || !SocketSvc.isSending
  return <OnOff title={title} on={gestures({ touchEnd: on, hold, holdEnd, holdCondition })} off={touch(off)} />
}
