import type { AvActivityBar, AvNavigationEntry } from './AvNavigationEntry'
import { portOf } from './AvPorts'
import { type AvZoneMap, deviceIn, type PortSection, recordsOf } from './AvZoneMap'

/** A device on the way, by its key, and the command by which it lets the source through. */
export interface Station {
  key: string
  /** Missing where nothing tells how the device is connected. */
  command?: string
}

/** The way of picture and sound from a source to the display of a zone. */
export interface SignalPath {
  display?: Station
  /** The switches and receivers in between. */
  stations: Station[]
  /** The key of the one that only plays the sound. */
  audio?: string
}

/** Finds the way from a source that was chosen in the activity bar of a zone. */
export function signalPath(
  zones: AvZoneMap,
  zoneName: string,
  { TV: tv }: Partial<AvActivityBar>,
  { key, switchKey = '', switchInputPort, switchOutputPort = {}, audio }: AvNavigationEntry,
): SignalPath {
  const zone = zones[zoneName]
  const tvKey = tv?.key ?? ''
  const path: SignalPath = { stations: [] }
  // The last one first
  const outputs = Object.keys(switchOutputPort).reverse()

  if (tv) {
    const { input } = deviceIn(zone, tvKey) ?? {}
    const port = [switchKey, key, ...outputs].map(device => portOf([input], device)).find(Boolean)
    path.display = { key: tvKey, command: port?.toLowerCase() ?? 'TV' }
  }
  if (switchKey) {
    const next = [tvKey, ...outputs].find(device => outputs.includes(device) && deviceIn(zone, device))
    path.stations.push({ key: switchKey, command: matrixCommand(switchInputPort, switchOutputPort[next ?? '']) })
  }

  const [player] = Object.keys(audio ?? tv?.audio ?? {})
  if (!player || (player === switchKey && !audio)) return path
  const records = recordsOf(zones, player)
  const ports = (section: PortSection) => records.map(record => record[section])
  const input = audio ? undefined : portOf(ports('input'), switchKey)
  if (input) {
    path.stations.push({ key: player, command: matrixCommand(input, portOf(ports('output'), tvKey)) })
  } else {
    // It hears the source itself, or the display.
    path.stations.push({ key: player, command: portOf(ports('audioConnection'), key, tvKey) })
    path.audio = player
  }
  return path
}

const numbers = 'ABCDEFGHIJK'

/** Connects an input of a switch with an output: "C1" for "hdmi3" and "hdmi1". Empty where there are no such ports. */
function matrixCommand(...ports: [input: string | undefined, output: string | undefined]): string {
  const [input, output] = ports.map(port => Number(port?.replace('hdmi', '')))
  return numbers[input - 1] && numbers[output - 1] ? `${numbers[input - 1]}${output}` : ''
}
