/*
 * Draws the home screen from the ordered list that HomeCtrl holds, looking up the content of each
 * entry in homeWidgets. While customizeHome is set, every box also gets keys to choose and move
 * it, and its content is inert. The moving keys hand the list of shown widgets back to HomeCtrl,
 * then correct the scroll position once the new order is laid out.
 */
import { useLayoutEffect, useRef } from 'preact/hooks'
import { touch } from '../../app/core/gestures'
import type { HomeDiv } from '../../app/core/HomeDiv'
import type { Services } from '../../app/services'
import type { HomeWidget } from '../../app/state/backendSvc'
import { isNeeded } from '../../app/state/homeScreen'
import { FaultGuard } from '../parts/faultGuard'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { homeWidgets } from './widgets'

/** The first screen: a box for each system that the owner wants at hand. */
export function Home() {
  const services = useServices()
  const { HomeCtrl, SocketSvc, gestures } = services
  const shown = shownWidgets(services)
  // Sorted, so that moving a widget leaves the joined string as it was and doesn't settle the
  // gestures; only a widget that comes or goes changes it. Joined, because a new array would
  // differ from the last one at every render.
  const names = shown.map(({ refName }) => refName).sort()
  // What comes or goes, by itself or with the way to the coach, pushes other keys under a finger.
  useLayoutEffect(() => gestures.settle(), [SocketSvc.activeSocket(), names.join()])
  return (
    <>
      <h2 class="onlyHeard">Home</h2>
      <div class="contentArea">
        {HomeCtrl.emptyHomeScreen() && (
          <p class="contentBox">
            No home screen views are active. To reselect them navigate to Settings, Custom Settings, Customize Home
            Page.
          </p>
        )}
        {shown.map(widget => (
          <Widget key={widget.refName} {...widget} />
        ))}
      </div>
    </>
  )
}

/** All widgets on the page, from the top. */
function shownWidgets(services: Services): HomeDiv[] {
  // Filtering keeps the order of HomeCtrl. An entry must be present and known to homeWidgets in
  // any case; after that a widget's own isShown replaces isNeeded and is not added to it.
  return services.HomeCtrl.homeWidgets().filter(({ refName, present }) => {
    const name = refName as HomeWidget
    const widget = homeWidgets.get(name)
    return present && widget && (widget.isShown ? widget.isShown(services) : isNeeded(services, name))
  })
}

function Widget({ refName, checked }: HomeDiv) {
  const { customizeHome } = useServices().backendSvc
  const name = refName as HomeWidget
  const widget = homeWidgets.get(name)
  if (!widget) return null
  // The guard is around the content alone, so the customizing keys beside it are not part of what
  // it wraps.
  const body = (
    <FaultGuard>
      <widget.Body />
    </FaultGuard>
  )
  return (
    <section id={name} class="contentBox">
      {customizeHome && <CustomizingKeys name={name} title={widget.title} checked={checked} />}
      {customizeHome || !checked ? (
        <div class={checked ? 'contentBox' : 'contentBox leftOut'} inert>
          {body}
        </div>
      ) : (
        body
      )}
    </section>
  )
}

/** Choose the widget or leave it out, and move it. They stay below the finger that moves it: its next tap is for them, too. */
function CustomizingKeys({ name, title, checked }: { name: HomeWidget; title: string; checked: boolean }) {
  const services = useServices()
  const { HomeCtrl } = services
  const keys = useRef<HTMLDivElement>(null)
  const place = useRef<number | undefined>(undefined)
  const top = () => keys.current?.getBoundingClientRect().top ?? 0
  const move = (by: () => void) =>
    touch(() => {
      // Measured before the order changes, since the effect below needs the old position to
      // compare with.
      place.current = top()
      by()
    })
  // Without a dependency list this runs after every render, but it scrolls only when a move has
  // left a position. If the row stood at 300 and now stands at 180, scrollTop changes by -120,
  // which brings the row back to 300. As a layout effect it does so before the browser paints.
  useLayoutEffect(() => {
    const page = keys.current?.closest('.contentArea')
    if (page && place.current !== undefined) page.scrollTop += top() - place.current
    // Cleared, or the next render for any other reason would scroll the page again.
    place.current = undefined
  })
  return (
    <div class="keyRow" ref={keys}>
      <button
        class="bttn"
        aria-pressed={checked}
        aria-label={`${title} on the home screen`}
        {...touch(() => HomeCtrl.toggleContentArea(name))}
      >
        <Icon path={`img/frame/${checked ? 'checked' : 'unchecked'}.svg`} />
      </button>
      <button class="bttn" aria-label={`${title} Up`} {...move(() => HomeCtrl.divUp(name, shownWidgets(services)))}>
        <Icon path="img/frame/up.svg" />
      </button>
      <button class="bttn" aria-label={`${title} Down`} {...move(() => HomeCtrl.divDown(name, shownWidgets(services)))}>
        <Icon path="img/frame/down.svg" />
      </button>
    </div>
  )
}
