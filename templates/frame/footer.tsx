/*
 * Draws the bar at the foot of the screen: the keys for customising the home screen while that is
 * going on, otherwise the icons that lead to the screens. Which icons there are comes from
 * `footerIcons`, while `navCtrl` keeps whether the footer is open or pinned. A touch on an icon
 * changes the screen through `RootState` and then runs whatever the icon wants done afterwards.
 */
import { gestures, touch } from '../../app/core/gestures'
import { Volume } from '../av/volume'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { type FooterIcon, isHighlighted, shownIcons } from './footerIcons'

/** The way from screen to screen: one row of icons in view, the rest a touch away. Whether the screen on view has help, it is told. */
export function Footer({ hasHelp }: { hasHelp: boolean }) {
  const services = useServices()
  const { backendSvc, navCtrl } = services
  // The number of icons goes in because the offset depends on it. The exact string `0px` stands
  // for an open footer; any other value adds the class `closed` and reaches the styles as
  // `--offset`.
  const offset = navCtrl.footerOffset(shownIcons(services).length)
  return (
    <nav id="footerNav" class={offset === '0px' ? '' : 'closed'} style={{ '--offset': offset }}>
      {backendSvc.customizeHome ? <CustomizingBar /> : <NavigationBar hasHelp={hasHelp} />}
    </nav>
  )
}

function CustomizingBar() {
  const { backendSvc, navCtrl } = useServices()
  // Clearing the flag is what brings the navigation bar back in `Footer`; the choice in
  // `contentAreaObj` is then handed over to be saved.
  const saveAndExit = () => {
    backendSvc.customizeHome = false
    navCtrl.saveCustomHome(backendSvc.contentAreaObj)
  }
  return (
    <div class="keyRow">
      <button class="bttn" aria-label="Help" {...touch(() => navCtrl.toggleHelp())}>
        <Icon path="img/frame/help.svg" />
      </button>
      <button class="bttn" {...touch(saveAndExit)}>
        Save & Exit
      </button>
      <button class="bttn" {...touch(() => navCtrl.resetHomeDefault(backendSvc.contentAreaObj))}>
        Default
      </button>
    </div>
  )
}

function NavigationBar({ hasHelp }: { hasHelp: boolean }) {
  const services = useServices()
  // `navigationLock` decides between the pull tab and the row of controls, so they never show
  // together. The tab also needs more than four icons: with 4 there is none, with 5 it appears.
  const { navCtrl, navSvc } = services
  const icons = shownIcons(services)
  const open = () => navCtrl.toggleFooter(true)
  return (
    <>
      {!navCtrl.navigationLock && icons.length > 4 && (
        <button class="pullTab" aria-label="More" {...gestures({ touchEnd: open, swipeStart: open })}>
          <Icon path="img/frame/up.svg" />
        </button>
      )}
      {navCtrl.navigationLock && <FooterControls hasHelp={hasHelp} />}
      {navSvc.currentScreen === 'vdAVZone' && <Volume />}
      <div class="navIcons">
        {icons.map(icon => (
          <NavIcon key={icon.icon} {...icon} />
        ))}
      </div>
    </>
  )
}

/** Help, close, release and pin. Without help the others keep their places. */
function FooterControls({ hasHelp }: { hasHelp: boolean }) {
  const { navCtrl } = useServices()
  const close = () => navCtrl.toggleFooter()
  // The footer is closed before the help is toggled, so the help does not come up with the footer
  // still open over the page.
  const help = () => {
    close()
    navCtrl.toggleHelp()
  }
  // Help and Close have no `active`, so Preact leaves `aria-pressed` off them; the other two are
  // true switches and get true or false.
  const controls = [
    { icon: 'help', label: 'Help', action: help, isUnseen: !hasHelp },
    { icon: 'down', label: 'Close', action: close },
    {
      icon: 'unlock',
      label: 'Unpinned',
      // The pin keys name the state they want, so touching the active one again asks for the same
      // state and does not flip it.
      action: () => navCtrl.toggleNavLock('unlocked'),
      active: !navCtrl.navIsLocked,
    },
    { icon: 'lock', label: 'Pinned', action: () => navCtrl.toggleNavLock('locked'), active: navCtrl.navIsLocked },
  ]
  return (
    <div class="navIcons">
      {controls.map(({ icon, label, action, active, isUnseen }) => (
        <button
          key={icon}
          class={active ? 'activeBlue' : isUnseen ? 'unseen' : ''}
          aria-label={label}
          aria-pressed={active}
          {...gestures({ touchEnd: action, swipeStart: close })}
        >
          <Icon path={`img/frame/${icon}.svg`} />
        </button>
      ))}
    </div>
  )
}

function NavIcon(icon: FooterIcon) {
  const services = useServices()
  const { RootState, backendSvc, navCtrl } = services
  // The sub-page is worked out at the touch and not at rendering, so it fits the state of that
  // moment. `afterwards` comes last because it may rely on the new screen.
  const show = () => {
    RootState.changeScreen(icon.screen, 'footer', icon.subPage?.(services), icon.callLocation)
    icon.afterwards?.(services)
  }
  const swipeStart = icon.noSwipe ? undefined : () => navCtrl.toggleFooter()
  // The result sets both the colour and `aria-current`, which is `page` for the current icon and
  // `false` for the others.
  const isCurrent = isHighlighted(icon, services)
  return (
    <button
      class={isCurrent ? 'activeBlue' : ''}
      aria-current={isCurrent && 'page'}
      {...gestures({ touchEnd: show, swipeStart })}
    >
      <Icon path={`img/${backendSvc.icons[icon.icon]}`} />
      {icon.label}
    </button>
  )
}
