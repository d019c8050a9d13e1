import { useServices } from '../useServices'
import { RemoteKey, useRemote } from './remoteKey'

/** The volume of the zone, in reach whatever page its remote shows. A device hides a key by an empty title. */
export function Volume() {
  const { hideVolume } = useServices().av_qvCtrl
  const { find, has } = useRemote()
  const isGrey = hideVolume || !(has('volumeDown') || has('volumeUp'))
  const isShown = (name: string) => find(name)?.title !== ''
  return (
    <div class="stepRow volume">
      {isShown('volumeDown') && (
        <RemoteKey name="volumeDown" label="Quieter" icon="av/quieter" isHeld isGrey={isGrey} />
      )}
      {isShown('mute') && <RemoteKey name="mute" label="Mute" icon="av/mute" isGrey={hideVolume} />}
      {isShown('volumeUp') && <RemoteKey name="volumeUp" label="Louder" icon="av/louder" isHeld isGrey={isGrey} />}
    </div>
  )
}
