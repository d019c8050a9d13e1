/*
 * Draws the transport keys of the remote in three rows and marks the one that matches the playback
 * state last saved for the active feedback device. RemoteKey looks up and sends the commands; only
 * the marking is decided here.
 */
import { useServices } from '../useServices'
import { RemoteKey } from './remoteKey'

interface TransportKey {
  name: string
  icon: string
  label: string
  /**
   * Makes RemoteKey use its hold touches, so that a repeated command also gets a stop when a long
   * hold ends.
   */
  isHeld?: true
  /** What the device reports while it does that. */
  playback?: string
}

const rows: TransportKey[][] = [
  [
    { name: 'replay', icon: 'replay', label: 'Replay' },
    { name: 'advance', icon: 'advance', label: 'Advance' },
  ],
  [
    { name: 'previousTrack', icon: 'skipBack', label: 'Previous track' },
    { name: 'rScan', icon: 'rewind', label: 'Rewind', isHeld: true, playback: 'FRV' },
    { name: 'fScan', icon: 'fastForward', label: 'Fast forward', isHeld: true, playback: 'FFW' },
    { name: 'nextTrack', icon: 'skipForward', label: 'Next track' },
  ],
  [
    { name: 'stop', icon: 'stop', label: 'Stop' },
    { name: 'pause', icon: 'pause', label: 'Pause' },
    { name: 'play', icon: 'play', label: 'Play', playback: 'PLAY' },
    { name: 'record', icon: 'record', label: 'Record' },
  ],
]

/** The keys that play and skip. What the device says that it does is marked. */
export function TransportButtons() {
  const { activeFeedbackDevice, savedFeedbacks } = useServices().av_qv_Svc
  const { address = '', ipProtocol = '' } = activeFeedbackDevice
  // Stays undefined until something is saved for this protocol and address, and then no key is
  // marked. With "FFW" only fast forward is.
  const reported = savedFeedbacks[ipProtocol]?.[address]?.playback
  return rows.map(row => (
    <div key={row[0].name} class="keyRow">
      {row.map(({ icon, playback, ...key }) => (
        <RemoteKey
          key={key.name}
          icon={`av/${icon}`}
          isActive={playback ? playback === reported : undefined}
          {...key}
        />
      ))}
    </div>
  ))
}
