import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { Services } from '../../app/services'
import { Icon } from '../frame/icon'
import { useServices } from '../useServices'

interface Mode {
  title: string
  on: () => void
  off: () => void
}

/** Brings the coach into a mode, which switches several things at once. */
export function ActionModes() {
  const services = useServices()
  const { HomeCtrl, backendSvc, lightSvc } = services
  const isOpen = HomeCtrl.toggleActionItems
  const toggle = () => {
    HomeCtrl.toggleActionItems = !isOpen
  }
  return (
    <>
      <header {...touch(toggle)}>
        <Icon path="img/vardane/actionModes.svg" />
        Action Modes
        <span class="jumpToPage">
          <Icon path={`img/frame/${isOpen ? 'up' : 'down'}.svg`} />
        </span>
      </header>
      {isOpen && (
        <>
          {backendSvc.actionItems?.map((item, i) => (
            <Switch
              key={i}
              title={item.displayName}
              on={() => lightSvc.processActionItem(item, 'on')}
              off={() => lightSvc.processActionItem(item, 'off')}
            />
          ))}
          {circuitModes(services).map(([refName, title]) => (
            <Switch
              key={refName}
              title={title}
              on={() => services.dgnSvc.configCan(refName, 'start')}
              off={() => services.dgnSvc.configCan(refName, 'stop')}
            />
          ))}
        </>
      )}
    </>
  )
}

/** The modes that a circuit of their own starts and stops. The later ones come only with both theater modes. */
function circuitModes({ dgnSvc }: Services): [refName: string, title: string][] {
  const { enable, theaterModeLounge, theaterModeBed, stow, away } = dgnSvc.action
  if (!enable || !theaterModeLounge) return []
  const modes: [string, string][] = [['theaterModeLounge', 'Lounge Theater']]
  if (!theaterModeBed) return modes
  modes.push(['theaterModeBed', 'Bed Theater'])
  if (stow) modes.push(['stow', 'STOW'])
  if (away) modes.push(['away', 'AWAY'])
  return modes
}

function Switch({ title, on, off }: Mode) {
  return (
    <div class="lightMaster">
      <button class="bttn masterOn" {...touch(on)}>
        ON
      </button>
      <span>{markup(title)}</span>
      <button class="bttn masterOff" {...touch(off)}>
        OFF
      </button>
    </div>
  )
}
