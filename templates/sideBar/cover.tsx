import type { ComponentChildren, VNode } from 'preact'
import { useId } from 'preact/hooks'
import { touch } from '../../app/core/gestures'
import { BoxHead } from '../parts/boxHead'
import { Busy } from '../parts/busy'
import { Dialog } from '../parts/dialog'
import { LevelBar } from '../parts/levelBar'
import { useServices } from '../useServices'

interface Content {
  title: ComponentChildren
  /** Stands at the end of the title. */
  end?: ComponentChildren
  children?: ComponentChildren
}

/** A page over the whole panel, with one box. */
export function Cover({ icon, title, end, children }: Content & { icon?: string | VNode }) {
  const id = useId()
  return (
    <Dialog class="contentArea cover" autofocus aria-labelledby={id}>
      <section class="contentBox">
        <BoxHead icon={icon} title={title} id={id}>
          {end}
        </BoxHead>
        {children}
      </section>
    </Dialog>
  )
}

/** A cover for something that takes its time: what that is, and the keys that lead out of it. */
export function Waiting(content: Content) {
  return <Cover icon={<Busy />} {...content} />
}

export function Progress({ percent }: { percent: number }) {
  const { platform } = useServices().platform.device
  return <LevelBar percent={percent} time={platform === 'android' ? '0.5s' : '0.2s'} />
}

/** Gives up the module, after a question. */
export function UnpairKey({ children = 'UNPAIR' }: { children?: string }) {
  const { sideBarCtrl } = useServices()
  return (
    <button class="bttn apartKey" {...touch(() => sideBarCtrl.setWarnings('Disconnect'))}>
      {children}
    </button>
  )
}
