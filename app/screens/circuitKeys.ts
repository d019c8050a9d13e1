import type { Circuit } from '../../common/circuit'
import type { CircuitEvent } from '../core/gestures'
import type { HomeCtrl } from './HomeCtrl'

/** What a touch on a key does. It is chosen when the finger comes down: the circuit may have changed before it leaves. */
export interface KeyTouch {
  /** Sent in place of the touch's own events. */
  change?: 'on' | 'off'
  /** The warning page has taken over. */
  warned: boolean
}

/** How a key looks that has more to tell than on and off: by the classes that are set. */
export interface KeyLook {
  /** It flashes for a fault. */
  flashit: boolean
  activeBttn: boolean
  /** What it wants to run is shed. */
  hvacYellow: boolean
}

/** The keys of the home screen that drive a circuit, some of them only after a warning. */
export const circuitKeys = {
  /** The way of such a key to the bus: `addWarning('waterPump', 'press')`. */
  addWarning(this: HomeCtrl, circuitOrName: Circuit | string, event: CircuitEvent): void {
    const { RootState, dgnSvc } = this.services
    const circuit = typeof circuitOrName === 'string' ? RootState.circuits[circuitOrName] : circuitOrName
    if (!circuit) return
    if (event === 'press' || !this.keyTouch) this.keyTouch = this.beginKeyTouch(circuit, event)
    const { change, warned } = this.keyTouch
    if (event.endsWith('Release')) this.keyTouch = undefined
    if (!warned) dgnSvc.configCan(circuit, change ?? event)
  },

  beginKeyTouch(this: HomeCtrl, circuit: Circuit, event: CircuitEvent): KeyTouch {
    const { RootState, backendSvc } = this.services
    const isOn = circuit.state === true
    if (event === 'press' && circuit.circuitsToCheck) circuit.conditionalMsg = this.valvesToOpen(circuit)
    const warned = this.needsWarning(circuit)
    if (warned) {
      backendSvc.currentWarning = circuit
      RootState.changeScreen('warning', 'footer')
    }
    return { change: circuit.onAndOff ? (isOn ? 'off' : 'on') : undefined, warned }
  },

  /** Without a condition of its own, the warning is for switching on. */
  needsWarning(this: HomeCtrl, { setWarning, warningCondition, state }: Circuit): boolean {
    if (!setWarning) return false
    return warningCondition ? Boolean(this.services.dgnSvc.eval(warningCondition)) : state !== true
  },

  /** Names the valves without which the circuit must not run. */
  valvesToOpen(this: HomeCtrl, { circuitsToCheck }: Circuit): string {
    const { circuits } = this.services.RootState
    const names = (circuitsToCheck as string[]).flatMap(refName => circuits[refName]?.name ?? [])
    const lines = names.map(name => `<b>${name.replace(' Open', '').replace(' Close', '')}</b><br>`)
    return `<br>Make sure following tank valves are OPEN: <br>${lines.join('')}`
  },

  /** Sends the command that the warning was about. A finger that stays on the key does so only once. */
  confirmWarning(this: HomeCtrl): void {
    const { RootState, backendSvc, dgnSvc, navSvc } = this.services
    if (navSvc.currentScreen !== 'warning' || !backendSvc.currentWarning) return
    dgnSvc.configCan(backendSvc.currentWarning, 'holdRelease')
    RootState.changeScreen('home', 'footer')
  },

  /** The look of the electric key of a hydronic heater that heats with one or two electric elements. */
  dualAHElectric(this: HomeCtrl): KeyLook {
    const { RootState, dgnSvc, powerSvc } = this.services
    const { electric, electricStatus, electricStatusLow, electricStatusHigh } = RootState.circuits
    if (dgnSvc.eval(electric.fault)) return { flashit: true, activeBttn: false, hvacYellow: false }
    const elements = [electricStatusLow, electricStatusHigh]
    const isHeating = elements.some(({ state }) => state === true)
    return {
      flashit: false,
      activeBttn: isHeating && (powerSvc.emsOverride || !electricStatus),
      hvacYellow: elements.some(({ state, shed }) => state !== true && shed === true),
    }
  },
}
