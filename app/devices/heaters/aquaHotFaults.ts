import { faultCodes, noFaults } from '../../../classes/Heaters/aquaHotFaults'
import type { FaultReport } from '../../../classes/Heaters/aquaHotStatuses'
import type { CanData } from '../../../common/can'
import type { AquaHotSvc } from './aquaHotSvc'

/** What is wrong with the hydronic heater. */
export const aquaHotFaults = {
  /** Takes what a message says of faults. One that is reported again only gets a new date. */
  reportFaults(this: AquaHotSvc, report: FaultReport): void {
    for (const [key, isThere] of Object.entries(report)) {
      if (isThere) raise(this, key)
      else if (isThere === false) release(this, key)
    }
  },

  /** The four faults that the heater had last. */
  setHistoricFaultStatus(this: AquaHotSvc, [, ...codes]: CanData): void {
    this.historicFaults = codes.slice(0, 4).flatMap(code => (faultCodes[code] ? [describe(this, code)] : []))
  },

  /** The faults that the heater has. One that takes the place of another is raised when it is listed again. */
  setCurrentFaultStatus(this: AquaHotSvc, [, ...codes]: CanData): void {
    const before = this.listedFaults
    const listed = codes.map(code => faultCodes[code] ?? 'noFault')
    this.currentFaults = codes.map(code => describe(this, code))
    for (const [place, key] of [...listed.entries()].reverse()) {
      const isReplaced = before.length > 0 && !listed.includes(before[place])
      if (isReplaced) release(this, before[place])
      else if (key !== 'noFault') raise(this, key)
    }
    this.listedFaults = listed
  },

  /** Has the heater reset its faults, and forgets them. */
  resetAquaHotFaults(this: AquaHotSvc): void {
    this.aquaHotCommand('resetFault', 'reset')
    this.forgetFaults()
    // The module gives every phone that connects the last list that it has heard.
    this.aquaHotCommand('faultMessageRequest', 'requestCurrent')
  },

  forgetFaults(this: AquaHotSvc): void {
    for (const key of this.waterheaterStatusArr) this.tellOwner(key, false)
    this.waterheaterStatusArr = []
    this.waterHeaterFaults = { waterHeater1: noFaults() }
  },

  /** Puts a fault into the message center, or takes it out. */
  tellOwner(this: AquaHotSvc, key: string, isThere: boolean): void {
    const { messageCenterSvc } = this.services
    if (!isThere) {
      messageCenterSvc.releaseError('aquahot', `aquahot${key}`)
      return
    }
    // A message is made when it is needed first: no owner wants a switch for each of seventy faults.
    const { description } = this.waterHeaterFaults.waterHeater1[key]
    const message = { level: 1, title: 'Aqua-Hot Fault', message: description, marquee: description }
    if (!messageCenterSvc.notificationGroupList.aquahot)
      messageCenterSvc.addNotificationGroup('aquahot', { groupTitle: 'Aqua-Hot' })
    messageCenterSvc.addNotification('aquahot', `aquahot${key}`, { ...message, messageCenterDisplay: false })
    messageCenterSvc.raiseError('aquahot', `aquahot${key}`)
  },
}

const describe = ({ waterHeaterFaults: { waterHeater1: faults } }: AquaHotSvc, code: number) =>
  faults[faultCodes[code] ?? 'noFault'].description

function raise(heater: AquaHotSvc, key: string): void {
  const fault = heater.waterHeaterFaults.waterHeater1[key]
  if (!fault.hasFault) {
    heater.waterheaterStatusArr.push(key)
    heater.tellOwner(key, true)
  }
  const now = String(new Date())
  Object.assign(fault, { hasFault: true, initFaultDate: fault.initFaultDate || now, mostRecentFaultDate: now })
  Object.assign(heater.waterHeaterStatus.waterHeater1, { status: 'FAULT', aquahotStatus: 'FAULT' })
}

function release(heater: AquaHotSvc, key: string): void {
  heater.waterHeaterFaults.waterHeater1[key].hasFault = false
  heater.waterheaterStatusArr = heater.waterheaterStatusArr.filter(active => active !== key)
  heater.tellOwner(key, false)
}
