/*
 * Builds a remote page of power keys, ten menu keys and four colour keys, leaving each lookup and
 * touch to RemoteKey.
 */
import { DeviceModeKeys } from './deviceModeKeys'
import { RemoteKey, useRemote } from './remoteKey'

const rows = [4, 5, 6, 7, 8].flatMap(row => [`row${row}-1`, `row${row}-2`])
/**
 * The look is passed on only with a command, because RemoteKey draws a button for any label, even
 * where the device lacks the command.
 */
const colors = [
  { name: 'red', label: 'Red', color: 'warning' },
  { name: 'green', label: 'Green', color: 'good' },
  { name: 'yellow', label: 'Yellow', color: 'caution' },
  { name: 'blue', label: 'Blue', color: 'cooling' },
]

/** The menus of the device, and its keys in four colours. */
export function MenuKeys() {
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
        {colors.map(({ name, ...look }) => (
          <RemoteKey key={name} name={name} {...(has(name) && { ...look, icon: 'av/colorKey' })} />
        ))}
      </div>
    </>
  )
}
