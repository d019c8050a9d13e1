import type { ComponentChildren } from 'preact'
import { type Touches, touch } from '../../app/core/gestures'
import type { ScreenName } from '../../app/core/navSvc'
import { useServices } from '../useServices'
import { BoxHead } from './boxHead'
import { Icon } from './icon'

interface Page {
  icon: string
  /** What a touch of the icon does. */
  iconTouches?: Touches
  title: ComponentChildren
  /** Stands at the end of the title. */
  end?: ComponentChildren
  /** Leaves the page, by the sign at the end of its title. */
  close?: () => void
  /** The screen to which the key at its end leads back. */
  back?: ScreenName
  children: ComponentChildren
}

/** A page of one box with a title, and the way back: `<SettingsPage icon="img/..." title="Network Settings" back="settings">` */
export function SettingsPage({ icon, iconTouches, title, end, close, back, children }: Page) {
  const { RootState } = useServices()
  const pressable = (
    <span {...iconTouches}>
      <Icon path={icon} />
    </span>
  )
  return (
    <div class="contentArea">
      <section class="contentBox lines settingDkGrey">
        <BoxHead icon={iconTouches ? pressable : icon} title={title}>
          {end}
          {close && (
            <button class="iconKey jumpToPage" aria-label="Close" {...touch(close)}>
              <Icon path="img/frame/close.svg" />
            </button>
          )}
        </BoxHead>
        {children}
        {back && (
          <button class="bttn settingLtGrey" {...touch(() => RootState.changeScreen(back, 'footer'))}>
            Back
          </button>
        )}
      </section>
    </div>
  )
}
