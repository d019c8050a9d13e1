import { attachedTo, portOf } from './AvPorts'
import { type AvZoneMap, deviceIn } from './AvZoneMap'
import { type CommandSection, commandIn } from './IrCodeFile'

/** Gives the remote of a device that is the second zone of a receiver a key for what that plays: "Living Zone". */
export function addZoneKey(section: CommandSection, key: string, zone: string, zones: AvZoneMap): void {
  const row = nextRow(section)
  if (!row) return
  for (const [port, { type, deviceKey }] of attachedTo(deviceIn(zones[zone], key)?.audioConnection)) {
    if (type !== 'switch') continue
    for (const [name, other] of Object.entries(zones)) {
      if (!portOf([deviceIn(other, deviceKey)?.zone2], key)) continue
      section[row] = {
        command: commandIn(section, port)?.command,
        title: `${name.charAt(0).toUpperCase()}${name.slice(1)} Zone`,
      }
    }
  }
}

/** The place after the last key in the rows of a remote: "row4-2" after "row4-1", and then "row5-1". */
function nextRow(section: CommandSection): string | undefined {
  const last = Object.keys(section)
    .filter(name => name.includes('row'))
    .sort()
    .at(-1)
  if (!last || last.includes('-1')) return last?.replace('-1', '-2')
  return `row${Number.parseInt(last.replace('row', ''), 10) + 1}-1`
}
