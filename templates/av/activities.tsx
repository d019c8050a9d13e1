import { touch } from '../../app/core/gestures'
import type { AvNavigationEntry } from '../../classes/AV/AvNavigationEntry'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** What the zone can watch or hear, and the key that turns it off. */
export function Activities() {
  const { av_qvCtrl } = useServices()
  const entries = Object.values(av_qvCtrl.navigation[av_qvCtrl.zone] ?? {})
  return (
    <div class="activities">
      {entries.map(entry => (
        <Activity
          key={entry.key}
          entry={entry}
          isAlone={entries.every(one => one === entry || one.image !== entry.image)}
        />
      ))}
      <button class="bttn offKey" aria-label="Power" {...touch(() => av_qvCtrl.masterPower())}>
        <Icon path="img/vardane/power.svg" />
      </button>
    </div>
  )
}

/** Something to watch or hear. Where icons look alike, each has its name below it. */
function Activity({ entry, isAlone }: { entry: AvNavigationEntry; isAlone: boolean }) {
  const { av_qvCtrl, av_qv_Svc } = useServices()
  const { image = '', key, state = false } = entry
  const { deviceName, displayName = deviceName } = av_qv_Svc.deviceList[key] ?? {}
  // Some also tell where they stand: "bluray_ico_bedroom.svg".
  const [, picture, place] = /^(.*?_ico)_?(.*)\.svg$/.exec(image) ?? []
  return (
    <button
      class={state ? 'bttn activeBttn' : 'bttn'}
      aria-label={displayName}
      aria-pressed={state}
      {...touch(() => av_qvCtrl.switchDevice(entry))}
    >
      <Icon path={`${picture}.svg`} />
      {isAlone ? place : displayName}
    </button>
  )
}
