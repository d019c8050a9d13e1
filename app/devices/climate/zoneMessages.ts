import type { Condition } from '../../../common/circuit'
import { initialCaps } from '../../core/filters'
import { chosen, holds } from '../../state/conditions'
import type { HvacSvc } from './hvacSvc'

const lockMessage = (room: string) => `${initialCaps(room)}genHvacError`

/** Prepares the message that the generator does not feed a zone. `name` is what the owner calls the zone. */
export function addLockMessage({ services }: HvacSvc, room: string, name: string): void {
  const title = `${name} Zone is Locked`
  const text = `${title} By Generator.`
  const message = { level: 1, messageCenterDisplay: false, title, message: text, marquee: text }
  services.messageCenterSvc.addNotification('hvac', lockMessage(room), message)
}

/** What keeps single zones from running, and what the owner is told about it. */
export const zoneMessages = {
  /**
   * Finds the zone that the generator does not feed while it runs: the one that the coach names, if it names any, and
   * whose condition holds.
   */
  findLockedZone(this: HvacSvc): void {
    this.activeDisabled = ''
    for (const [room, { genOvrdeZone, genOvrdeCondition }] of Object.entries(this.climateZones)) {
      if (genOvrdeZone === undefined || genOvrdeZone !== (this.namedOnGen ?? genOvrdeZone)) continue
      const applies = !genOvrdeCondition?.conditional || chosen(this.services, room, genOvrdeCondition) === true
      if (applies) this.activeDisabled = initialCaps(room)
    }
    this.disabledStatus = this.activeDisabled
    this.raiseGenError()
  },

  /** Whether the generator runs and does not feed this room. */
  isLocked(this: HvacSvc, room: string): boolean {
    const locked = this.services.powerSvc.power.acPower?.genRun && this.activeDisabled
    return Boolean(locked) && [initialCaps(room), this.climateZones[room].display].includes(this.activeDisabled)
  },

  /** Tells which zone the generator does not feed, for as long as it runs. */
  raiseGenError(this: HvacSvc): void {
    const { messageCenterSvc } = this.services
    for (const room of Object.keys(this.climateZones)) {
      if (this.isLocked(room)) messageCenterSvc.raiseError('hvac', lockMessage(room))
      else messageCenterSvc.releaseError('hvac', lockMessage(room))
    }
  },

  /** The messages that the configuration may put on the climate screen of a room. */
  warningsFor(this: HvacSvc, room: string): string[] {
    const messages = Object.values(this.services.messageCenterSvc.additionalMessages).flatMap(({ warning }) =>
      warning?.hvacWarningZones?.includes(room) ? (warning.hvacWarningMessage ?? []) : [],
    )
    return [...new Set(messages)]
  },

  /** Puts a message of the configuration on the climate screen of a room, for as long as `show` holds. */
  processHvacWarnings(this: HvacSvc, room: string, message?: string, show?: Condition): void {
    const zone = this.climateZones[room]
    if (!zone || !message || !this.hvacButtons?.includes(room)) return
    if (holds(this.services, room, show)) zone.hvacWarningMessage = message
    // It may have another one, which still holds.
    else if ((zone.hvacWarningMessage ?? message) === message) zone.hvacWarningMessage = ''
  },
}
