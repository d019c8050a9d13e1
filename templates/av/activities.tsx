import { touch } from '../../app/core/gestures'
import type { AvNavigationEntry } from '../../classes/AV/AvNavigationEntry'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'

/** What the zone can watch or hear, and the key that turns it off. */
export function Activities() {
  const { av_qvCtrl } = useServices()
  const turnOff = () => {
    av_qvCtrl.masterPower()
    av_qvCtrl.setActiveDevice()
  }
  return (
    <div class="activities">
      {Object.values(av_qvCtrl.navigation[av_qvCtrl.zone] ?? {}).map(entry => (
        <Activity key={entry.key} entry={entry} />
      ))}
      <button class="bttn offKey" aria-label="Power" {...touch(turnOff)}>
        <Icon path="img/vardane/power.svg" />
      </button>
    </div>
  )
}

function Activity({ entry }: { entry: AvNavigationEntry }) {
  const { av_qvCtrl, av_qv_Svc } = useServices()
  const { image = '', key, state = false } = entry
  const { deviceName, displayName = deviceName } = av_qv_Svc.deviceList[key] ?? {}
  // Several of a kind also tell where they stand: "bluray_ico_bedroom.svg".
  const [, picture = image, place] = /^(.*_ico)_(.+)\.svg$/.exec(image) ?? []
  const start = () => {
    const done = av_qvCtrl.switchDevice(entry)
    av_qvCtrl.setActiveDevice(entry)
    return done
  }
  return (
    <button class={state ? 'bttn activeBttn' : 'bttn'} aria-label={displayName} aria-pressed={state} {...touch(start)}>
      <Icon path={place ? `${picture}.svg` : image} />
      {place}
    </button>
  )
}
