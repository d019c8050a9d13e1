import { touch } from '../../app/core/gestures'
import type { AvNavigationEntry } from '../../classes/AV/AvNavigationEntry'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** What the zone can watch or hear, and the key that turns it off. */
export function Activities() {
  const { av_qvCtrl } = useServices()
  return (
    <div class="activities">
      {Object.values(av_qvCtrl.navigation[av_qvCtrl.zone] ?? {}).map(entry => (
        <Activity key={entry.key} entry={entry} />
      ))}
      <button class="bttn offKey" aria-label="Power" {...touch(() => av_qvCtrl.masterPower())}>
        <Icon path="img/vardane/power.svg" />
      </button>
    </div>
  )
}

/** Something to watch or hear. */
function Activity({ entry }: { entry: AvNavigationEntry }) {
  const { av_qvCtrl, av_qv_Svc } = useServices()
  const { image = '', key, state = false } = entry
  const { deviceName, displayName } = av_qv_Svc.deviceList[key] ?? {}
  // Some also tell where they stand: "bluray_ico_bedroom.svg".
  const [, picture, place] = /^(.*?_ico)_?(.*)\.svg$/.exec(image) ?? []
  return (
    <button
      class={state ? 'bttn activeBttn' : 'bttn'}
      aria-pressed={state}
      {...touch(() => av_qvCtrl.switchDevice(entry))}
    >
      <Icon path={`${picture}.svg`} />
      {displayName || deviceName} {place}
    </button>
  )
}
