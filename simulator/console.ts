/*
 * Lets someone at the terminal steer the simulator. A line is split into words, of which the first
 * picks an entry of `commands` and the others become its arguments; that entry then calls the
 * coach, the module or the relay. The small parsers at the end check words and throw, and
 * `openConsole` prints what they say. On request a listener joins the bus and prints each frame
 * with its name, taken from the DGN tables.
 */
import { createInterface } from 'node:readline'
import config from '../app/json/config.json'
import { BleConstants } from '../classes/BLE/BleConstants'
import { type BusNode, type Frame, readable } from './bus'
import { hex } from './bytes'
import { coaches } from './coach/CoachFile'
import { DGN } from './coach/DGN'
import { HydronicHeater } from './coach/HydronicHeater'
import { Indicators } from './coach/Indicators'
import { OnanGenerator } from './coach/OnanGenerator'
import { Options } from './coach/Options'
import { VentFans } from './coach/VentFans'
import type { Simulator } from './index'

/**
 * Printed for a first word that is no command. The coach names are filled in once, when this
 * module loads.
 */
const help = `The coach
  light front ceiling 50    sets a light, in percent
  tank fresh 50             sets a tank, in percent
  ignition on               turns the ignition on, or off
  brake off                 releases the park brake, or sets it
  shore 30                  connects the coach to 30 A, to 50 A ("on"), or to nothing ("off")
  generator on              starts the generator, or stops it
  day 600                   lets the day pass so many times as fast as the clock does; 60 at first
  rain on                   lets it rain, or stops that, in a coach with vent fans
  variable 38 30            sets a variable of the main controller
  option 5 1 0              sets option 1 of controller 5, in a coach that tells its options
  indicator stepOut 1       sets an indicator by its name, in a coach that has some
  gateway 192.168.1.70      adds an IR gateway to the coach's network
  handheld AVOff            presses a key of the hand-held audio-video remote, which phones away from the coach hear

What fails in it, until "mend"
  fail TANK_STATUS 0        a sensor has no reading any more: message and instance as "bus" shows them
  fail 48                   the same for everything at an address
  silent TANK_STATUS 0      says nothing any more
  jam galley                a motor is stuck: that of a shade, seat, slide, awning, lift or valve
  onan 45                   an Onan generator stops with the fault of this code
  heater burner             a part of the hydronic heater, until that is reset; also "pump 1" or "coolant level"
  inverter 32               the inverter stops with the fault of this number, until "inverter 0"
  battery 14                what measures or charges the house battery tells a fault, until "battery 0"

The module and its phones
  drop                      drops the link to every phone
  away                      takes the coach out of reach, until "back"
  refuse 3                  refuses the PIN so many times
  pin 271828                changes the PIN, as from another phone
  ignore 3                  leaves the third message from now without an answer
  damage filter             gives the module's filter a wrong checksum, or its "configuration"
  full                      takes every phone slot of the module that is free
  cable on                  plugs the module into a router, or off
  spoil stm checksum        lets the next firmware update fail, with what the module then says

The relay server
  internet off              takes the module off line, or on line
  relay off                 takes the relay server out of the phones' reach, or brings it back
  refuse remotely           lets no phone in through it, until "admit"
  remove                    has it forget the phones that it has let in

The bus
  bus                       shows every message, until "quiet"
  send 1FFB7 00 14 64       puts any message on it, in hex digits

There are other coaches, for npm start -- --coach NAME. "coaches" tells what they have:
  ${[...coaches.keys()].join(', ')}`

/**
 * The key is what one types. An entry reports bad input by throwing, as the caller prints the
 * message. Where a state is compared with 'off', other words and none at all count as on:
 * "ignition" alone turns it on.
 */
const commands: Record<string, (simulator: Simulator, words: string[]) => void> = {
  // The last word is the level and the rest the name, so a name may have spaces: "front ceiling
  // 50" gives "front ceiling" and 50.
  light: ({ coach }, words) => coach.light(words.slice(0, -1).join(' '), percent(words.at(-1))),
  tank: ({ coach }, [name, level]) => coach.tank(name, percent(level)),
  ignition: ({ coach }, [state]) => coach.ignition(state !== 'off'),
  brake: ({ coach }, [state]) => coach.parkBrake(state !== 'off'),
  // Passes on three kinds of value: 30 for "30", false for "off", and true for the rest, such as
  // "on" or "50".
  shore: ({ coach }, [state]) => coach.shore(state === '30' ? 30 : state !== 'off'),
  inverter({ coach }, [fault]) {
    // Reaches the first inverter only.
    coach.acPower.inverters[0].fault = number(fault)
  },
  battery({ coach }, [fault]) {
    coach.batteries.fault = number(fault)
  },
  // Looks the device up by its class at each command, since it depends on the coach whether there
  // is one.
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
  // The first word goes on unchecked, as it may be a message name or an address. Only the instance
  // is read as a byte.
  fail: ({ coach }, [what, instance]) => coach.faults.fail(what, instanceIn(instance)),
  silent: ({ coach }, [what, instance]) => coach.faults.silence(what, instanceIn(instance)),
  // Finds the motor first, so that the fault is kept under the motor's own name and not under what
  // was typed.
  jam: ({ coach }, words) => coach.faults.jam(coach.motors.find(words.join(' ')).name),
  mend: ({ coach }) => coach.faults.mend(),
  send({ coach }, [dgn = '', ...bytes]) {
    // Takes four or five digits without a prefix: FEDA and 1FFB7 pass, 0x1FFB7 does not.
    if (!/^[\da-f]{4,5}$/i.test(dgn)) throw new Error('Give a message and its bytes in hex digits: send 1FFB7 00 14 64')
    // A word that is no byte throws before anything is sent.
    coach.send(dgn, bytes.map(byteIn))
  },
  drop: ({ module }) => module.dropLink(),
  away: ({ module }) => module.setReach(false),
  back: ({ module }) => module.setReach(true),
  relay: ({ relay }, [state]) => relay.setReach(state !== 'off'),
  internet({ module }, [state]) {
    module.hasInternet = state !== 'off'
  },
  remove: ({ relay }) => relay.removePhones(),
  gateway: ({ relay }, [address]) => relay.addIrGateway(address),
  // Without a word it presses AVOn.
  handheld: ({ relay }, [key = 'AVOn']) => relay.pressHandheld(key),
  refuse({ module, relay }, [attempts]) {
    // One command for two ways in: "remotely" sets the relay server, which stays so until "admit",
    // while a number goes to the module.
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
  damage({ module }, [file]) {
    const { BULK_FILE_ID_CONFIG, BULK_FILE_ID_FILTER } = BleConstants
    // Anything but "filter" means the configuration, also no word at all.
    module.files.damage(file === 'filter' ? BULK_FILE_ID_FILTER : BULK_FILE_ID_CONFIG)
  },
  full: ({ module }) => module.phones.fill(),
  cable({ module }, [state]) {
    module.ethernet.isPlugged = state !== 'off'
  },
  spoil({ module }, words) {
    // Keeps the words as one text, "stm checksum" for example.
    module.update.fault = words.join(' ')
  },
  bus: ({ coach }) => coach.bus.join(monitor),
  quiet: ({ coach }) => coach.bus.leave(monitor),
  coaches() {
    for (const [name, { about }] of coaches) console.log(`${name.padEnd(20)} ${about}`)
  },
}

/**
 * One object for both commands, so that "quiet" takes off the bus the very node that "bus" put
 * there. `named` is defined further down, which works because it is called only when a frame is
 * heard.
 */
const monitor: BusNode = { hear: frame => console.log(named(frame)) }

/** Takes commands from the terminal. */
export function openConsole(simulator: Simulator): void {
  createInterface({ input: process.stdin }).on('line', line => {
    // An empty line gives one empty word, which is neither a command nor a reason to print the
    // help.
    const [name, ...words] = line.trim().split(/\s+/)
    try {
      if (commands[name]) commands[name](simulator, words)
      else if (name) console.log(help)
    } catch (error) {
      // Catches what a command throws while it runs, so a typing error costs one line of output
      // and the console goes on.
      console.log((error as Error).message)
    }
  })
}

function percent(word = ''): number {
  // Reads the number at the start, so "50%" is 50. A word without one gives NaN, which fails both
  // comparisons and so ends in the error, as does a missing word.
  const level = Number.parseFloat(word)
  if (level >= 0 && level <= 100) return level
  throw new Error('Give a level from 0 to 100 at the end')
}

/**
 * Keeps "none given" apart from instance 0: "fail TANK_STATUS" passes undefined, "fail TANK_STATUS
 * 0" passes 0.
 */
const instanceIn = (word?: string) => (word === undefined ? undefined : byteIn(word))

function byteIn(word: string): number {
  // Hex, so "64" is 100. The pattern is needed because parseInt alone would read "6x" as 6, and it
  // also keeps the value within 0 to 255.
  if (/^[\da-f]{1,2}$/i.test(word)) return Number.parseInt(word, 16)
  throw new Error(`${word} is no byte in hex digits`)
}

function number(word = ''): number {
  // Whole decimal numbers from 0 up. "-1", "1.5" and "0x10" are turned down, and so is a missing
  // word, which the error calls "Nothing".
  if (/^\d+$/.test(word)) return Number(word)
  throw new Error(`${word || 'Nothing'} is no number`)
}

/** Of the messages of the simulated devices, and of what else a panel may send. */
const names = new Map([
  ...Object.entries(config.DGN.command).map(([name, id]): [number, string] => [(Number(id) >> 8) & 0x1ffff, name]),
  ...Object.entries(DGN).map(([name, dgn]): [number, string] => [dgn, name]),
])

/** "81 1FEDA 01 FF C8 FC FF 05 F4 FF DC_DIMMER_STATUS_3", after the address of the sender. */
const named = (frame: Frame) => `${hex(frame.source)} ${readable(frame)} ${names.get(frame.dgn) ?? ''}`
