import { AcPowerMonitor } from '../../../classes/Power/AcPowerMonitor'
import type { AcPower, AcReadings, AcSource } from '../../../classes/Power/Power'
import { numberOf } from '../../../classes/Power/PowerBasics'
import type { TransferSwitch } from '../../../classes/Power/TransferSwitch'
import type { CanData } from '../../../common/can'
import { fieldOf } from '../../../common/records'
import { transferSwitches as makes } from './makes'
import type { PowerSvc } from './powerSvc'

/** In ms: after that a source counts as gone, and the generator as faulty. */
const SOURCE_SILENCE = 100_000
const GENERATOR_SILENCE = 40_000

/** The message in which the switch tells its source, and in ms how long its answer may take. */
const STATUS = '0x1FFAA'
const ANSWER_TIME = 5000

const NO_DATA = 0xff

/** Which source feeds the coach, with the readings of its lines. */
export const transferSwitches = {
  initializeTransferSwitch(this: PowerSvc, type: string): void {
    const Switch = fieldOf(makes, type)
    if (!Switch) {
      console.warn(`No TS defined ${type}`)
      return
    }
    const { messageCenterSvc } = this.services
    messageCenterSvc.addNotificationGroup('transferSwitch', { groupTitle: 'Transfer Switch' })
    messageCenterSvc.addNotification('transferSwitch', 'generatorFault', {
      level: 1,
      title: 'Generator Fault',
      message: 'No AC voltage reported',
      marquee: 'Generator Fault no AC voltage',
      messageCenterDisplay: false,
    })
    this.generatorSilence.stop()
    this.currentTransferSwitch = type
    this.transferSwitch = new Switch()
  },

  ATS_STATUS(this: PowerSvc, data: CanData): void {
    const { generatorInput, power, services, shoreTimer, transferSwitch } = this
    const { acPower } = power
    if (!acPower || !transferSwitch) return
    if (!shoreTimer.running) acPower.prevActive = acPower.active
    const hasInput = services.RootState.options.OptGeneratorInput !== undefined
    transferSwitch.ATS_STATUS(data, hasInput ? generatorInput : undefined)
    showSource(acPower, transferSwitch)
    services.SocketSvc.awaitSilence(shoreTimer, SOURCE_SILENCE, () => {
      acPower.active = acPower.prevActive
    })
  },

  ATS_AC_STATUS_1(this: PowerSvc, data: CanData): void {
    const { atsStat1, power, services, transferSwitch } = this
    const { acPower } = power
    const { at: heardAt = Infinity } = services.socketCanSvc.reading ?? {}
    // A line that was heard so long ago was fed by the same source then, and not since.
    if (performance.now() - heardAt > SOURCE_SILENCE) return
    const leg = atsStat1[data[0]] && transferSwitch?.ATS_AC_STATUS_1(data)
    if (!acPower || !leg) return
    awaitGenerator(this)
    const { volts, current, refName } = leg
    const isHigh = this.readingsFrom === 'inverter' && data[7] === 0
    const readings = { volts, current, frequency: isHigh ? lower(leg.frequency) : leg.frequency }
    for (const source of ['generator', 'shore'] as const) showLine(acPower, source, refName, readings)
  },

  ATS_AC_STATUS_3(this: PowerSvc, data: CanData): void {
    const { generatorInput, power, transferSwitch } = this
    const { acPower } = power
    if (!acPower || !transferSwitch || data[1] === NO_DATA) return
    const service = transferSwitch.ATS_AC_STATUS_3(data, generatorInput)
    const { shoreBreakerSize = 50 } = acPower
    // On a small service, the owner may have chosen still less.
    if (service === 50 || (service && service < shoreBreakerSize)) this.reportShoreBreakerSize(service)
    showSource(acPower, transferSwitch)
  },

  /** To be called when the coach's input of the generator has changed. */
  POWER_MONITOR_GEN_STATUS_E210(this: PowerSvc): void {
    const { generatorInput, power, services, transferSwitch } = this
    if (!power.acPower || !services.RootState.options.OptGeneratorInput) return
    if (!(transferSwitch instanceof AcPowerMonitor)) return
    transferSwitch.followGenerator(generatorInput)
    showSource(power.acPower, transferSwitch)
  },

  /** The source that feeds the coach, with the readings of its lines. */
  activeSource(this: PowerSvc): AcSource | undefined {
    const { acPower = {} } = this.power
    return fieldOf(acPower, acPower.active ?? '') as AcSource | undefined
  },
}

function showSource(acPower: AcPower, { active, specialActive }: TransferSwitch): void {
  acPower.active = active
  acPower.specialActive = specialActive
}

function showLine(acPower: AcPower, name: 'generator' | 'shore', leg: 'leg1' | 'leg2', readings: AcReadings): void {
  acPower[name] ??= {}
  const source = acPower[name]
  source[leg] ??= {}
  source[leg].out = { ...source[leg].out, ...readings }
}

/** Some inverters report two hertz too many. */
function lower(frequency: string): string {
  const hertz = numberOf(frequency)
  return Number.isNaN(hertz) ? frequency : (hertz - 2).toFixed(1)
}

/** While the generator feeds the coach, its lines have to be heard. */
function awaitGenerator({ generatorSilence, services, transferSwitch }: PowerSvc): void {
  const { SocketSvc, messageCenterSvc } = services
  messageCenterSvc.releaseError('transferSwitch', 'generatorFault')
  SocketSvc.awaitSilence(generatorSilence, GENERATOR_SILENCE, () => {
    if (transferSwitch?.active !== 'generator') return
    // From afar it may not be known yet that the generator was stopped.
    SocketSvc.requestCurrentStateByDgn(STATUS)
    generatorSilence.after(ANSWER_TIME, () => {
      if (transferSwitch.active === 'generator') messageCenterSvc.raiseError('transferSwitch', 'generatorFault')
    })
  })
}
