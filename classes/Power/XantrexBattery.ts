import { countAt } from '../../common/bytes'
import type { CanData } from '../../common/can'
import { HvacUtilities } from '../../common/HvacUtilities'
import { BatteryMonitor } from './BatteryMonitor'
import { duration, milliamperes, NONE, percentUp, signed, volts, warmth } from './dcSource'
import type { PowerMeans } from './PowerMeans'

interface Flow {
  Volts?: string
  /** Into the battery. */
  Current?: string
}

/** Several packs that report together. */
interface Cluster extends Flow {
  name: string
  SOC?: number | string
  timeRemain?: string
  timeText?: string
}

interface Pack extends Flow {
  name: string
  /** The number of its cluster. */
  Cluster: number
  SOC?: number | string
  /** In °F. */
  Temp?: number | string
  /** Undefined until it has told. */
  faulting?: boolean
}

/** The group of its messages in the message center. */
const FAULTS = 'xantrexBatteryFault'

/** The priority of what reports for a cluster. Other devices may measure the same battery. */
const CLUSTER = 120
const NO_DATA = 0xff

/** The packs of a Xantrex battery, by themselves and in clusters. */
export class XantrexBattery extends BatteryMonitor {
  /** The clusters, by their DC instances. */
  readonly batteryPacks: Record<number, Cluster> = {}
  /** The packs, by their numbers. */
  readonly batteries: Record<number, Pack> = {}
  /** How many packs the coach was built with. Those of higher numbers aren't its own. */
  batteryCount = 0
  /** How many of them have spoken. */
  batteryConnected = 0
  /** How many of them have a fault; undefined until the first has told. */
  faults: number | undefined

  constructor(means: PowerMeans) {
    super(means)
    means.messageCenter.addNotificationGroup(FAULTS, { groupTitle: 'Xantrex Batteries' })
  }

  /** Of the first cluster, which stands for the battery. */
  get stateOfCharge(): string | number {
    return this.batteryPacks[1]?.SOC ?? NONE
  }

  get isFault(): boolean {
    return Boolean(this.faults)
  }

  DC_SOURCE_STATUS_1(data: CanData): void {
    const cluster = this.#clusterOf(data)
    if (cluster) Object.assign(cluster, flowIn(data))
  }

  DC_SOURCE_STATUS_2(data: CanData): void {
    const cluster = this.#clusterOf(data)
    if (!cluster) return
    if (data[0] === 1) this.hearStateOfCharge()
    cluster.SOC = percentUp(data[4])
    cluster.timeRemain = duration(countAt(data, 5))
    cluster.timeText = data[7] === 1 ? 'Time Till Full' : 'Time Remaining'
  }

  BATTERY_STATUS_1(data: CanData): void {
    const pack = this.#packOf(data)
    if (pack) Object.assign(pack, flowIn(data))
    this.batteryConnected = Object.keys(this.batteries).length
  }

  BATTERY_STATUS_2(data: CanData): void {
    const pack = this.#packOf(data)
    if (!pack) return
    pack.SOC = percentUp(data[4])
    pack.Temp = warmth(data) === undefined ? NONE : HvacUtilities.hexToTemp(data[3], data[2], 'Fahrenheit')
  }

  BATTERY_STATUS_3(data: CanData): void {
    this.#packOf(data)
  }

  BATTERY_STATUS_4(data: CanData): void {
    this.#packOf(data)
  }

  BATTERY_STATUS_6(data: CanData): void {
    const pack = this.#packOf(data)
    if (pack?.Cluster !== data[1]) return
    pack.faulting = data.slice(2, 5).some(flags => flags !== 0 && flags !== NO_DATA)
    this.faults = Object.values(this.batteries).filter(({ faulting }) => faulting).length
    const { messageCenter } = this.means
    if (pack.faulting) messageCenter.raiseError(FAULTS, messageOf(data[0]))
    else messageCenter.releaseError(FAULTS, messageOf(data[0]))
  }

  /** Undefined with the first message of a cluster, which only makes it known. */
  #clusterOf([instance, priority]: CanData): Cluster | undefined {
    if (priority !== CLUSTER) return undefined
    const cluster = this.batteryPacks[instance]
    if (!cluster) this.batteryPacks[instance] = { name: `Cluster ${instance}` }
    return cluster
  }

  /** Undefined with the first message of a pack, which only makes it known, and for one that isn't the coach's own. */
  #packOf([number, cluster]: CanData): Pack | undefined {
    const pack = this.batteries[number]
    if (!pack && number <= this.batteryCount) this.#addPack(number, cluster)
    return pack
  }

  #addPack(number: number, cluster: number): void {
    this.batteries[number] = { name: `Pack ${number}`, Cluster: cluster }
    this.means.messageCenter.addNotification(FAULTS, messageOf(number), {
      level: 2,
      title: `Xantrex Pack ${number} Faulting`,
      message: `Xantrex Pack ${number} in Cluster ${cluster} is faulting`,
      remedy:
        'Check inside coach screen for battery details. Check the electrical page and then details under Overall Cluster.',
      messageCenterDisplay: false,
    })
  }
}

const messageOf = (pack: number) => `xantrexBat${pack}Fault`

const flowIn = (data: CanData): Flow => ({
  Volts: volts(data),
  Current: signed(-Math.floor(milliamperes(data) / 1000)),
})
