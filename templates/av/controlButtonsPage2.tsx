/*
 * Builds a remote page of power keys, ten menu keys and four colour keys, each found by command
 * name in the remote of the zone.
 */
import { DeviceModeKeys } from './deviceModeKeys'
import { RemoteKey, useRemote } from './remoteKey'

const rows = [4, 5, 6, 7, 8].flatMap(row => [`row${row}-1`, `row${row}-2`])
/**
 * Without its command a colour gets no icon, and RemoteKey keeps an empty place.
 */
const colors = { red: 'warning', green: 'good', yellow: 'caution', blue: 'cooling' }

/** The menus of the device, and its keys in four colours. */
export function ControlButtonsPage2() {
  const { has } = useRemote()
  return (
    <>
      <DeviceModeKeys />
      <div class="utilities">
        {rows.map(name => (
          <RemoteKey key={name} name={name} />
        ))}
      </div>
      <div class="keyRow">
        {Object.entries(colors).map(([name, color]) => (
          <RemoteKey key={name} name={name} icon={has(name) ? 'av/colorKey' : undefined} color={color} />
        ))}
      </div>
    </>
  )
}
