import { createInterface } from 'node:readline'
import config from '../app/json/config.json'
import { type BusNode, type Frame, readable } from './bus'
import { hex } from './bytes'
import type { Simulator } from './index'

const help = `light front ceiling 50    sets a light, in percent
tank fresh 50             sets a tank, in percent
ignition on               or off, as for brake, shore and generator
drop                      drops the link to every phone
away                      takes the coach out of reach, until "back"
refuse 3                  refuses the PIN so many times
full                      takes every phone slot of the module that is free
bus                       shows every message on the bus, until "quiet"`

const commands: Record<string, (simulator: Simulator, words: string[]) => void> = {
  light: ({ coach }, words) => coach.light(words.slice(0, -1).join(' '), percent(words.at(-1))),
  tank: ({ coach }, [name, level]) => coach.tank(name, percent(level)),
  ignition: ({ coach }, [state]) => coach.ignition(state !== 'off'),
  brake: ({ coach }, [state]) => coach.parkBrake(state !== 'off'),
  shore: ({ coach }, [state]) => coach.shore(state !== 'off'),
  generator: ({ coach }, [state]) => coach.generator.run(state !== 'off'),
  drop: ({ module }) => module.dropLink(),
  away: ({ module }) => module.setReach(false),
  back: ({ module }) => module.setReach(true),
  refuse: ({ module }, [attempts]) => module.refusePin(Number(attempts) || 1),
  full: ({ module }) => module.phones.fill(),
  bus: ({ coach }) => coach.bus.join(monitor),
  quiet: ({ coach }) => coach.bus.leave(monitor),
}

const monitor: BusNode = { hear: frame => console.log(named(frame)) }

/** Takes commands from the terminal. */
export function openConsole(simulator: Simulator): void {
  createInterface({ input: process.stdin }).on('line', line => {
    const [name, ...words] = line.trim().split(/\s+/)
    try {
      if (commands[name]) commands[name](simulator, words)
      else if (name) console.log(help)
    } catch (error) {
      console.log((error as Error).message)
    }
  })
}

function percent(word = ''): number {
  const level = Number.parseFloat(word)
  if (level >= 0 && level <= 100) return level
  throw new Error('Give a level from 0 to 100 at the end')
}

const names = new Map([
  ...Object.entries(config.DGN.status).map(([name, key]): [string, string] => [key, name.trim()]),
  ...Object.entries(config.DGN.command).map(([name, id]): [string, string] => [id.slice(4, 8), name]),
])

/** "81 1FEDA 01 FF C8 FC FF 05 F4 FF DC_DIMMER_STATUS_3", after the address of the sender. */
function named(frame: Frame): string {
  return `${hex(frame.source)} ${readable(frame)} ${names.get(hex(frame.dgn & 0xffff, 4)) ?? ''}`
}
