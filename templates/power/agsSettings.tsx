import { touch } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** The automatic start of the generator. */
export function AgsSettings() {
  const { powerSvc, sideBarCtrl } = useServices()
  const { acPower, ags } = powerSvc.power
  const name = acPower?.ags?.name ?? (acPower?.ags?.hasAes ? 'AES' : 'AGS')
  return (
    <div class="contentArea">
      <section class="contentBox">
        <header>
          <Icon path="img/vardane/agsIcon.svg" />
          {name} Power Settings
        </header>
        <div class="row">
          {name}
          <button class={ags ? 'bttn activeBttn' : 'bttn'} aria-pressed={ags} {...touch(() => sideBarCtrl.startAgs())}>
            {ags ? 'Enabled' : 'Disabled'}
          </button>
        </div>
      </section>
    </div>
  )
}
