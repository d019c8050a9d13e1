import { gestures, nothing } from '../../app/core/gestures'
import { OnOff } from '../parts/onOff'

interface Master {
  title: string
  on: () => void
  off: () => void
  /** Goes on as long as "ON" is held. */
  fullOn: () => void
}

/** Switches several lights at once. */
export function LightMaster({ title, on, off, fullOn }: Master) {
  return (
    <OnOff
      title={title}
      on={gestures({ touch: nothing, touchEnd: on, hold: fullOn })}
      off={gestures({ touch: nothing, touchEnd: off })}
    />
  )
}
