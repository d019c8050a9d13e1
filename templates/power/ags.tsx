import { touch } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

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
