import { hex } from '../bytes'
import { irCodes } from '../irCodes'
import { AvDevice, type AvRecord } from './AvDevice'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family } from './Family'
import { named } from './named'

/** The audio-video devices of a coach: most hear an infrared gateway, some the network, and a dash radio hangs on the bus. */
export class AudioVideo implements Family {
  readonly address = 0x6f
  readonly devices: AvDevice[]

  readonly commands: Family['commands'] = {
    [DGN.DASH_RADIO_COMMAND]: data => {
      const text = ['can', `0x19${hex(DGN.DASH_RADIO_COMMAND & 0xffff)}00`, ...data.map(byte => hex(byte))].join()
      for (const device of this.devices) this.#hear(device, 'CAN', text)
    },
  }

  constructor(readonly coach: Coach) {
    const { avData, network } = coach
    const { deviceList } = avData as { deviceList: string }
    const records: AvRecord[] = Object.values(JSON.parse(deviceList))
    this.devices = records.map(record => new AvDevice(record, report => network.report(report)))
    for (const gateway of new Set(records.map(({ GCAddress }) => GCAddress).filter(Boolean))) {
      network.irGateways.push(gateway)
      network.join(gateway, text => this.#send(gateway, text))
    }
    for (const device of this.devices) {
      const { networkAddr } = device.record
      if (networkAddr) network.join(networkAddr, text => this.#hear(device, 'IP', text))
    }
  }

  /** By its name: "Living TV". */
  find(name: string): AvDevice {
    return named('device', this.devices, name)
  }

  live(seconds: number): void {
    for (const device of this.devices) device.live(seconds)
  }

  /** One of the gateway's ports sends a code, "sendir,1:2,1,38000,3,1,...", which every device in front of it sees. */
  #send(gateway: string, text: string): void {
    const [, port, code] = /^sendir,1:(\d),(.*)/s.exec(text) ?? []
    for (const device of this.devices) {
      const { GCAddress, GCPort } = device.record
      if (GCAddress === gateway && GCPort === port) this.#hear(device, 'IR', code)
    }
  }

  /** A device does what it knows among its commands. One without a power key is always on. */
  #hear(device: AvDevice, control: string, text: string): void {
    const section = irCodes[`avSetup/irCodes/${device.record.irCodeLocation}`]?.[control] ?? {}
    const isMeant = (command: string | string[] = '') => [command].flat().some(one => plain(one) === plain(text))
    const [key, { title = '' } = {}] = Object.entries(section).find(([, { command }]) => isMeant(command)) ?? []
    if (!key) return
    device.isOn ||= !Object.keys(section).some(name => name.startsWith('power'))
    const told = device.press(key, title)
    if (told) this.coach.tell(`${device.name} ${told}`)
  }
}

/** A code without the number of its repeats. */
const plain = (code: string) => code.replace(/^(\d+,\d+),[^,]+/, '$1')
