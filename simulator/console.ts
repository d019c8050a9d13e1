import { createInterface } from 'node:readline'
import config from '../app/json/config.json'
import { type Frame, type Node, readable } from './bus'
import { hex } from './bytes'
import type { Simulator } from './index'

/** Takes a line on something that happened. */
export type Tell = (line: string) => void

interface Command {
  usage: string
  run(simulator: Simulator, words: string[]): void
}

const isOn = (word: string | undefined) => word !== 'off'

const commands: Record<string, Command> = {
  light: {
    usage: 'light front ceiling 50    sets a light, in percent',
    run: ({ coach }, words) => void coach.light(words.slice(0, -1).join(' '), Number(words.at(-1))),
  },
  tank: {
    usage: 'tank fresh 50             sets a tank, in percent',
    run: ({ coach }, [name, level]) => void coach.tank(name, Number(level)),
  },
  ignition: {
    usage: 'ignition on               or off, as for brake, shore and generator',
    run: ({ coach }, [state]) => coach.ignition(isOn(state)),
  },
  brake: { usage: '', run: ({ coach }, [state]) => coach.parkBrake(isOn(state)) },
  shore: { usage: '', run: ({ coach }, [state]) => coach.shore(isOn(state)) },
  generator: { usage: '', run: ({ coach }, [state]) => coach.generator.run(isOn(state)) },
  drop: {
    usage: 'drop                      drops the link to every phone',
    run: ({ module }) => module.dropLink(),
  },
  away: {
    usage: 'away                      takes the coach out of reach, until "back"',
    run: ({ module }) => module.setReach(false),
  },
  back: { usage: '', run: ({ module }) => module.setReach(true) },
  refuse: {
    usage: 'refuse 3                  refuses the PIN so many times',
    run: ({ module }, [attempts = '1']) => module.refusePin(Number(attempts)),
  },
  full: {
    usage: 'full                      takes every phone slot of the module that is free',
    run: ({ module }) => module.phones.fill(),
  },
  bus: {
    usage: 'bus                       shows every message on the bus, until "quiet"',
    run: ({ coach }) => coach.bus.join(monitor),
  },
  quiet: { usage: '', run: ({ coach }) => coach.bus.leave(monitor) },
}

const monitor: Node = { hear: frame => console.log(named(frame)) }

/** Takes commands from the terminal. */
export function openConsole(simulator: Simulator): void {
  createInterface({ input: process.stdin }).on('line', line => {
    const [name, ...words] = line.trim().split(/\s+/)
    if (!name) return
    const command = commands[name]
    try {
      if (command) command.run(simulator, words)
      else console.log(help())
    } catch (error) {
      console.log((error as Error).message)
    }
  })
}

function help(): string {
  const usages = Object.values(commands).map(({ usage }) => usage)
  return usages.filter(Boolean).join('\n')
}

const names = new Map([
  ...Object.entries(config.DGN.status).map(([name, key]): [string, string] => [key, name.trim()]),
  ...Object.entries(config.DGN.command).map(([name, id]): [string, string] => [id.slice(4, 8), name]),
])

/** "81 DC_DIMMER_STATUS_3 1FEDA 01 FF C8 FC FF 05 F4 FF" */
function named(frame: Frame): string {
  return `${hex(frame.source)} ${names.get(hex(frame.dgn & 0xffff, 4)) ?? ''} ${readable(frame)}`
}
