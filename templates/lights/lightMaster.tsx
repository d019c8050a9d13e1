import { gestures, nothing } from '../../app/core/gestures'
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
  // So many commands pile up on a slow link, and what is touched next would wait for them.
  const holdCondition = () => !SocketSvc.isSending
  return (
    <OnOff
      title={title}
      on={gestures({ touch: nothing, touchEnd: on, hold: fullOn, holdCondition })}
      off={gestures({ touch: nothing, touchEnd: off })}
    />
  )
}
