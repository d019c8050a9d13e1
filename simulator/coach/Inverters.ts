/*
 * Turns the inverters that acPower holds into rows of status bytes, and writes commands from the
 * bus back into those same objects. Nothing is copied, so the next status already shows what a
 * command changed. The constructor fits the set of messages to the configured make, and whether
 * one or two AC lines are told of depends on the configuration too.
 */
import { fromText, readU16, twoBytes } from '../bytes'
import { acLine } from './AcPower'
import { Answers } from './Answers'
import type { Coach } from './Coach'
import { DGN } from './DGN'
import type { Family, Message } from './Family'
import { type InverterCharger, MOST } from './InverterCharger'
import { inverterMakes } from './inverterMakes'
import { inPackets } from './longMessages'
import { fromAmperes, fromVolts, NONE } from './units'

/** These bits in the number of an inverter stand for its outlets, and for its second line. */
const OUTLETS = 0x40
/**
 * Both bits are joined to the instance by OR, so an instance has to stay below 16: number 1
 * becomes 0x11 for its second line, 0x41 for its outlets and 0x51 for the second line of those.
 */
const SECOND_LINE = 0x10

/** What the inverters and their chargers say, and what they are told. */
export class Inverters implements Family {
  readonly address = 0x42
  readonly #inverters: InverterCharger[]
  readonly #lines: number[]
  /** What the chargers measure on a line without power. */
  readonly #idleVolts: number
  /**
   * Has to stand before the messages, since fields are set in order and that array takes this
   * object itself, not a function that reads it later.
   */
  readonly #askedRates = new Answers(DGN.CHARGER_CONFIGURATION_STATUS_2)

  readonly messages: Message[] = [
    { dgn: DGN.CHARGER_AC_STATUS_1, every: 0.5, data: () => this.#inputs() },
    { dgn: DGN.INVERTER_AC_STATUS_1, every: 0.5, data: () => this.#outputs() },
    { dgn: DGN.INVERTER_DC_STATUS, every: 1, data: () => this.#each(inverter => this.#battery(inverter)) },
    { dgn: DGN.INVERTER_STATUS, every: 5, onChange: true, data: () => this.#each(({ state }) => [state]) },
    { dgn: DGN.CHARGER_STATUS, every: 5, onChange: true, data: () => this.#chargers() },
    { dgn: DGN.CHARGER_CONFIGURATION_STATUS_2, every: 60, onChange: true, data: () => this.#chargeRates() },
    this.#askedRates,
    {
      dgn: DGN.CHARGER_CONFIGURATION_STATUS,
      every: 60,
      onChange: true,
      // With the instance in front, the type is byte 3 and the ampere-hours are bytes 4 and 5; the
      // command has its type in byte 6 instead.
      data: () => this.#each(({ batteryType, ampereHours }) => [NONE, NONE, batteryType, ...twoBytes(ampereHours)]),
    },
    {
      dgn: DGN.CHARGER_ACFAULT_CONFIGURATION_STATUS_1,
      every: 60,
      onChange: true,
      data: () => this.#each(({ dropOutVolts }) => [NONE, dropOutVolts]),
    },
    {
      dgn: DGN.INVERTER_CONFIGURATION_STATUS_1,
      every: 60,
      onChange: true,
      // The cut-out goes out in tenths of a volt: 10.5 V becomes 105.
      data: () => this.#each(({ searchWatts, cutOut }) => [...twoBytes(searchWatts), 0, 0, ...twoBytes(cutOut * 10)]),
    },
  ]

  readonly commands: Family['commands'] = {
    [DGN.INVERTER_COMMAND]: ([instance, enable]) => {
      // Only the low two bits count: 0 turns off, 1 turns on, and 2 or 3 leave the inverter as it
      // is.
      if ((enable & 3) > 1) return
      this.#change(instance, { inverts: (enable & 3) === 1 }, `inverter ${enable & 3 ? 'on' : 'off'}`)
    },
    [DGN.CHARGER_COMMAND]: ([instance, command]) => {
      if (command <= 2) this.#change(instance, { charger: command }, `charger ${['off', 'on', 'equalizes'][command]}`)
    },
    [DGN.CHARGER_CONFIGURATION_COMMAND_2]: ([instance, rate, , limit]) => {
      // Rates are in half percents, so 180 is 90%. One above 200 is passed over, but the limit
      // beside it is still taken.
      if (rate <= 200) this.#change(instance, { chargeRate: rate }, `charge rate ${rate / 2}%`)
      if (limit !== NONE) this.#change(instance, { shoreLimit: limit }, `inverter takes up to ${limit} A`)
      // Comes after both changes so that the answer holds the new values; it is given even if
      // nothing changed.
      this.#askedRates.give(...this.#chargeRates())
    },
    [DGN.CHARGER_CONFIGURATION_COMMAND]: data => {
      const [ampereHours, batteryType] = [readU16(data, 4), data[6]]
      this.#change(data[0], { ampereHours, batteryType }, `charger for ${ampereHours} Ah, battery type ${batteryType}`)
    },
    [DGN.CHARGER_ACFAULT_CONFIGURATION_COMMAND_1]: ([instance, , volts]) =>
      this.#change(instance, { dropOutVolts: volts }, `charger takes power from ${volts} V on`),
    [DGN.INVERTER_CONFIGURATION_COMMAND_1]: data => {
      const [searchWatts, cutOut] = [readU16(data, 1), readU16(data, 5) / 10]
      this.#change(data[0], { searchWatts, cutOut }, `inverter looks for ${searchWatts} W, and stops at ${cutOut} V`)
    },
  }

  constructor(readonly coach: Coach) {
    const { acPower, configuration } = coach
    const { power } = configuration
    // The configuration may hold one type or a list of them; of a list, the first decides the make
    // for all.
    const [type] = [power.acPower.inverter.type].flat()
    // A type without an entry gets these defaults: no idle voltage, the common fault report and no
    // messages of its own.
    const { product, startsOff, idleVolts = 0, report = DGN.POWER_STATUS_REPORT, own = [] } = inverterMakes[type] ?? {}
    this.#inverters = acPower.inverters
    this.#idleVolts = idleVolts
    // A Victron Cerbo tells of both lines.
    this.#lines = 'cerbo' in power ? [0, SECOND_LINE] : [0]
    if (startsOff) for (const inverter of this.#inverters) inverter.inverts = false

    // Here the instance sits in the upper half of its byte, 2 as 0x20, which is why this doesn't
    // go through #each.
    const faults = () => this.#inverters.map(({ instance, fault }) => [instance << 4, NONE, NONE, fault])
    this.messages.push({ dgn: report, every: 5, onChange: true, data: faults })
    for (const [dgn, dataOf] of own) {
      this.messages.push({ dgn, every: 10, data: () => this.#inverters.map(({ instance }) => dataOf(instance)) })
    }
    if (product) this.messages.push({ dgn: DGN.PRODUCT_TEXT, every: 30, data: () => inPackets(fromText(product)) })
  }

  /**
   * An unknown instance changes nothing and tells nothing. The instance is added to what is told
   * only if there are several inverters, as in "inverter on (2)".
   */
  #change(instance: number, change: Partial<InverterCharger>, told: string): void {
    const inverter = this.#inverters.find(inverter => inverter.instance === instance)
    if (!inverter) return
    Object.assign(inverter, change)
    this.coach.tell(`${told}${this.#inverters.length > 1 ? ` (${instance})` : ''}`)
  }

  #each(dataOf: (inverter: InverterCharger) => number[]): number[][] {
    return this.#inverters.map(inverter => [inverter.instance, ...dataOf(inverter)])
  }

  #inputs(): number[][] {
    // Zero volts count as no power, and then the idle voltage of the make takes their place.
    const volts = this.coach.acPower.volts || this.#idleVolts
    return this.#inverters.flatMap(({ instance, input }) => this.#eachLine(instance, volts, input))
  }

  #outputs(): number[][] {
    return this.#inverters.flatMap(({ instance, outlets }) =>
      this.#eachLine(instance | OUTLETS, outlets ? 120 : 0, outlets),
    )
  }

  #eachLine(number: number, volts: number, amperes: number): number[][] {
    // The current is split evenly: 30 A on two lines is told as 15 A on each.
    return this.#lines.map(line => [number | line, ...acLine(volts, amperes / this.#lines.length)])
  }

  /** Volts and amperes of the house battery. Those that the inverter takes count from 0 up. */
  #battery({ inverting, charging }: InverterCharger): number[] {
    return [...fromVolts(this.coach.batteries.volts), ...fromAmperes(inverting - charging)]
  }

  #chargers(): number[][] {
    // With a regulator, the empty list means that no charger has a row.
    return this.coach.batteries.hasRegulator ? [] : this.#each(inverter => this.#charger(inverter))
  }

  /** Volts, amperes, percent of what it can give, and what it does. */
  #charger({ charging, stage }: InverterCharger): number[] {
    const amperes = Math.max(0, Math.round(charging))
    const volts = fromVolts(this.coach.batteries.volts)
    // The share is in half percents, so a charger that gives MOST tells 200. It is reckoned from
    // whole amperes: 0.4 A counts as 0.
    return [...volts, ...fromAmperes(amperes), Math.round((200 * amperes) / MOST), stage.state]
  }

  #chargeRates(): number[][] {
    return this.#each(({ chargeRate, shoreLimit = NONE }) => [chargeRate, NONE, shoreLimit])
  }
}
