import { touch } from '../../app/core/gestures'
import type { Services } from '../../app/services'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** Whether the generator, or the engine, can start by itself. An option of the coach may say that it can't. */
export function hasAutomaticStart({ powerSvc }: Services): boolean {
  const { acPower, hasAgs } = powerSvc.power
  return hasAgs !== false && Boolean(acPower?.ags?.agsExists)
}

/** The line that switches the automatic start of the generator, or of the engine. */
export function Ags() {
  const { powerSvc, sideBarCtrl } = useServices()
  const { acPower, ags: isOn = false } = powerSvc.power
  return (
    <button class="row entryRow" aria-pressed={isOn} {...touch(() => sideBarCtrl.startAgs())}>
      <Icon path="img/vardane/agsIcon.svg" />
      {acPower?.ags?.name ?? 'AGS'}
      <span class={isOn ? 'cooling' : 'quiet'}>
        {powerSvc.agsState()}
        <Icon path={`img/frame/${isOn ? 'on' : 'off'}.svg`} />
      </span>
    </button>
  )
}
