import type { Condition } from '../../common/circuit'
import { isRecord, registry } from '../../common/records'
import type { CoachConfig } from '../config/CoachConfig'
import { holds } from './conditions'
import type { MessageCenterSvc } from './messageCenterSvc'

/** A message that a configuration adds. */
export interface ConfiguredMessage {
  /** Climate messages have "hvac" in it. */
  refName?: string
  caution?: MessageLevel
  warning?: MessageLevel
}

interface MessageLevel {
  level?: number
  title?: string
  marquee?: string
  message?: string
  /** Holds while there is something to tell. */
  show?: Condition
  /** The climate zones that it concerns; a coach that has none of them doesn't get it. */
  hvacWarningZones?: string[]
  /** What the climate screen says in these zones, and whether only that says it. */
  hvacWarningMessage?: string
  hvacWarningZoneOnly?: boolean
}

const FAULT = 'There is a fault.'

/** The messages of the configuration, which are the notifications of the group "config". */
export const configuredMessages = {
  processConfigMessages(this: MessageCenterSvc, section: NonNullable<CoachConfig['messageCenter']>): void {
    this.present = section.present ?? false
    this.additionalMessages = registry()
    for (const [key, message] of Object.entries(section.additionalMessages ?? {})) {
      if (isRecord(message)) this.additionalMessages[key] = message
    }
    const keys = Object.keys(this.additionalMessages)
    if (!keys.length) return
    this.addNotificationGroup('config', { groupTitle: 'Coach' })
    for (const key of keys) addToCenter(this, key)
    this.processWarning(keys)
    this.recheck.every(15_000, () => this.processWarning(keys))
  },

  /**
   * Shows configured messages, or takes them back, by what the coach is doing now: in the message center and on the
   * climate screen. All are looked at every 15 s anyway.
   */
  processWarning(this: MessageCenterSvc, keys: string[]): void {
    for (const key of keys) {
      if (isShown(this, key)) this.raiseError('config', key)
      else this.releaseError('config', key)
      const { hvacWarningZones = [], hvacWarningMessage, show } = this.additionalMessages[key]?.warning ?? {}
      for (const room of hvacWarningZones) this.services.hvacSvc.processHvacWarnings(room, hvacWarningMessage, show)
    }
  },

  /** Does without some notifications in every group, also those that are added later. */
  processMessageCenterDeletions(this: MessageCenterSvc, names: string[]): void {
    for (const name of names) this.removedNotifications.add(name)
    for (const group of Object.values(this.notificationGroupList)) group.deleteNotification(names)
    this.updateErrorCount()
  },
}

function addToCenter(center: MessageCenterSvc, key: string): void {
  const { caution, warning } = center.additionalMessages[key]
  const said = caution ?? warning
  if (!said) return
  center.addNotification('config', key, {
    level: said.level || (caution ? 1 : 2),
    title: said.title || 'error msg',
    marquee: said.marquee || FAULT,
    message: said.message || FAULT,
    messageCenterDisplay: false,
  })
}

function isShown({ services, additionalMessages }: MessageCenterSvc, key: string): boolean {
  const { caution, warning } = additionalMessages[key] ?? {}
  const { hvacWarningZones: zones, hvacWarningZoneOnly } = warning ?? {}
  const buttons = services.hvacSvc.hvacButtons ?? []
  if (zones && (hvacWarningZoneOnly || !zones.some(zone => buttons.includes(zone)))) return false
  return holds(services, key, caution?.show) || holds(services, key, warning?.show)
}
