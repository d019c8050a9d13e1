import type { AvDeviceRecord } from '../../../classes/AV/AvDeviceRecord'
import type { AvCommand, IrCodeFile } from '../../../classes/AV/IrCodeFile'
import { anAvPanel } from './anAvPanel'

type Plugged = Record<string, string>

/** A device in its zone; what is plugged into its ports is given by keys. */
function placed(deviceKey: string, type: string, ports: Record<string, Plugged> = {}, more: object = {}) {
  const attached = Object.entries(ports).map(([kind, plugged]) => [
    kind,
    Object.fromEntries(Object.entries(plugged).map(([port, key]) => [port, { deviceKey: key, type: kinds[key] }])),
  ])
  return { [deviceKey]: { deviceKey, deviceName: deviceKey, type, ...Object.fromEntries(attached), ...more } }
}

const kinds: Record<string, string> = {
  matrix: 'switch',
  receiver: 'switch',
  sat: 'satellite',
  dvd: 'bluray',
  box: 'roku',
  radio: 'radio',
}

/** The living room hears and sees everything through its receiver, the bedroom only the matrix. */
const zones = {
  living: {
    ...placed('tv', 'display', {
      input: { HDMI1: 'receiver', HDMI2: 'box' },
      audioConnection: { optical: 'receiver' },
    }),
    ...placed('matrix', 'switch', {
      input: { hdmi1: 'dvd', hdmi3: 'sat', hdmi12: 'radio' },
      output: { hdmi1: 'receiver', hdmi2: 'bedTv' },
    }),
    ...placed(
      'receiver',
      'switch',
      { input: { hdmi2: 'matrix' }, output: { hdmi1: 'tv' }, audioConnection: { TV: 'tv' } },
      { circuits: { on: ['amplifier'], off: ['amplifier'] } },
    ),
  },
  bedroom: placed('bedTv', 'display', { input: { hdmi1: 'matrix' } }),
  cab: placed('hub', 'switch', { input: { hdmi1: 'sat' }, output: { hdmi1: 'nobody' } }),
}

/** Commands of a device whose texts say what they are: "tv hdmi1". */
function commands(key: string, more: Record<string, AvCommand> = {}): IrCodeFile {
  const names = 'power powerOn powerOff TV hdmi1 hdmi2 A1 A2 B1 C1 C2 initCommands row4-1'.split(' ')
  const usual = Object.fromEntries(names.map(name => [name, { command: `${key} ${name}` }]))
  return { IR: { type: { control: 'IRControl', protocol: 'tcpAV' }, ...usual, ...more } }
}

const slow: Record<string, Record<string, AvCommand>> = {
  receiver: { powerOn: { command: 'receiver powerOn', delay: 6000 } },
}

/** Two rooms whose devices tell what they hear. What single devices have beyond the others, and their commands, can be given. */
export function anInstallation(
  own: Record<string, Partial<AvDeviceRecord>> = {},
  ownCommands: Record<string, Record<string, AvCommand>> = {},
) {
  const keys = ['tv', 'bedTv', 'matrix', 'receiver', 'hub', 'sat', 'dvd', 'box', 'radio']
  const panel = anAvPanel({
    zones: structuredClone(zones),
    devices: Object.fromEntries(
      keys.map(key => [key, { type: kinds[key], irCodeLocation: `${key}.json`, ...own[key] }]),
    ),
    files: Object.fromEntries(keys.map(key => [`${key}.json`, commands(key, ownCommands[key] ?? slow[key])])),
  })
  const { RootState, ctrl } = panel
  RootState.circuits.amplifier = { refName: 'amplifier' }
  const touch = (zone: string, key: string) => {
    if (ctrl.zone !== zone) ctrl.selectZone(zone)
    const icon = ctrl.navigation[zone][key]
    return ctrl.switchDevice(icon)
  }
  return Object.assign(panel, { touch })
}
