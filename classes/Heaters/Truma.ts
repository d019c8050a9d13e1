import { bits, countAt, twoBytes, u16 } from '../../common/bytes'
import type { Choices } from '../../common/Choices'
import type { Bus, CanData, CommandList } from '../../common/can'
import type { Condition } from '../../common/circuit'
import type { Units } from '../../common/HvacUtilities'
import type { Timer, Timers } from '../../common/timers'
import { Utilities } from '../../common/Utilities'
import type { Instance } from '../Hvac/HvacZone'

/** What the heater consists of, each with a state of its own. */
export type TrumaPart = 'airHeater' | 'waterHeater' | 'energyMode'

interface Command {
  condition?: Condition
  messages?: CommandList
}

/** What a configuration says of a part: its commands, of which a touch sends the first whose condition holds. */
interface PartSettings {
  displayName?: string
  commands?: Record<string, Command>
}

/** What a configuration says of the heater. */
export interface TrumaZone extends Partial<Record<TrumaPart, PartSettings>> {
  /** The number of its thermostat. */
  zone?: Instance
  display?: string
  img?: string
  /** The last one whose condition holds is shown; whether the heater takes commands then is up to it. */
  messages?: { conditional?: Condition; text: string; ableToSendCan?: boolean }[]
}

const operatingModes = ['OFF', 'COMBUSTION', 'ELECTRIC', 'UNKNOWN', 'AUTO']
/** Gas, electricity in two stages, and both. */
const energyModes: Record<number, string> = {
  1: 'GAS',
  2: 'EL1',
  3: 'MIX1',
  4: 'MIX1',
  18: 'EL2',
  19: 'MIX2',
  20: 'MIX2',
}

const HEATS = 0xf2
/** In ms: after that it counts as gone. */
const LONGEST_SILENCE = 35_000
/** 0 °C on the bus, which counts 32ths of a degree. */
const FREEZING = 273 * 32

/** By the set point of the water: 60 °C and 40 °C. */
const waterModes: Record<number, string> = { [FREEZING + 60 * 32]: 'HOT', [FREEZING + 40 * 32]: 'ECO' }

/** The set points in each unit. Below the lowest the heater is off. */
const scales = {
  Fahrenheit: {
    lowest: 40,
    highest: 86,
    step: 1,
    // Every whole degree comes back as the one that was written.
    read: (count: number) => Math.trunc((9 * (count - 8670)) / 160 + 29),
    write: (degrees: number) => Math.trunc(((degrees - 32) * 160) / 9) + FREEZING,
  },
  Celsius: {
    lowest: 4.5,
    highest: 30,
    step: 0.5,
    read: (count: number) => Utilities.roundHalf((count - FREEZING) / 32),
    write: (degrees: number) => degrees * 32 + FREEZING,
  },
}

/** What the heater needs of the panel. */
interface Means {
  bus: Bus
  canHandler(commands: CommandList): void
  /** Whether a condition that names the fields of the heater holds. */
  holds(condition: Condition | undefined, heater: Truma): boolean
  timers: Timers
  choices: Choices
}

/**
 * A combi heater, for air and water. The configuration says what its keys send and when.
 *
 * Its conditions name the fields below, "faultFlags.responseError && !manualMode".
 */
export class Truma {
  readonly zone: number
  readonly display: string
  readonly image: string | undefined
  readonly airHeater
  readonly waterHeater
  readonly energyMode
  readonly possibleMessages

  operatingMode = ''
  frostControl = false
  voltStatus = false
  window = false
  /** Somebody uses its own control panel. */
  manualMode = false
  faultFlags: Partial<Record<'futureError1' | 'futureError2' | 'responseError' | 'combineError', boolean>> = {}
  currentMessage = 'Loading'
  ableToSendCan = true
  /** The set point as the bus has it, once it is known. */
  readonly #onBus: { setPoint?: number } = {}
  readonly #means: Means
  readonly #silence: Timer

  constructor(
    { zone, display = 'Truma', img, messages = [], airHeater, waterHeater, energyMode }: TrumaZone,
    readonly units: Units,
    means: Means,
  ) {
    this.#means = means
    this.#silence = means.timers.create()
    this.zone = Number(zone) || 200
    this.display = display
    this.image = img
    this.possibleMessages = messages
    this.airHeater = partOf(airHeater, 'Air Heater', 'OFF')
    this.waterHeater = partOf(waterHeater, 'Water Heater', 'OFF')
    this.energyMode = partOf(energyMode, 'Energy Mode', '')
  }

  get setPoint(): number | 'OFF' | '--' {
    const count = this.#onBus.setPoint
    if (count === undefined) return '--'
    const { lowest, read } = scales[this.units.tempUnits]
    const degrees = read(count)
    return degrees < lowest ? 'OFF' : degrees
  }

  /** Whether a part heats. The energy is none that does. */
  isOn(part: TrumaPart): boolean {
    return part !== 'energyMode' && this[part].stateDisplay !== 'OFF'
  }

  waterHeaterStatus(data: CanData): void {
    this.operatingMode = operatingModes[data[1]] ?? ''
    this.waterHeater.stateDisplay = waterModes[u16(data, 2)] ?? 'OFF'
    this.energyMode.stateDisplay = energyModes[data[7]] ?? ''
    this.#readFaults(data[5])
    this.#determineMessage()
    this.#means.bus.awaitSilence(this.#silence, LONGEST_SILENCE, () => {
      this.currentMessage = `No communication from the ${this.display} detected.`
    })
  }

  thermostatStatus(data: CanData): void {
    this.#means.choices.report(this.#onBus, { setPoint: countAt(data, 3) })
    this.airHeater.stateDisplay = data[1] === HEATS ? 'ON' : 'OFF'
  }

  processTouchEvent(part: TrumaPart): void {
    if (!this.ableToSendCan) return
    const commands = Object.values(this[part].commands)
    this.#send(commands.find(({ condition }) => this.#means.holds(condition, this)))
  }

  setPointUp(): void {
    if (this.setPoint === 'OFF' && this.ableToSendCan) this.#send(this.airHeater.commands.on)
    else this.#step(1)
  }

  setPointDown(): void {
    this.#step(-1)
  }

  #step(way: 1 | -1): void {
    const { lowest, highest, step, write } = scales[this.units.tempUnits]
    const setPoint = Number(this.setPoint) + way * step
    if (!this.ableToSendCan || !(setPoint >= lowest && setPoint <= highest)) return
    const count = write(setPoint)
    this.#means.choices.choose(this.#onBus, { setPoint: count })
    this.#means.bus.sendCAN(['0x19FEF900', this.zone, HEATS, 0xff, ...twoBytes(count), 0xff, 0xff, 0xff])
  }

  #send(command: Command | undefined): void {
    if (command?.messages) this.#means.canHandler(command.messages)
  }

  #readFaults(flags: number): void {
    const isSet = (bit: number) => bits(flags, bit, 1) === 1
    this.frostControl = isSet(0)
    this.voltStatus = isSet(1)
    this.window = isSet(2)
    this.manualMode = isSet(3)
    this.faultFlags = {
      futureError1: isSet(4),
      futureError2: isSet(5),
      responseError: isSet(6),
      combineError: isSet(7),
    }
  }

  #determineMessage(): void {
    const message = this.possibleMessages.findLast(({ conditional }) => this.#means.holds(conditional, this))
    this.currentMessage = message?.text ?? 'Ready'
    this.ableToSendCan = message ? Boolean(message.ableToSendCan) : true
  }
}

function partOf({ displayName, commands = {} }: PartSettings = {}, name: string, stateDisplay: string) {
  return { displayName: displayName ?? name, stateDisplay, commands }
}
