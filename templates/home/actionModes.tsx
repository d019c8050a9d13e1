/*
 * Draws a box that folds open to a list of on/off pairs. Whether it is open is kept in HomeCtrl,
 * not in the component. The backend's action items come first and go to lightSvc with "on" or
 * "off"; the circuit modes follow and go to dgnSvc as "start" or "stop" under their refName.
 */
import { touch } from '../../app/core/gestures'
import type { Services } from '../../app/services'
import { BoxHead } from '../parts/boxHead'
import { Icon } from '../parts/icon'
import { OnOff } from '../parts/onOff'
import { useServices } from '../useServices'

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
      <BoxHead icon="img/vardane/actionModes.svg" title="Action Modes" {...touch(toggle)}>
        <button class="jumpToPage" aria-label="Action Modes" aria-expanded={isOpen}>
          <Icon path={`img/frame/${isOpen ? 'up' : 'down'}.svg`} />
        </button>
      </BoxHead>
      {isOpen && (
        <>
          {backendSvc.actionItems?.map((item, i) => (
            <OnOff
              key={i}
              title={item.displayName}
              on={touch(() => lightSvc.processActionItem(item, 'on'))}
              off={touch(() => lightSvc.processActionItem(item, 'off'))}
            />
          ))}
          {circuitModes(services).map(([refName, title]) => (
            <OnOff
              key={refName}
              title={title}
              on={touch(() => services.dgnSvc.configCan(refName, 'start'))}
              off={touch(() => services.dgnSvc.configCan(refName, 'stop'))}
            />
          ))}
        </>
      )}
    </>
  )
}

/** The modes that a circuit of their own starts and stops. The later ones come only with both theater modes. */
function circuitModes({ dgnSvc }: Services): [refName: string, title: string][] {
  // Each test guards the ones after it. With enable, theaterModeLounge and stow but no
  // theaterModeBed, the list is just Lounge Theater, because the function returns before it looks
  // at stow. With theaterModeBed as well it is Lounge Theater, Bed Theater, STOW.
  const { enable, theaterModeLounge, theaterModeBed, stow, away } = dgnSvc.action
  if (!enable || !theaterModeLounge) return []
  const modes: [string, string][] = [['theaterModeLounge', 'Lounge Theater']]
  if (!theaterModeBed) return modes
  modes.push(['theaterModeBed', 'Bed Theater'])
  if (stow) modes.push(['stow', 'STOW'])
  if (away) modes.push(['away', 'AWAY'])
  return modes
}
