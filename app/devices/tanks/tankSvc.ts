import { AquaGo } from '../../../classes/Heaters/AquaGo'
import { Sondrel } from '../../../classes/Tanks/Sondrel'
import type { Tank, TankRecord } from '../../../classes/Tanks/Tank'
import { TankEntry, type TankSensor } from '../../../classes/Tanks/TankEntry'
import { countAt } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import type { Circuit, ConfigRecord } from '../../../common/circuit'
import { recordsIn, registry } from '../../../common/records'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import { holds } from '../../state/conditions'
import { tanksAt } from './instances'
import { type Dumps, noDumps, tankDumps } from './tankDumps'
import { tankTexts } from './tankTexts'
import { addTankWarnings, warnOfLevel } from './tankWarnings'

const operations = [tankDumps, tankTexts] as const

export interface TankSvc extends Joined<typeof operations> {}

/** A sensor that has no reading says so with all ones, and one less if it has a fault. */
const [NO_DATA, FAULT] = [0xff, 0xfe]

/** Tanks that may have two sensors, each a tank of its own in the configuration. */
const pairs: Record<string, [string, string]> = { black: ['bc1', 'bc2'], b2: ['b2c1', 'b2c2'] }

class CoachState {
  /** The coach has an AquaGo water heater. */
  aquaGo = false
  aquaGoNoAntiFreeze = false
  aquaGoHeater: AquaGo | undefined
  /** By name, "fresh". */
  tanks: Record<string, TankEntry | Sondrel> = {}
  /** The home screen shows tanks, upright or lying. */
  tanksExist = false
  direction: 'vertical' | 'horizontal' = 'vertical'
  tankSensor: TankSensor = 'pads'
  /** The buttons beside the tanks on the home screen. */
  tankManagement: Record<string, Circuit> = registry()
  /** The dump valves. */
  dumps: Dumps = noDumps()
}

/** The tanks with their valves, and the AquaGo water heater. */
export class TankSvc extends serviceWith(CoachState) {
  // The tanks

  /** Builds the tanks of a configuration. */
  processTanks(section: ConfigRecord | undefined): void {
    if (!section) return
    if (section.direction) this.direction = section.direction === 'horizontal' ? 'horizontal' : 'vertical'
    this.tanksExist = true
    this.tanks = {}
    for (const [name, record] of Object.entries(recordsIn(section as Record<string, TankRecord>))) {
      this.#addTank(name, record)
    }
    addTankWarnings(this.services, Object.keys(this.tanks))
    this.displayCustomTankLevel()
  }

  #addTank(name: string, record: TankRecord): void {
    const { SocketSvc, coachTimers } = this.services
    if (!/^sondrel$/i.test(record.type ?? '')) {
      this.tanks[name] = new TankEntry(name, record, this, SocketSvc, coachTimers)
      return
    }
    this.tanks[name] = new Sondrel(name, record, SocketSvc, coachTimers)
    const sensors = recordsIn(record.dualSensors as Record<string, TankRecord>)
    const pair = pairs[name] ?? []
    if (!pair.every(sensor => sensors[sensor])) return
    for (const sensor of pair) this.tanks[sensor] = new Sondrel(sensor, sensors[sensor], SocketSvc, coachTimers)
  }

  /** Byte 1 is the level, of which the tank has as many as byte 2 says. */
  TANK_STATUS(data: CanData): void {
    const [instance, level, resolution] = data
    if (resolution === 0) return
    const percent = Math.round((100 * level) / resolution)
    for (const tank of tanksAt(this.tanks, instance)) {
      if (tank instanceof Sondrel) tank.sondrelStatus(data)
      else if (level !== NO_DATA) tank.setWater(level === FAULT ? FAULT : percent)
      if (level < FAULT && tank.isKnown) warnOfLevel(this.services, tank)
    }
  }

  /** Fuel sensors count from 10 on. */
  XLR_STATUS(data: CanData): void {
    const count = countAt(data, 1)
    if (count === undefined) return
    const level = count - 10
    for (const tank of Object.values(this.tanks)) {
      const isMeant = tank instanceof TankEntry && tank.key.includes('xlr') && tank.instance === data[0]
      if (isMeant) tank.setWater(level > 140 ? 0 : Math.min(level, 100))
    }
  }

  DIESEL_STATUS([, level]: CanData): void {
    const { diesel } = this.tanks
    if (!(diesel instanceof TankEntry) || level === NO_DATA) return
    diesel.setWater(level === FAULT ? FAULT : Math.min(Math.trunc(level * 0.4), 100))
  }

  SONDREL_SENSOR_STATUS(data: CanData): void {
    for (const sensor of this.#sondrelsAt(data[0])) sensor.sondrelSensorDebug(data)
  }

  SONDREL_SIGNAL_STRENGTH(data: CanData): void {
    for (const sensor of this.#sondrelsAt(data[0])) sensor.sondrelSignalStrength(data)
  }

  #sondrelsAt(instance: number): Sondrel[] {
    return tanksAt(this.tanks, instance).filter(tank => tank instanceof Sondrel)
  }

  /** Shows the custom levels of the tanks that have one. */
  displayCustomTankLevel(): void {
    for (const tank of Object.values(this.tanks)) tank.useCustomLevel()
  }

  /** Whether a tank may be shown, by its name. */
  checkTankDisable(tank: string): boolean {
    return !holds(this.services, tank, this.tanks[tank]?.disable)
  }

  /** Whether the coach has a tank of its configuration, which an option may take away. */
  isThere({ key, present }: Tank): boolean {
    return present && this.checkTankDisable(key)
  }

  // What heats the water

  /** The water heater has spoken lately, for the expressions of configurations. */
  get aquaGoActiveLight(): boolean {
    return this.aquaGoHeater?.isHeard === true
  }

  get aquaGoError(): boolean {
    return (this.aquaGoHeater?.errorText ?? 'None') !== 'None'
  }

  /** Whether the burner of the hydronic heater has a key. */
  showDiesel(): boolean {
    const { RootState, dgnSvc } = this.services
    const { diesel } = RootState.circuits
    return dgnSvc.checkCircuit('diesel') && (dgnSvc.checkCircuit('tankPump') || Boolean(diesel?.noTankPump))
  }

  populateAquaGo(): void {
    const { SocketSvc, coachTimers, hvacSvc } = this.services
    this.aquaGoHeater = new AquaGo(hvacSvc, SocketSvc, coachTimers)
  }
}

addOperations(TankSvc, operations)
