/*
 * Reads the status frames of a hydronic heater whose mode codes and fault set differ from those
 * that the base service expects. A frame of status 2 first has its unknown modes replaced, then
 * passes through the shared reader, and its readings and faults go on to the shared bookkeeping.
 * The table of descriptions decides which faults count: it fills the fault flags, names the
 * notifications and filters each report. Notifications have to be created before a fault is raised
 * or released under the same key.
 */
import { faultCodes, faultDescriptions, noFaults } from '../../../classes/Heaters/aquaHotFaults'
import {
  type FaultReport,
  isHeating,
  outputs,
  outputsWithBoostPumps,
  readStatus2,
  readStatus3,
} from '../../../classes/Heaters/aquaHotStatuses'
import { bits } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import { lampColor } from '../../state/loadStatuses'
import { FAULT, refreshConditions, showInRooms, takeStatus2 } from './aquaHotStatuses'
import { AquaHotSvc } from './aquaHotSvc'

/**
 * The two boost pump temperatures are taken out, so `reportFaults` logs and drops them if they are
 * reported.
 */
const { tempStatusBoostPump1TempHigh, tempStatusBoostPump2TempHigh, ...usual } = faultDescriptions
const descriptions = { ...usual, sensorStatusLowLevel: 'SENSOR ERROR: ADD FLUID' }

/** The modes of the burner and of the electric elements: off, low, high and error. */
const burnerModes = [0, 1, 14]
const electricModes = [0, 1, 2, 14]
const NO_MODE = 15

/**
 * The hydronic heater of the jurn edition, an older one.
 *
 * This edition doesn't create it; what configurations read of it, they get from `aquaHotSvc`.
 */
export class DiagnosticSvc extends AquaHotSvc {
  override waterHeaterFaults = { waterHeater1: noFaults(descriptions) }

  /** Gives the message center what there is to say. The group must be there. */
  createNotifications(): void {
    // "noFault" only marks a free place in a fault list, so it gets no notification.
    for (const [key, title] of Object.entries(descriptions)) {
      if (key === 'noFault') continue
      const texts = { title, message: title, marquee: title }
      const init = { ...texts, level: 2, pushNotification: false, messageCenterDisplay: false }
      this.services.messageCenterSvc.addNotification('aquaHotReporter', key, init)
    }
  }

  override WATERHEATER_STATUS_2(data: CanData): void {
    const { services } = this
    const { diesel, electric, enginePreheat } = services.RootState.circuits
    const heater = this.waterHeaterStatus[`waterHeater${data[0]}`]
    if (heater) {
      // Byte 1 holds two modes of four bits each, and one that is not listed becomes 15. For
      // example, 0x21 stays as it is, while 0x53 becomes 0xff, since neither 3 nor 5 is known.
      const mode = (first: number, known: number[]) =>
        known.includes(bits(data[1], first, 4)) ? bits(data[1], first, 4) : NO_MODE
      const report = readStatus2(data.with(1, mode(0, burnerModes) | (mode(4, electricModes) << 4)))
      const { coolantLevelStatus, ...readings } = report.readings
      const { thermistorError, overHeatError, ...faults } = report.faults
      if (coolantLevelStatus === 'OK') readings.sensorStatusLowLevel = 'FULL'
      takeStatus2(this, heater, { readings, faults })
      showInRooms(services, report)
      if (diesel) {
        const burns = isHeating(report.burner)
        services.choices.report(diesel, { state: burns })
        // A burning burner keeps its colour here, because status 3 sets it from the indicator. The
        // fault colour comes after this, so it wins within this frame.
        if (!burns) diesel.color = lampColor(false)
        if (readings.burnerFault) diesel.color = FAULT
      }
      if (electric) services.choices.report(electric, { state: isHeating(report.electric) })
      if (enginePreheat) enginePreheat.state = readings.enginePreheat === 'HOT WATER'
      // `with` made a copy, so these are the bytes as received. This has to follow `takeStatus2`,
      // or faults from this very frame would stay listed.
      if (data[1] === 0 && data[2] === 0) this.forgetFaults()
    }
    refreshConditions(services)
  }

  override WATERHEATER_STATUS_3(data: CanData): void {
    const { services } = this
    const { diesel } = services.RootState.circuits
    const heater = this.waterHeaterStatus[`waterHeater${data[0]}`]
    if (heater) {
      const { majorFirmwareRev = 0, model = '' } = this.aquaHotReporter ?? {}
      const hasSecondPump = majorFirmwareRev >= 2 && ['A600D', 'A675D'].includes(model)
      // Until the heater is in the device list its firmware counts as 0, so only the first boost
      // pump is read.
      const { readings, faults } = readStatus3(data, hasSecondPump ? outputsWithBoostPumps : [...outputs, 'BoostPump1'])
      Object.assign(heater, readings)
      this.reportFaults(faults)
      if (diesel) diesel.color = lampColor(readings.outputStatusBurnerIndicator === 'ON')
    }
    refreshConditions(services)
  }

  override reportFaults(report: FaultReport): void {
    const known = Object.entries(report).filter(([key]) => {
      if (!(key in descriptions)) console.error('Aqua-Hot Error Not Recognized!', key)
      return key in descriptions
    })
    super.reportFaults(Object.fromEntries(known))
  }

  override setCurrentFaultStatus(data: CanData): void {
    // A place that has become free releases nothing.
    this.listedFaults = this.listedFaults.map((key, place) => (faultCodes[data[place + 1]] ? key : 'noFault'))
    super.setCurrentFaultStatus(data)
  }

  /** The message center keeps them. */
  override forgetFaults(): void {
    this.waterheaterStatusArr = []
    this.waterHeaterFaults = { waterHeater1: noFaults(descriptions) }
  }

  override tellOwner(key: string, isThere: boolean): void {
    const { raiseError, releaseError } = this.services.messageCenterSvc
    const tell = isThere ? raiseError : releaseError
    tell('aquaHotReporter', key)
  }
}
