import type { ComponentChildren } from 'preact'
import { useId, useState } from 'preact/hooks'
import { touch } from '../../app/core/gestures'
import type { ScreenName } from '../../app/core/navSvc'
import { useServices } from '../useServices'
import { BoxHead } from './boxHead'
import { Dialog } from './dialog'
import { EntryRow } from './entryRow'
import { Icon } from './icon'

interface Help {
  title: string
  /** The way back, where it is not the list of all topics; false for that list itself. */
  onBack?: (() => void) | false
  /** The screen that its close key leaves, where that is not the one on view. */
  closes?: ScreenName
  children: ComponentChildren
}

/** The help of a screen, over its lower half. A touch on the upper half closes it. */
export function HelpOverlay({ title, onBack, closes, children }: Help) {
  const { RootState, navCtrl, navSvc } = useServices()
  const id = useId()
  const showIndex = () => RootState.changeScreen('settings', 'footer')
  const close = (screen = navSvc.currentScreen) => touch(() => navCtrl.toggleHelp(screen))
  const back = onBack !== false && (
    <button class="iconKey" aria-label="Back" {...touch(onBack ?? showIndex)}>
      <Icon path="img/frame/back.svg" />
    </button>
  )
  return (
    <Dialog class="helpPage" aria-labelledby={id}>
      <div {...close()} />
      <section class="contentBox">
        <BoxHead icon={back || undefined} title={title} id={id}>
          <button class="iconKey" aria-label="Close" {...close(closes)}>
            <Icon path="img/frame/close.svg" />
          </button>
        </BoxHead>
        {children}
      </section>
    </Dialog>
  )
}

/** A question whose answer opens and closes on touch. */
export function HelpTopic({ title, children }: { title: string; children: ComponentChildren }) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <EntryRow label={title} isOpen={isOpen} {...touch(() => setOpen(!isOpen))} />
      {isOpen && <p class="helpText">{children}</p>}
    </>
  )
}
