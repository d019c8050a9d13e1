import { gestures, touch } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { type FooterIcon, isHighlighted, shownIcons } from './footerIcons'

/** The way from screen to screen: one row of icons in view, the rest a touch away. */
export function Footer() {
  const services = useServices()
  const { backendSvc, navCtrl } = services
  const bottom = navCtrl.footerOffset(shownIcons(services).length)
  return (
    <nav id="footerNav" class={bottom === '0px' ? '' : 'closed'} style={{ bottom }}>
      {backendSvc.customizeHome ? <CustomizingBar /> : <NavigationBar />}
    </nav>
  )
}

function CustomizingBar() {
  const { backendSvc, navCtrl } = useServices()
  const saveAndExit = () => {
    backendSvc.customizeHome = false
    navCtrl.saveCustomHome(backendSvc.contentAreaObj)
  }
  return (
    <div class="keyRow">
      <button class="bttn" {...touch(() => navCtrl.toggleHelp())}>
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

function NavigationBar() {
  const services = useServices()
  const { navCtrl } = services
  const icons = shownIcons(services)
  const open = () => navCtrl.toggleFooter(true)
  return (
    <>
      {!navCtrl.navigationLock && icons.length > 4 && (
        <div class="pullTab" {...gestures({ touch: open, swipeStart: open })}>
          <Icon path="img/frame/up.svg" />
        </div>
      )}
      {navCtrl.navigationLock && <FooterControls />}
      <div class="navIcons">
        {icons.map(icon => (
          <NavIcon key={icon.icon} {...icon} />
        ))}
      </div>
    </>
  )
}

/** Help, close, release and pin. */
function FooterControls() {
  const { navCtrl } = useServices()
  const close = () => navCtrl.toggleFooter()
  const help = () => {
    close()
    navCtrl.toggleHelp()
  }
  const controls = [
    { icon: 'help', action: help },
    { icon: 'down', action: close },
    { icon: 'unlock', action: () => navCtrl.toggleNavLock('unlocked'), active: !navCtrl.navIsLocked },
    { icon: 'lock', action: () => navCtrl.toggleNavLock('locked'), active: navCtrl.navIsLocked },
  ]
  return (
    <div class="navIcons">
      {controls.map(({ icon, action, active }) => (
        <button key={icon} class={active ? 'activeBlue' : ''} {...gestures({ touch: action, swipeStart: close })}>
          <Icon path={`img/frame/${icon}.svg`} />
        </button>
      ))}
    </div>
  )
}

function NavIcon(icon: FooterIcon) {
  const services = useServices()
  const { backendSvc, navCtrl } = services
  const show = () => {
    navCtrl.changeScreen(icon.screen, 'footer', icon.subPage?.(services), icon.callLocation)
    icon.afterwards?.(services)
  }
  const swipeStart = icon.noSwipe ? undefined : () => navCtrl.toggleFooter()
  return (
    <button class={isHighlighted(icon, services) ? 'activeBlue' : ''} {...gestures({ touch: show, swipeStart })}>
      <Icon path={`img/${backendSvc.icons[icon.icon]}`} />
      {icon.label}
    </button>
  )
}
