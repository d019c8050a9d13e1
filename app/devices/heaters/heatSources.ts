import type { CommandList } from '../../../common/can'
import type { Circuit, Condition } from '../../../common/circuit'
import type { Services } from '../../services'
import { holds } from '../../state/conditions'
import type { HvacSvc } from '../climate/hvacSvc'

declare module '../../../common/circuit' {
  interface Circuit {
    /** Whether it heats, where an indicator tells. */
    AHActive?: unknown
    nonCVAHName?: unknown
    showNoFault?: unknown
    /** The value that means a fault. */
    faultState?: unknown
    noSource?: unknown
    noTankPump?: unknown
    lowState?: boolean
    highState?: boolean
    autoState?: boolean
    burnerIndicator?: unknown
    offMessage?: unknown
    onMessage?: unknown
  }
  interface CvCircuit {
    originalBurnerName?: string
  }
}

/** What a press can ask of a heat source, as its `canMessages` call it. */
type Step = 'on' | 'off' | 'lowOn' | 'highOn' | 'autoOn' | '400On' | '400Off'

export interface HeatSource extends Circuit {
  messagePGN?: string
  /** What says that it has a fault, and what the owner can do about that. */
  fault?: Condition
  faultMessage?: string
  /** It can be switched although it has a fault. */
  messageWhileFault?: boolean
  canMessages?: Partial<Record<Step, CommandList>>
  /** The mode in which it runs, where it has several. */
  lowState?: boolean
  highState?: boolean
  autoState?: boolean
}

/** The circuits that tell the state of the only electric element, or of each of two. */
const elements = ['electricStatus', 'electricStatusLow', 'electricStatusHigh'] as const

/** Which element a step switches on, and how byte 3 of the usual command names it. */
const switchedOn: { [step in Step]?: [element: (typeof elements)[number], code: number] } = {
  on: ['electricStatus', 0xc0],
  '400On': ['electricStatusLow', 0xc0],
  lowOn: ['electricStatusLow', 0x90],
  highOn: ['electricStatusHigh', 0xa0],
}

/** The heat sources of the hydronic heater: a burner ("diesel" or "gas") and one or two electric elements ("electric"). */
export const heatSources = {
  /** One press on the key of a heat source. */
  activateFuelSource(this: HvacSvc, name: string): void {
    const { RootState, dgnSvc } = this.services
    const source = RootState.circuits[name] as HeatSource | undefined
    if (!source || (source.messageWhileFault !== true && holds(this.services, name, source.fault))) return
    const step = nextStep(this.services, source)
    const commands = step && source.canMessages?.[step]
    if (commands) {
      dgnSvc.canHandler(commands)
    } else {
      if (source.canMessages) console.error(`${name} has no command for ${step}`)
      sendUsual(this.services, source, step ?? nextOf(RootState.circuits.electricStatus))
    }
    // A variable tells in which of its modes a source runs.
    if (step && !hasModes(source)) showStep(this.services, source, step)
  },

  dieselMultiMode(this: HvacSvc): boolean {
    return hasModes(this.services.RootState.circuits.diesel)
  },

  electricMultiMode(this: HvacSvc): boolean {
    return hasModes(this.services.RootState.circuits.electric)
  },
}

/** It can run low, high or by itself. */
function hasModes({ canMessages }: HeatSource = { refName: '' }): boolean {
  return Boolean(canMessages?.lowOn && canMessages.highOn && canMessages.autoOn)
}

/** An element that energy management has switched off comes back by itself, so a press switches it off for good. */
const isWanted = (element: Circuit | undefined) => Boolean(element?.state || element?.shed)

const nextOf = (element: Circuit | undefined): Step => (isWanted(element) ? 'off' : 'on')

/** Undefined for a source that runs in none of its modes. */
function nextStep({ RootState, powerSvc }: Services, source: HeatSource): Step | undefined {
  const { electricStatus, electricStatusLow: low, electricStatusHigh: high } = RootState.circuits
  if (source.refName === 'electric' && !electricStatus) {
    if (powerSvc.electricHighLow()) return isWanted(high) ? 'off' : isWanted(low) ? 'highOn' : 'lowOn'
    if (high?.hide) return isWanted(low) ? '400Off' : '400On'
  } else if (hasModes(source)) {
    return nextMode(source)
  }
  return nextOf(source.refName === 'electric' && electricStatus ? electricStatus : source)
}

function nextMode({ state, lowState, highState, autoState }: HeatSource): Step | undefined {
  if (!state) return 'lowOn'
  if (lowState) return 'highOn'
  if (highState) return 'autoOn'
  return autoState ? 'off' : undefined
}

/** A step switches the burner or the only element; of two elements one on, or both off. */
function showStep(services: Services, source: HeatSource, step: Step): void {
  const { circuits } = services.RootState
  const [goesOn] = switchedOn[step] ?? []
  const own = source.refName === 'electric' ? elements.flatMap(refName => circuits[refName] ?? []) : []
  const switched = own.filter(({ refName }) => !goesOn || refName === goesOn)
  for (const circuit of switched.length > 0 ? switched : [source]) showSwitched(services, circuit, goesOn !== undefined)
}

/** The coach reports the new state some seconds later; until then it is taken for granted. A condition has the last word. */
export function showSwitched({ choices }: Services, circuit: Circuit, state: boolean): void {
  if (!circuit.condition) choices.choose(circuit, { state, shed: false })
}

function sendUsual({ SocketSvc }: Services, { circuit, messagePGN = '', refName }: HeatSource, step: Step): void {
  const [goesOn, code = 0xc0] = switchedOn[step] ?? []
  const operation = refName === 'electric' ? [goesOn ? 0xc8 : 0, code, 0, 0, 0, 0] : [0xc8, 0x05, 0xff, 0, 0xff, 0xff]
  SocketSvc.sendCAN([messagePGN, Number(circuit), 0xff, ...operation])
}
