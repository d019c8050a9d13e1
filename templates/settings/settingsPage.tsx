import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

interface Page {
  icon: string
  title: ComponentChildren
  /** Stands at the end of the title. */
  note?: ComponentChildren
  /** Leaves the page, by the sign at the end of its title. */
  close?: () => void
  /** The screen to which the key at its end leads back. */
  back?: string
  children: ComponentChildren
}

/** A page of the settings: one box with a title, and the way back. */
export function SettingsPage({ icon, title, note, close, back, children }: Page) {
  const { RootState } = useServices()
  return (
    <div class="contentArea">
      <section class="contentBox">
        <header>
          <Icon path={icon} />
          {title}
          {note && <span class="jumpToPage">{note}</span>}
          {close && (
            <button class="jumpToPage" aria-label="Close" {...touch(close)}>
              <Icon path="img/frame/close.svg" />
            </button>
          )}
        </header>
        {children}
        {back && (
          <button class="bttn" {...touch(() => RootState.changeScreen(back, 'footer'))}>
            Back
          </button>
        )}
      </section>
    </div>
  )
}
