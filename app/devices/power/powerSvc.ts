import type { ACLoadClass } from '../../../classes/Power/ACLoadClass'
import type { Battery } from '../../../classes/Power/Battery'
import type { ChassisBridge } from '../../../classes/Power/ChassisBridge'
import { fsiSolarController } from '../../../classes/Power/fsiSolarController'
import { GoPowerController } from '../../../classes/Power/GoPowerController'
import { Inverter } from '../../../classes/Power/Inverter'
import { JaboniSolarController } from '../../../classes/Power/JaboniSolarController'
import type { Lithionics } from '../../../classes/Power/Lithionics'
import type { OnanGenerator } from '../../../classes/Power/OnanGenerator'
import type { AgsButton, Power } from '../../../classes/Power/Power'
import type { PowerMeans } from '../../../classes/Power/PowerMeans'
import type { Raza } from '../../../classes/Power/Raza'
import type { SolarController } from '../../../classes/Power/SolarController'
import type { TransferSwitch } from '../../../classes/Power/TransferSwitch'
import type { Wakespeed } from '../../../classes/Power/Wakespeed'
import type { Circuit } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import { agsSettings } from './agsSettings'
import { automaticStart } from './automaticStart'
import { batteries } from './batteries'
import { type Cerbo, cerbo } from './cerbo'
import { chassisBridge } from './chassisBridge'
import { controllerSettings } from './controllerSettings'
import { energyManagement } from './energyManagement'
import { factorySettings } from './factorySettings'
import { generator, START_QUESTION } from './generator'
import { inverters } from './inverters'
import { lithionics } from './lithionics'
import { batterySystems } from './makes'
import { onan } from './onan'
import { powerDevices } from './powerDevices'
import { powerOptions } from './powerOptions'
import { powerQueries } from './powerQueries'
import { regulators } from './regulators'
import { shoreBreaker } from './shoreBreaker'
import { solar } from './solar'
import { transferSwitches } from './transferSwitches'

const operations = [
  agsSettings,
  automaticStart,
  batteries,
  cerbo,
  chassisBridge,
  controllerSettings,
  energyManagement,
  factorySettings,
  generator,
  inverters,
  lithionics,
  onan,
  powerDevices,
  powerOptions,
  powerQueries,
  regulators,
  shoreBreaker,
  solar,
  transferSwitches,
] as const
type BatterySystems = {
  [System in keyof typeof batterySystems]: { house?: InstanceType<(typeof batterySystems)[System]> }
}
export interface PowerSvc extends Joined<typeof operations>, BatterySystems {}

class CoachState {
  /** The power block of the configuration, with what the coach has told since. */
  power: Power = {}
  /** Where the readings of the AC lines come from: "inverter" or "both". */
  readingsFrom = 'both'
  /** The keys of the automatic start that the configuration adds, by name. */
  agsButtons: Record<string, AgsButton> = registry()
  /** The make of the inverter, as it was named last. */
  currentInverter = ''
  transferSwitch: TransferSwitch | undefined
  /** The make of the transfer switch, as it was named last. */
  currentTransferSwitch = ''
  /** The lines that the transfer switch reports, by instance. */
  atsStat1: Record<string, Circuit> = {}
  /** The Onan generator, if it is one. */
  onan: OnanGenerator | undefined
  /** The house and the chassis battery, or one for each type that the configuration names. */
  batteries: Record<string, Battery | undefined> = registry()
  /** The battery systems of Lithionics: "bms", "bms2" ... */
  lithionics: Record<string, Lithionics> = {}
  /** The Lithionics system on view. */
  currentLithionicsBMS = 'bms'
  /** Repeats on the bus what the chassis tells. */
  chassisBridge: ChassisBridge | undefined
  /** The solar chargers by their numbers, which begin at 1. */
  solarChargers: (SolarController | undefined)[] = []
  /** The solar charger on view. */
  currentSolarCharger: SolarController | undefined
  /** By the numbers of the chargers: a DC source of type "solarPanel" tells what the panels of that one give. */
  solarDcSource: Record<string, Circuit> = {}
  /** The regulator of the alternator, if there is one. */
  wakespeed: { ws500?: Wakespeed } = {}
  raza: Raza | undefined
  /** The devices behind a Victron Cerbo: "solar", "inverter", "bms" ... */
  cerbo: Cerbo = {}
  /** The makes of the solar chargers in their order, as an option of the coach says. */
  solarControlArray: string[] | undefined
  hideGoPower = false

  /** The generator start confirmation is open. */
  genStartRequested = false
  /** What the generator start confirmation asks. */
  genConfirmationMessage = START_QUESTION
  /** An indicator of the coach reports a fault of the generator. */
  genFaultStatus = false
  /** An indicator of the coach reports a fault of the inverter. */
  inverterFaultStatus = false
  /** Of the generator's page, which turns red with a fault. */
  genBackgroundColor = 'rgba(0,0,0,.4)'
  /** The generator feeds the coach. */
  generatorInput = false
  /** What the generator does, as it said last. */
  generatorStatus: number | undefined
  /** The warning that an action needs the local link is open. */
  remoteConfirm = false
  /** The owner is told how to make the engine ready for its automatic start. */
  aesNotice = false
  /** The owner is asked whether the climate may start the generator. */
  hvacLoadWarning = false
  /** Another circuit or variable of the coach says that the automatic start is on: its own setting doesn't count. */
  agsStateControlledByOtherCv = false

  inverterPowerButton = false
  /** The energy management sheds nothing. */
  emsOverride = false
  /** The loads that may be shed. */
  emsLoads: ACLoadClass[] = []
  /** The buttons of the AC side. */
  acUtils: Record<string, Circuit> = registry()
  /** The buttons of the DC side. */
  dcUtils: Record<string, Circuit> = registry()

  constructor() {
    for (const system of Object.keys(batterySystems)) Object.assign(this, { [system]: {} })
  }
}

/**
 * Everything electrical.
 *
 * Expressions and variables of configurations read it by path, "powerSvc.inverter.status", so the names are theirs as well.
 */
export class PowerSvc extends serviceWith(CoachState) {
  /** The inverter with its charger. */
  inverter = new Inverter(this.means)
  /** Runs out when the transfer switch has fallen silent. */
  readonly shoreTimer = this.services.coachTimers.create()
  /** Runs out when the lines of the generator have fallen silent while it feeds the coach. */
  readonly generatorSilence = this.services.coachTimers.create()
  /**
   * Of how many packs the coach's battery is built, by the battery system.
   *
   * It outlives a configuration: through the relay server the coach is asked for it only once.
   */
  readonly batteryCounts: Record<string, { batteryCount: number }> = registry()

  /** The names of those that are on view. */
  get cerboDevices(): string[] {
    return Object.entries(this.cerbo).flatMap(([name, { hide }]) => (hide ? [] : name))
  }

  get lithionicsDevices(): string[] {
    return Object.keys(this.lithionics).filter(name => !this.lithionics[name].hide)
  }

  get hasSolarChargers(): boolean {
    return this.solarChargers.some(Boolean)
  }

  /** There are several solar chargers to choose from. */
  get solarChargerButtons(): boolean {
    return this.solarChargers.filter(Boolean).length > 1
  }

  get goPower(): boolean {
    return this.solarChargers.some(charger => charger instanceof GoPowerController)
  }

  get hasJaboniChargers(): boolean {
    return this.solarChargers.some(charger => charger instanceof JaboniSolarController)
  }

  get hasFSIChargers(): boolean {
    return this.solarChargers.some(charger => charger instanceof fsiSolarController)
  }

  /** Those of makes that have no page of their own: they share one, and a widget. */
  get plainSolarChargers(): SolarController[] {
    const withPage = [GoPowerController, fsiSolarController]
    return this.solarChargers
      .filter(charger => charger !== undefined)
      .filter(charger => !withPage.some(Make => charger instanceof Make))
  }

  /** All solar chargers, if the first of them is made by FSi. */
  get fsiChargers(): (SolarController | undefined)[] {
    return this.solarChargers[1] instanceof fsiSolarController ? this.solarChargers : []
  }

  /** What the devices take of the panel. */
  get means(): PowerMeans {
    const { SocketSvc, coachTimers, dgnSvc, hvacSvc, messageCenterSvc, socketCanSvc } = this.services
    return {
      sendCAN(command) {
        // What a device has said before is no reason to ask it anew.
        if (!socketCanSvc.isReadingAgain) SocketSvc.sendCAN(command)
      },
      canHandler: commands => dgnSvc.canHandler(commands),
      messageCenter: messageCenterSvc,
      units: hvacSvc,
      timers: coachTimers,
      awaitSilence: (timer, ms, action) => SocketSvc.awaitSilence(timer, ms, action),
      choices: this.services.choices,
      isChargerACValid: () => this.isChargerACValid(),
    }
  }

  /** Whether the ignition is on, for the expressions that ask for it here. */
  get ignitionSwitchStatus(): boolean {
    return this.services.RootState.ignitionSwitchStatus
  }

  override forgetCoach(): void {
    super.forgetCoach()
    this.inverter = new Inverter(this.means)
  }
}

addOperations(PowerSvc, operations)
