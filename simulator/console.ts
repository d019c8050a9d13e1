import { createInterface } from 'node:readline'
import config from '../app/json/config.json'
import { type BusNode, type Frame, readable } from './bus'
import { hex } from './bytes'
import { DGN } from './coach/DGN'
import { HydronicHeater } from './coach/HydronicHeater'
import { Indicators } from './coach/Indicators'
import { OnanGenerator } from './coach/OnanGenerator'
import { Options } from './coach/Options'
import { VentFans } from './coach/VentFans'
import type { Simulator } from './index'

const help = `light front ceiling 50    sets a light, in percent
tank fresh 50             sets a tank, in percent
ignition on               or off, as for brake, shore and generator
shore 30                  connects the coach to a pedestal of 30 A, not 50 A
inverter 32               the inverter stops with the fault of this number, until "inverter 0"
battery 14                what measures or charges the house battery tells its fault of this number, until "battery 0"
onan 45                   an Onan generator stops with the fault of this code, until "mend"
variable 38 30            sets a variable of the main controller
option 5 1 0              sets option 1 of controller 5, in a coach that tells its options
indicator stepOut 1       sets an indicator by its name, in a coach that has some
rain on                   or off, in a coach with vent fans
heater burner             lets a part of the hydronic heater fail until it is reset, also "pump 1" or "coolant level"
day 600                   lets the day pass so many times as fast as the clock does; 60 at first
fail TANK_STATUS 0        a sensor has no reading any more: message and instance as "bus" shows them
fail 48                   the same for everything at an address
silent TANK_STATUS 0      says nothing any more
jam galley                a motor is stuck: that of a shade, seat, slide, awning, lift or valve
mend                      everything works again
send 1FFB7 00 14 64       puts any message on the bus, in hex digits
drop                      drops the link to every phone
away                      takes the coach out of reach, until "back"
relay off                 takes the relay server out of the phones' reach, or brings it back
internet off              takes the module off line, or on line
remove                    has the relay server forget the phones that it has let in
gateway 192.168.1.70      adds an IR gateway to the coach's network
handheld AVOff            presses a key of the hand-held audio-video remote, which phones away from the coach hear
refuse 3                  refuses the PIN so many times
refuse remotely           lets no phone in through the relay server, until "admit"
pin 271828                changes the PIN, as from another phone
ignore 3                  leaves the third message from now without an answer
full                      takes every phone slot of the module that is free
cable on                  plugs the module into a router, or off
spoil stm checksum        lets the next firmware update fail, with what the module then says
bus                       shows every message on the bus, until "quiet"`

const commands: Record<string, (simulator: Simulator, words: string[]) => void> = {
  light: ({ coach }, words) => coach.light(words.slice(0, -1).join(' '), percent(words.at(-1))),
  tank: ({ coach }, [name, level]) => coach.tank(name, percent(level)),
  ignition: ({ coach }, [state]) => coach.ignition(state !== 'off'),
  brake: ({ coach }, [state]) => coach.parkBrake(state !== 'off'),
  shore: ({ coach }, [state]) => coach.shore(state === '30' ? 30 : state !== 'off'),
  inverter({ coach }, [fault]) {
    coach.acPower.inverters[0].fault = number(fault)
  },
  battery({ coach }, [fault]) {
    coach.batteries.fault = number(fault)
  },
  onan: ({ coach }, [code]) => coach.find(OnanGenerator).fail(number(code)),
  generator: ({ coach }, [state]) => coach.generator.run(state !== 'off'),
  variable: ({ coach }, [variable, value]) => coach.variables.set(number(variable), number(value)),
  option: ({ coach }, [controller, byte, value]) =>
    coach.find(Options).set(number(controller), number(byte), number(value)),
  indicator: ({ coach }, [name, value]) => coach.find(Indicators).set(name, number(value)),
  rain: ({ coach }, [state]) => coach.find(VentFans).rain(state !== 'off'),
  heater: ({ coach }, words) => coach.find(HydronicHeater).fail(words.join(' ')),
  day({ coach }, [speed]) {
    coach.day.speed = number(speed)
  },
  fail: ({ coach }, [what, instance]) => coach.faults.fail(what, instanceIn(instance)),
  silent: ({ coach }, [what, instance]) => coach.faults.silence(what, instanceIn(instance)),
  jam: ({ coach }, words) => coach.faults.jam(coach.motors.find(words.join(' ')).name),
  mend: ({ coach }) => coach.faults.mend(),
  send: ({ coach }, [dgn, ...bytes]) =>
    coach.send(
      dgn,
      bytes.map(byte => Number.parseInt(byte, 16)),
    ),
  drop: ({ module }) => module.dropLink(),
  away: ({ module }) => module.setReach(false),
  back: ({ module }) => module.setReach(true),
  relay: ({ relay }, [state]) => relay.setReach(state !== 'off'),
  internet({ module }, [state]) {
    module.hasInternet = state !== 'off'
  },
  remove: ({ relay }) => relay.removePhones(),
  gateway: ({ relay }, [address]) => relay.addIrGateway(address),
  handheld: ({ relay }, [key = 'AVOn']) => relay.pressHandheld(key),
  refuse({ module, relay }, [attempts]) {
    if (attempts === 'remotely') relay.isRefusing = true
    else module.refusePin(Number(attempts) || 1)
  },
  admit({ relay }) {
    relay.isRefusing = false
  },
  pin({ module }, [pin]) {
    module.guard.pin = pin
  },
  ignore: ({ module }, [messages]) => module.ignore(Number(messages) || 1),
  full: ({ module }) => module.phones.fill(),
  cable({ module }, [state]) {
    module.ethernet.isPlugged = state !== 'off'
  },
  spoil({ module }, words) {
    module.update.fault = words.join(' ')
  },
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

const instanceIn = (word?: string) => (word === undefined ? undefined : Number.parseInt(word, 16))

function number(word = ''): number {
  if (/^\d+$/.test(word)) return Number(word)
  throw new Error(`${word || 'Nothing'} is no number`)
}

const names = new Map([
  ...Object.entries(config.DGN.status).map(([name, key]): [string, string] => [key, name.trim()]),
  ...Object.entries(config.DGN.command).map(([name, id]): [string, string] => [id.slice(4, 8), name]),
  ...Object.entries(DGN).map(([name, dgn]): [string, string] => [hex(dgn & 0xffff, 4), name]),
])

/** "81 1FEDA 01 FF C8 FC FF 05 F4 FF DC_DIMMER_STATUS_3", after the address of the sender. */
function named(frame: Frame): string {
  return `${hex(frame.source)} ${readable(frame)} ${names.get(hex(frame.dgn & 0xffff, 4)) ?? ''}`
}
