import type { ConfigRecord } from '../../../common/circuit'
import { isRecord } from '../../../common/records'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import type { Shade, ShadeLabels } from './Shade'
import { shadeCommands } from './shadeCommands'
import { shadeJogs } from './shadeJogs'
import { shadeStatus } from './shadeStatus'

const operations = [shadeCommands, shadeJogs, shadeStatus] as const

export interface ShadeSvc extends Joined<typeof operations> {}

const INTERLOCK = 'Park Brake and/or Ignition may be required for proper operation of shade.'

class CoachState {
  /** By name. The masters are among them under the name of their room, that of all rooms as "shadeMaster". */
  shades: Record<string, Shade> = {}
  /** The rooms in the order of their buttons; none before a configuration is loaded. */
  shadeButtons: string[] | undefined
  /** What must hold before a locked shade may move, and what the owner is told while it doesn't. */
  shadeObj: ConfigRecord | undefined
  shadeMessage = INTERLOCK
  /** Where the master that moves its shades by one command has sent them last. */
  previousDirection: 'up' | 'down' | undefined
}

/** The window shades: which there are, what they report, and how they move. */
export class ShadeSvc extends serviceWith(CoachState) {
  #room = ''

  /** The table without what it says of all shades. */
  get all(): Shade[] {
    return Object.values(this.shades).filter(isRecord)
  }

  get labels(): ShadeLabels {
    return this.shades as ShadeLabels
  }

  // Rooms

  /** The rooms that have a shade to show, and those without any shade. */
  get roomButtons(): string[] {
    const { all, shadeButtons = [] } = this
    return shadeButtons.filter(room => {
      const shades = all.filter(shade => shade.room === room)
      return shades.length === 0 || shades.some(({ hide }) => hide !== true)
    })
  }

  /** The room on view: the first that has a shade to show, until one of the coach's is chosen. */
  get currentShadeZone(): string {
    const { roomButtons, shadeButtons: rooms } = this
    return !rooms || rooms.includes(this.#room) ? this.#room : (roomButtons[0] ?? rooms[0] ?? '')
  }

  set currentShadeZone(room: string) {
    this.#room = room
  }

  /** The shades on view, by name. */
  get roomShades(): [name: string, shade: Shade][] {
    const isShown = (shade: Shade) =>
      shade.room === this.currentShadeZone && shade.hide !== true && !this.isMaster(shade)
    return Object.entries(this.shades).filter(([, shade]) => isRecord(shade) && isShown(shade))
  }

  /** The name of the master of a room. Some floor plans have their own. */
  masterOf(room: string): string {
    return this.shades[room] ? room : `${this.services.RootState.selectedFloorPlan}${room}`
  }

  /** Whether it stands for several shades: its room or name says so. A room may also be the master bedroom. */
  isMaster({ room = '', shadeName = '' }: Shade): boolean {
    return /aster/.test(shadeName) || (/master/i.test(room) && !this.shadeButtons?.includes(room))
  }

  // The interlock

  /** Locked shades may move now. */
  get passed(): boolean {
    return this.conditionMet(this.shadeObj)
  }

  /** Whether one of the conditions holds. From afar none does, nor one whose status is awaited. */
  conditionMet(interlock: ConfigRecord | undefined): boolean {
    const { RootState, SocketSvc } = this.services
    const { waitForStatus, dummyIgnitionRan, dummyParkBrakeRan } = RootState
    const condition = isRecord(interlock?.condition) ? interlock.condition : {}
    const holds = (name: 'ignitionSwitchStatus' | 'parkBrakeStatus', isKnown: boolean) =>
      name in condition && condition[name] === RootState[name] && (isKnown || !waitForStatus)
    return (
      SocketSvc.activeSocket() !== 'remote' &&
      (holds('ignitionSwitchStatus', dummyIgnitionRan) || holds('parkBrakeStatus', dummyParkBrakeRan))
    )
  }
}

addOperations(ShadeSvc, operations)
