import { touch } from '../../app/core/gestures'
import { BoxHead } from '../parts/boxHead'
import { useServices } from '../useServices'

/** The automatic start of the generator. */
export function AgsSettings() {
  const { powerSvc, sideBarCtrl } = useServices()
  const { acPower, ags } = powerSvc.power
  const name = acPower?.ags?.name ?? (acPower?.ags?.hasAes ? 'AES' : 'AGS')
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon="img/vardane/agsIcon.svg" title={`${name} Power Settings`} />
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
