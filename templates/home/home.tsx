import { useLayoutEffect, useRef } from 'preact/hooks'
import { touch } from '../../app/core/gestures'
import type { HomeDiv } from '../../app/core/HomeDiv'
import type { HomeWidget } from '../../app/state/backendSvc'
import { isNeeded } from '../../app/state/homeScreen'
import { FaultGuard } from '../parts/faultGuard'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { homeWidgets } from './widgets'

/** The first screen: a box for each system that the owner wants at hand. */
export function Home() {
  const { HomeCtrl } = useServices()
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
        {HomeCtrl.homeWidgets().map(widget => (
          <Widget key={widget.refName} {...widget} />
        ))}
      </div>
    </>
  )
}

function Widget({ refName, present, checked }: HomeDiv) {
  const services = useServices()
  const name = refName as HomeWidget
  const widget = homeWidgets.get(name)
  if (!present || !widget) return null
  if (!(widget.isShown ? widget.isShown(services) : isNeeded(services, name))) return null
  const { customizeHome } = services.backendSvc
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
  const { HomeCtrl } = useServices()
  const keys = useRef<HTMLDivElement>(null)
  const place = useRef<number | undefined>(undefined)
  const top = () => keys.current?.getBoundingClientRect().top ?? 0
  const move = (by: () => void) =>
    touch(() => {
      place.current = top()
      by()
    })
  useLayoutEffect(() => {
    const page = keys.current?.closest('.contentArea')
    if (page && place.current !== undefined) page.scrollTop += top() - place.current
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
      <button class="bttn" aria-label={`${title} Up`} {...move(() => HomeCtrl.divUp(name))}>
        <Icon path="img/frame/up.svg" />
      </button>
      <button class="bttn" aria-label={`${title} Down`} {...move(() => HomeCtrl.divDown(name))}>
        <Icon path="img/frame/down.svg" />
      </button>
    </div>
  )
}
