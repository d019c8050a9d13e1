import type { Coach } from './Coach'
import type { Circuit } from './configuration'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { named } from './named'
import { Output } from './Output'
import { NONE } from './units'

interface Light extends Circuit {
  output: Output
  /** What the console was told last. */
  told: number
}

/** Everything that the main controller switches: lamps and pumps, on dimmers and on relays. */
export class Lights implements Family {
  readonly address = 0x81
  readonly controller = { type: 7, instance: 1 }
  readonly #dimmers: Light[]
  readonly #relays: Light[]
  readonly all: readonly Light[]

  readonly messages: Message[] = [
    { dgn: DGN.DC_DIMMER_STATUS_3, every: 5, onChange: true, data: () => this.#dimmers.map(dimmerStatus) },
    { dgn: DGN.DC_LOAD_STATUS, every: 5, onChange: true, data: () => this.#relays.map(relayStatus) },
  ]

  readonly commands: Family['commands'] = {
    [DGN.DC_DIMMER_COMMAND_3]: ([circuit, , level, command, duration]) =>
      obey(this.#dimmers, circuit, command, level, duration),
    [DGN.DC_LOAD_COMMAND]: ([circuit, , level, , command, duration]) =>
      obey(this.#relays, circuit, command, level, duration),
  }

  constructor(readonly coach: Coach) {
    this.#dimmers = coach.circuits('dcDim').map(lightOf)
    this.#relays = coach.circuits('dcLoad').map(lightOf)
    this.all = [...this.#dimmers, ...this.#relays]
  }

  /** By its name in the configuration, or as people call it: "front ceiling". */
  find(name: string): Output {
    const light = this.all.find(({ refName }) => refName === name) ?? named('light', this.all, name.toLowerCase())
    return light.output
  }

  /** Whether the coach has such an output, and it is on. */
  isOn(refName: string): boolean {
    return this.all.some(light => light.refName === refName && light.output.isOn)
  }

  live(seconds: number): void {
    for (const light of this.all) {
      const { output, type, name } = light
      output.live(seconds)
      if (!output.isSettled || output.level === light.told) continue
      light.told = output.level
      if (type === 'light') this.coach.tell(`lights ${name} ${levelOf(light)}`)
      if (type === 'tankManagement' || type === 'subwoofer') this.coach.tell(`${name} ${output.isOn ? 'on' : 'off'}`)
    }
  }
}

/** At first only the water pump is on. */
function lightOf(circuit: Circuit): Light {
  const level = circuit.refName === 'waterPump' ? 100 : 0
  return { ...circuit, output: new Output(circuit.dimmable, level), told: level }
}

function levelOf({ dimmable, output }: Light): string {
  if (!output.isOn) return 'off'
  return dimmable ? `${Math.round(output.level)}%` : 'on'
}

function obey(lights: Light[], circuit: number, command: number, level: number, duration: number): void {
  lights.find(({ number }) => number === circuit)?.output.obey(command, level, duration)
}

/** Instance, group, level, lock, time left, last command, and in bits 2 and 3 of the next byte whether it is on. */
function dimmerStatus({ number, output }: Light): number[] {
  const { level, locked, lastCommand, isOn } = output
  return [number, NONE, Math.round(level * 2), locked ? 0xfd : 0xfc, NONE, lastCommand, isOn ? 0xf4 : 0xf0]
}

const relayStatus = ({ number, output }: Light) => [number, NONE, output.isOn ? 200 : 0]
