/*
 * Lays out twelve number keys in four rows of three, above the channel keys.
 */
import { ChannelKeys } from './channelKeys'
import { RemoteKey } from './remoteKey'

/**
 * The first name of a row is also its key in the list.
 */
const rows = ['n1 n2 n3', 'n4 n5 n6', 'n7 n8 n9', 'n11 n0 n12'].map(row => row.split(' '))

/** The digits, and what goes with them. */
export function NumPad() {
  return (
    <>
      {rows.map(row => (
        <div key={row[0]} class="keyRow">
          {row.map(name => (
            <RemoteKey key={name} name={name} />
          ))}
        </div>
      ))}
      <div class="stepRow">
        <ChannelKeys />
        <RemoteKey name="channelPrevious" />
      </div>
    </>
  )
}
