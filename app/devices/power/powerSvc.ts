import type { ACLoadClass } from '../../../classes/Power/ACLoadClass'
import { Inverter } from '../../../classes/Power/Inverter'
import type { AgsButton, Power } from '../../../classes/Power/Power'
import type { PowerMeans } from '../../../classes/Power/PowerMeans'
import type { TransferSwitch } from '../../../classes/Power/TransferSwitch'
import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import { registry } from '../../../common/records'
import { Touches } from '../../../common/Touches'
import { addOperations, type Joined, Service } from '../../core/Service'
import type { Services } from '../../services'
import { automaticStart } from './automaticStart'
import { type Cerbo, cerbo } from './cerbo'
import { controllerSettings } from './controllerSettings'
import { energyManagement } from './energyManagement'
import { generator, START_QUESTION } from './generator'
import { inverters } from './inverters'
import { batterySystems } from './makes'
import { powerDevices } from './powerDevices'
import { powerOptions } from './powerOptions'
import { powerQueries } from './powerQueries'
import { transferSwitches } from './transferSwitches'

/** What any make of solar charger offers. */
interface SolarCharger {
  getSourceAddress(): number | undefined
  setFirmwareRevision(revision: number): void
  readDiagnosticInfo(data: CanData): void
  getChargerColor(): void
}

const operations = [
  automaticStart,
  cerbo,
  controllerSettings,
  energyManagement,
  generator,
  inverters,
  powerDevices,
  powerOptions,
  powerQueries,
  transferSwitches,
] as const
type BatterySystems = {
  [System in keyof typeof batterySystems]: { house?: InstanceType<(typeof batterySystems)[System]> }
}
export interface PowerSvc extends Joined<typeof operations>, BatterySystems {}

/**
 * Everything electrical.
 *
 * Expressions and variables of configurations read it by path, "powerSvc.inverter.status", so the names are theirs as well.
 */
export class PowerSvc extends Service {
  /** The power block of the configuration, with what the coach has told since. */
  power: Power = {}
  /** Where the readings of the AC lines come from: "inverter" or "both". */
  readingsFrom = 'both'
  /** The keys of the automatic start that the configuration adds, by name. */
  agsButtons: Record<string, AgsButton> = registry()
  readonly touches = new Touches(this.services.coachTimers)

  /** The inverter with its charger. */
  inverter = new Inverter(this.means)
  /** Its make, and that of the transfer switch, as they were named last. */
  currentInverter = ''
  currentTransferSwitch = ''
  transferSwitch: TransferSwitch | undefined
  /** The lines that it reports, by instance. */
  atsStat1: Record<string, Circuit> = {}
  /** Each runs out when the source, or the generator that feeds the coach, has fallen silent. */
  readonly shoreTimer = this.services.coachTimers.create()
  readonly generatorSilence = this.services.coachTimers.create()
  /** The Onan generator, if it is one. */
  onan: object | undefined
  /** The Calmetra battery monitors. */
  calmetra: { house?: { isDalwynCharge?: boolean } } = {}
  /** The solar chargers, by instance. */
  solarChargers: (SolarCharger | undefined)[] = []
  /** Those of the solar chargers that are made by FSI, by instance. */
  fsiChargers: (SolarCharger | undefined)[] = []
  /** The solar charger on view; an empty record without one. */
  currentSolarCharger: Partial<SolarCharger> = {}
  hasSolarChargers = false
  hasJaboniChargers = false
  hasFSIChargers = false
  goPower = false
  /** The Raza regulator; an empty record without one. */
  raza: { tempUnits?: string } = {}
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
  /** The warning that an action needs the local link is open. */
  remoteConfirm = false
  /** The owner is told how to make the engine ready for its automatic start. */
  aesNotice = false

  inverterPowerButton = false
  /** The energy management sheds nothing. */
  emsOverride = false
  /** The loads that may be shed. */
  emsLoads: ACLoadClass[] = []
  /** The buttons of the AC side. */
  acUtils: Record<string, Circuit> = registry()
  /** The buttons of the DC side. */
  dcUtils: Record<string, Circuit> = registry()
  powerMessage: string | undefined

  constructor(services: Services) {
    super(services)
    for (const system of Object.keys(batterySystems)) Object.assign(this, { [system]: {} })
  }

  /** The names of those that are on view. */
  get cerboDevices(): string[] {
    return Object.entries(this.cerbo).flatMap(([name, { hide }]) => (hide ? [] : name))
  }

  /** What the devices take of the panel. */
  get means(): PowerMeans {
    const { SocketSvc, coachTimers, dgnSvc, hvacSvc, messageCenterSvc } = this.services
    return {
      sendCAN: command => SocketSvc.sendCAN(command),
      canHandler: commands => dgnSvc.canHandler(commands),
      messageCenter: messageCenterSvc,
      units: hvacSvc,
      timers: coachTimers,
      awaitSilence: (timer, ms, action) => SocketSvc.awaitSilence(timer, ms, action),
      touches: this.touches,
    }
  }

  /** All of it goes: what options and variables had built comes back with their next reports. */
  override forgetCoach(): void {
    Object.assign(this, new PowerSvc(this.services))
  }
}

addOperations(PowerSvc, operations)
