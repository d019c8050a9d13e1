import { type Finger, gestures, nothing } from '../../app/core/gestures'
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
  const { SocketSvc, gestures: engine } = useServices()
  /** It has turned them fully on. */
  let holding: Finger | undefined
  const hold = () => {
    holding = engine.finger
    fullOn()
  }
  // Only what is repeated: so many commands pile up on a slow link, and what is touched next would wait for them.
  const holdCondition = () => holding !== engine.finger || !SocketSvc.isSending
  return (
    <OnOff
      title={title}
      on={gestures({ touch: nothing, touchEnd: on, hold, holdCondition })}
      off={gestures({ touch: nothing, touchEnd: off })}
    />
  )
}
