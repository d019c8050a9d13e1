import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import { Busy } from '../parts/busy'
import { LevelBar } from '../parts/levelBar'
import { useServices } from '../useServices'

interface Content {
  children?: ComponentChildren
}

/** A page over the whole panel, with one box. */
export function Cover({ children }: Content) {
  return (
    <div class="contentArea cover" role="dialog" aria-modal="true">
      <section class="contentBox">{children}</section>
    </div>
  )
}

/** A cover for something that takes its time: what that is, and the keys that lead out of it. */
export function Waiting({ text, children }: Content & { text?: ComponentChildren }) {
  return (
    <Cover>
      <header>
        <Busy />
        {text}
      </header>
      {children}
    </Cover>
  )
}

export function Progress({ percent }: { percent: number }) {
  const { platform } = useServices().platform.device
  return <LevelBar percent={percent} time={platform === 'android' ? '0.5s' : '0.2s'} />
}

/** Gives up the module, after a question. */
export function UnpairKey({ children = 'UNPAIR' }: Content) {
  const { sideBarCtrl } = useServices()
  return (
    <button class="bttn apartKey" {...touch(() => sideBarCtrl.setWarnings('Disconnect'))}>
      {children}
    </button>
  )
}
