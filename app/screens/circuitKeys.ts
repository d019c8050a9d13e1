import type { Circuit } from '../../common/circuit'
import type { CircuitEvent, Finger } from '../core/gestures'
import { isDump } from '../devices/tanks/tankDumps'
import type { Services } from '../services'
import type { HomeCtrl } from './HomeCtrl'

declare module '../../common/circuit' {
  interface Circuit {
    /** The question to ask before it is touched, and when. */
    setWarning?: unknown
    warningCondition?: unknown
    circuitsToCheck?: unknown
    conditionalMsg?: string
    /** It takes "on" and "off" in turn. */
    onAndOff?: unknown
    /** In seconds: how long its question waits. */
    confirmTimer?: unknown
    cancelOnly?: unknown
    /** What says that it has a fault, and what the owner can do about that. */
    fault?: Condition
    faultMessage?: string
    showOnlyFaultMessage?: unknown
  }
}

/** What a touch on a key does. It is chosen at its first step: the circuit may have changed before the last one. */
export interface KeyTouch {
  /** Sent in place of the touch's own events. */
  change?: 'on' | 'off'
  /** The warning page has taken over. */
  warned: boolean
  /** The finger. */
  finger: Finger | undefined
}

/** How a key looks that has more to tell than on and off: by the classes that are set. */
interface KeyLook {
  /** The key flashes for a fault. */
  flashit: boolean
  activeBttn: boolean
  /** What the key wants to run is shed. */
  hvacYellow: boolean
}

/** The keys of the home screen that drive a circuit, some of them only after a warning. */
export const circuitKeys = {
  /** How such a key is touched: `<CircuitKey refName="waterPump" {...HomeCtrl.touchOf(circuit)} />` */
  touchOf(this: HomeCtrl, circuit: Circuit) {
    const { services } = this
    return {
      // What changes over, or asks first, does so once.
      commands: circuit.onAndOff || needsWarning(services, circuit) ? {} : circuit,
      drive: (event: CircuitEvent) => this.addWarning(circuit, event),
      isLocked: () => services.tankSvc.isDumpLocked(circuit),
    }
  },

  /** The way to the bus of a key that may warn first: `addWarning('waterPump', 'press')`. */
  addWarning(this: HomeCtrl, circuitOrName: Circuit | string, event: CircuitEvent): void {
    const { RootState, tankSvc } = this.services
    const circuit = typeof circuitOrName === 'string' ? RootState.circuits[circuitOrName] : circuitOrName
    if (!circuit) return
    const begins = !this.keyTouch || this.keyTouch.finger !== this.services.gestures.finger
    if (begins && tankSvc.isDumpLocked(circuit)) return
    if (begins) this.keyTouch = beginKeyTouch(this.services, circuit, event)
    const { change, warned } = this.keyTouch as KeyTouch
    if (event.endsWith('Release')) this.keyTouch = undefined
    // Once: a second one could open a valve long after the finger has left.
    if (!warned && (begins || !change)) send(this.services, circuit, event, change)
  },

  /** Sends the command that the warning was about. A finger that stays on the key does so only once. */
  confirmWarning(this: HomeCtrl): void {
    const { RootState, backendSvc, navSvc } = this.services
    const { currentWarning } = backendSvc
    if (navSvc.currentScreen !== 'warning' || !currentWarning) return
    send(this.services, currentWarning, 'holdRelease')
    RootState.changeScreen('home', 'footer')
  },

  /** The key of the tank heater. One that takes "on" and "off" gets them in turn, as the finger leaves. */
  tankHeatToggle(this: HomeCtrl, event: CircuitEvent): void {
    const { RootState, dgnSvc } = this.services
    const heater = RootState.circuits.tankHeater ?? RootState.circuits.tankHeat
    if (!heater) {
      console.error('Tank heater not found')
      return
    }
    const switches = heater.on && heater.off && event.endsWith('Release')
    if (switches && dgnSvc.begun.isCut) return
    dgnSvc.configCan(heater, switches ? (heater.state === true ? 'off' : 'on') : event)
  },

  /** The look of the electric key of a hydronic heater that heats with one or two electric elements. */
  dualAHElectric(this: HomeCtrl): KeyLook {
    const { RootState, evalSvc, powerSvc } = this.services
    const { electric, electricStatus, electricStatusLow, electricStatusHigh } = RootState.circuits
    if (evalSvc.eval(electric?.fault)) return { flashit: true, activeBttn: false, hvacYellow: false }
    const elements = [electricStatusLow, electricStatusHigh]
    const isHeating = elements.some(element => element?.state === true)
    return {
      flashit: false,
      activeBttn: isHeating && (powerSvc.emsOverride || !electricStatus),
      hvacYellow: elements.some(element => element?.shed === true && element.state !== true),
    }
  },
}

/** Sends what a circuit has for a step of a touch, or another action. A dump valve is machinery, and driven as such. */
function send(services: Services, circuit: Circuit, event: CircuitEvent, action: string = event): void {
  const { dgnSvc, exteriorCtrl, tankSvc } = services
  const { refName } = circuit
  if (!isDump(circuit)) dgnSvc.configCan(refName, action)
  else {
    const isLocked = () => tankSvc.isDumpLocked(circuit)
    exteriorCtrl.drive({ drives: refName, actions: { [event]: action }, does: 'switches', isLocked }, event)
  }
}

function beginKeyTouch(services: Services, circuit: Circuit, event: CircuitEvent): KeyTouch {
  const { RootState, backendSvc, gestures } = services
  const isOn = circuit.state === true
  if (event === 'press' && circuit.circuitsToCheck) circuit.conditionalMsg = valvesToOpen(services, circuit)
  const warned = needsWarning(services, circuit)
  if (warned) {
    backendSvc.currentWarning = circuit
    RootState.changeScreen('warning', 'footer')
  }
  const change = circuit.onAndOff ? (isOn ? 'off' : 'on') : undefined
  return { change, warned, finger: gestures.finger }
}

/** Whether a touch opens the warning page. Without a condition of its own, the warning is for switching on. */
function needsWarning({ evalSvc }: Services, { setWarning, warningCondition, state }: Circuit): boolean {
  if (!setWarning) return false
  return warningCondition ? Boolean(evalSvc.eval(warningCondition)) : state !== true
}

/** Names the valves without which the circuit must not run. */
function valvesToOpen({ RootState: { circuits } }: Services, { circuitsToCheck }: Circuit): string {
  const names = (circuitsToCheck as string[]).flatMap(refName => circuits[refName]?.name ?? [])
  const lines = names.map(name => `<b>${name.replace(' Open', '').replace(' Close', '')}</b><br>`)
  return `<br>Make sure following tank valves are OPEN: <br>${lines.join('')}`
}
