/*
 * Lays out the arrow page of the remote from what useRemote reports for the present device. The
 * pad hangs on dPadOk alone, so a remote without that key shows no arrows either.
 */
import { DPad } from '../parts/dPad'
import { ChannelKeys, StepKeys } from './channelKeys'
import { DeviceModeKeys } from './deviceModeKeys'
import { RemoteKey, useRemote } from './remoteKey'

/** The arrows of the remote, and the keys around them. */
export function ArrowKeys() {
  // The arrows get their handlers from hold and the middle key from tap. The second pair of
  // utility keys is drawn as soon as either of its two names exists.
  const { has, hold, tap } = useRemote()
  return (
    <>
      <DeviceModeKeys />
      <div class="remote">
        <div class="utilities">
          <RemoteKey name="row1-1" />
          <RemoteKey name="row1-2" />
          {(has('row2-1') || has('row2-2')) && (
            <>
              <RemoteKey name="row2-1" />
              <RemoteKey name="row2-2" />
            </>
          )}
        </div>
        {has('dPadOk') && (
          <DPad
            up={hold('dPadUp')}
            left={hold('dPadLeft')}
            ok={tap('dPadOk')}
            right={hold('dPadRight')}
            down={hold('dPadDown')}
          />
        )}
        <div class="utilities">
          <RemoteKey name="row3-1" />
          <RemoteKey name="row3-2" />
        </div>
      </div>
      <div class="stepRow">
        <StepKeys of="subwoofer" label="SUB" />
        <ChannelKeys />
        <RemoteKey name="channelPrevious" label="Last" />
      </div>
    </>
  )
}
