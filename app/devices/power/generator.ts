import { countAt, countIn, longCountAt } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import type { Circuit } from '../../../common/circuit'
import type { CircuitEvent } from '../../core/gestures'
import type { PowerSvc } from './powerSvc'

declare module '../../../common/circuit' {
  interface Circuit {
    /** The output that starts the generator doesn't tell its state: it follows from what the generator does. */
    actOnStatus?: boolean
    /** Of the indicator "genFaultStatus": false if the pages don't tell of the fault. */
    faultText?: boolean
  }
}

/** What the panel asks before it starts the generator, unless the coach has a question of its own. */
export const START_QUESTION = 'Please confirm operation: <br> Would you like to start the generator?'

const [PREHEAT, CRANKING, RUNNING] = [1, 2, 3]
/** Whatever else it says, it doesn't run. */
const states: Record<number, string> = {
  [PREHEAT]: 'Preheat',
  [CRANKING]: 'Cranking',
  [RUNNING]: 'Running',
  4: 'Priming',
  5: 'Fault',
  6: 'Engine Run',
  7: 'Test Mode',
  8: 'Volt Adjust',
  9: 'Fault Bypass',
  10: 'Config Mode',
  15: 'Stopping',
}

/** What a press sends where the circuit has no commands for the steps of a touch. */
const commands: Record<string, string> = { genStart: 'start', genStop: 'stop' }

const NO_DATA = 0xff

export const generator = {
  /** Byte 0 is what it does, then come the minutes that it has run. An Onan generator tells more in messages of its own. */
  GENERATOR_STATUS_1(this: PowerSvc, data: CanData): void {
    const { generatorStatus: before, power, services } = this
    const { circuits, options } = services.RootState
    const [status] = data
    power.acPower ??= {}
    const { acPower } = power
    this.generatorStatus = status
    acPower.genRun = acPower.expandedGenStatus === false ? status === RUNNING : status in states
    services.hvacSvc.raiseGenError()
    if (acPower.hasGenText === false) {
      acPower.genText = ''
      return
    }
    if (!options.OptGeneratorInput) this.generatorInput = status !== 0 && status !== NO_DATA
    if (this.onan) return
    if (acPower.hasOrvathGenerator) {
      acPower.BatteryStartVolts = (countAt(data, 6) ?? NaN) / 20
      acPower.genLoad = Math.floor((countIn(data[5]) ?? NaN) / 2)
    }
    acPower.ags ??= {}
    const minutes = longCountAt(data, 1)
    acPower.ags.genRunTimeHours = minutes === undefined ? '--' : (minutes / 60).toFixed(1)
    if (circuits.genStart?.actOnStatus) circuits.genStart.state = status === PREHEAT || status === CRANKING
    // Only its start takes the fault back: while it runs, it may still give no voltage.
    if (status === RUNNING && before !== RUNNING) {
      services.messageCenterSvc.releaseError('transferSwitch', 'generatorFault')
    }
    acPower.genText = textOf(this, status)
  },

  /** Only a generator by Orvath tells this of its engine. */
  GENERATOR_STATUS_2(this: PowerSvc, data: CanData): void {
    const { acPower } = this.power
    if (!acPower?.hasOrvathGenerator) return
    const [, temperature, pressure] = data
    acPower.genTemp = (countIn(temperature) ?? NaN) - 40
    acPower.genOilPressure = countIn(pressure) ? 'OK' : '--'
    acPower.genSpeed = (countAt(data, 3) ?? NaN) / 8
  },

  /** Sends what a circuit of the generator has for a step of a touch. Over the remote link, that starts nothing. */
  checkGenCommand(this: PowerSvc, circuitOrName: Circuit | string, event: CircuitEvent): void {
    const { RootState, dgnSvc } = this.services
    const refName = typeof circuitOrName === 'string' ? circuitOrName : circuitOrName.refName
    if (!RootState.circuits[refName]) return
    // Nothing may hold back what stops the generator.
    const purpose = refName === 'genStop' ? 'end' : undefined
    const send = () => {
      if (dgnSvc.hasCan(refName, event)) dgnSvc.configCan(refName, event, purpose)
      else if (!commands[refName]) console.log('Unknown Gen Type, double check the refName')
      else if (event === 'press') dgnSvc.configCan(refName, commands[refName], purpose)
    }
    if (purpose || dgnSvc.begun.has(refName)) send()
    else this.remoteWarning(send)
  },

  /**
   * Does something that only the local link may do, or tells the owner so. Whatever starts an engine needs somebody near it.
   */
  remoteWarning(this: PowerSvc, operation?: () => void): void {
    if (this.services.SocketSvc.activeSocket() === 'local') {
      operation?.()
    } else {
      this.remoteConfirm = true
      this.genStartRequested = false
    }
  },

  resetRemoteWarning(this: PowerSvc): void {
    this.remoteConfirm = false
  },
}

function textOf({ power, services }: PowerSvc, status: number): string {
  const { ags, expandedGenStatus, generator, primable } = power.acPower ?? {}
  const { genStart, genStop } = services.RootState.circuits
  const stopped = ags?.hasAes ? 'Not Running' : 'Stopped'
  if (expandedGenStatus === false) {
    if (generator?.FFGenStatus) services.dgnSvc.throwError('FFGenStatus has no effect without expandedGenStatus')
    return status === RUNNING ? states[RUNNING] : stopped
  }
  if (generator?.FFGenStatus && status === CRANKING) return 'Starting'
  // Its keys tell more of the way to another state, unless the generator does that itself.
  if (genStart && genStop && !generator?.FFGenStatus) {
    const [isStarting, isStopping] = [genStart.state === true, genStop.state === true]
    if (status === 0 && isStopping && !isStarting && !ags?.hasAes) return 'Stopping'
    if (status === RUNNING && isStopping && !isStarting) return primable === false ? 'Stopping' : 'Priming'
    if (status === RUNNING && isStarting && !isStopping) return 'Starting'
  }
  return states[status] ?? stopped
}
