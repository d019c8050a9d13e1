import { RemoteKey, useRemote } from './remoteKey'

/** Two keys that step something down and up, for a device that can do both. */
export function StepKeys({ of, label }: { of: 'channel' | 'subwoofer'; label: string }) {
  const [down, up] = [`${of}Down`, `${of}Up`]
  if (!useRemote().has(down, up)) return null
  return (
    <>
      <RemoteKey name={down} label={`${label} down`} icon="frame/down" isHeld />
      {label}
      <RemoteKey name={up} label={`${label} up`} icon="frame/up" isHeld />
    </>
  )
}

/** The keys that step the channel. A device with a subwoofer has no use for them. */
export function ChannelKeys() {
  const { has } = useRemote()
  return has('subwooferUp', 'subwooferDown') ? null : <StepKeys of="channel" label="CH" />
}
