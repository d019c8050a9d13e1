import type { CanData } from '../../common/can'
import type { Circuit, CvCircuit } from '../../common/circuit'
import { isRecord } from '../../common/records'
import type { Services } from '../services'
import type { BackendSvc } from './backendSvc'
import { setIgnition, setParkBrake } from './chassis'
import { isObject, writeField } from './fields'
import { lampColor } from './loadStatuses'

declare module '../../common/circuit' {
  interface Circuit {
    watchDummy?: unknown
    warningOn?: unknown
    warningOff?: unknown
    targetFault?: unknown
    targetStatus?: unknown
    active?: unknown
    secondaryIndicator?: unknown
  }
}

interface Indicator extends Circuit {
  /** What it concerns: circuits, or paths. */
  system?: string | string[]
}

/** What an indicator tells: the value of its frame, and whether that means on. */
interface Told {
  indicator: Indicator
  value: number
  status: boolean
}

type Effect = (services: Services, told: Told) => void

/** What the panel itself takes from indicators, by their refNames. */
const effects: Record<string, Effect> = {
  shoreSense(_, { indicator, value }) {
    // Disabled, enabled, quiet time, shore override.
    if (indicator.watchDummy && [0, 1, 6, 7].includes(value)) indicator.state = value
  },

  dmIgnitionStatus(services, { status }) {
    const { powerSvc } = services
    setIgnition(services, status)
    if (powerSvc.power.acPower?.ags?.hasAes) powerSvc.processAes(status)
  },

  dmParkingBrake: (services, { status }) => setParkBrake(services, status),

  dmBedRaisedStatus: lockButtons,
  dmBedSlideExtendStatus: lockButtons,

  dmBurnerIndicator({ RootState, backendSvc }, { value }) {
    const { diesel } = RootState.circuits
    if (diesel) diesel.color = 'AHActive' in diesel ? lampColor(value === 1) : backendSvc.indicatorColors[value]
  },

  dmJackIndicator(_, { indicator, value }) {
    indicator.color = lampColor(value === 1)
  },

  genFaultStatus({ backendSvc, powerSvc }, told) {
    if (backendSvc.genFaultOptOff) return
    powerSvc.genFaultStatus = isActive(told)
    powerSvc.genBackgroundColor = powerSvc.genFaultStatus ? 'rgba(255,0,0,.8)' : 'rgba(0,0,0,.4)'
  },

  inverterFaultStatus({ powerSvc }, told) {
    powerSvc.inverterFaultStatus = isActive(told)
  },

  dmAquahotStatus({ RootState }, { status }) {
    RootState.aquaHotPowerStatus = !status
  },

  jackStatus(_, { indicator, value }) {
    // null: not determined.
    indicator.state = value > 1 ? null : value === 1
  },

  dmWaterHtrStatus({ RootState }, { indicator: { warningOn, warningOff }, value }) {
    if (warningOn !== undefined && warningOff !== undefined) RootState.waterHeaterFault = value === warningOn
  },
}

/** What a coach without a table of indicators tells under fixed numbers. */
const fixed: Record<number, (services: Services, value: number) => void> = {
  251: (services, value) => setIgnition(services, value === 1),
  252({ RootState }, value) {
    if (value < 2) RootState.waterHeaterFault = (value === 1) !== (RootState.coach.ver === 'V3')
  },
  254(services, value) {
    if (value < 2) setParkBrake(services, value === 1)
  },
}

const NO_DATA = 0xff

/** The proprietary indicators of a coach: what is on, raised, locked or faulty. */
export const indicators = {
  /** FFB8 and FBDA: byte 0 is the indicator, byte 1 its value. */
  dummyPGN(this: BackendSvc, [number, value]: CanData): void {
    const { RootState, dgnSvc, messageCenterSvc } = this.services
    const { dmPGN } = dgnSvc.circuits
    // Without a value, what was told last goes on to count: it may lock machinery.
    if (value === NO_DATA) return
    if (!dmPGN) fixed[number]?.(this.services, value)
    const listed: Circuit | undefined = dmPGN?.[number]
    if (!listed) return
    const indicator = RootState.circuits[listed.refName] ?? listed
    const { refName } = indicator
    const status = statusOf(this.services, indicator, value)
    writeField(RootState, refName, status)
    indicator.state = status
    // Messages may depend on it that it doesn't list.
    if (indicator.processWarning) messageCenterSvc.processWarning(Object.keys(messageCenterSvc.additionalMessages))
    colorUtilities(this, indicator, value)
    const told = { indicator, value, status }
    if (refName.includes('awningTilt')) tiltAwning(this.services, told)
    else if (Object.hasOwn(effects, refName)) effects[refName](this.services, told)
    const { targetFault, warningOn, warningOff } = indicator
    const hasFaultValue = targetFault && warningOn !== undefined && warningOff !== undefined
    tellTargets(this.services, indicator, hasFaultValue ? value === warningOn : value > 0)
  },
}

/** A variable that reports a status: its own circuit stays on once it was, and its targets follow it. */
export function secondaryStateSet(services: Services, variable: CvCircuit, [, , value]: CanData): void {
  const circuit = services.RootState.circuits[variable.refName]
  if (!circuit || value === NO_DATA) return
  if (value > 0) circuit.state = true
  tellTargets(services, variable, value > 0)
}

function statusOf({ RootState }: Services, { on, off }: Circuit, value: number): boolean {
  const isShoreOn = (value === 6 || value === 7) && Boolean(RootState.circuits.shoreSense?.watchDummy)
  const status = value === 1 || value === 2 || isShoreOn
  if (!RootState.digitalInputStatus || !Array.isArray(on) || !Array.isArray(off)) return status
  return !off.includes(value) && (status || on.includes(value))
}

/** Writes a state into the circuits, or whatever else its paths lead to, that an indicator or variable lists. */
function tellTargets(
  { backendSvc, choices }: Services,
  { system = [], targetFault, targetStatus }: Indicator,
  told: boolean,
): void {
  const field = targetFault ? 'fault' : String(targetStatus ?? 'state')
  for (const name of [system].flat()) {
    const target = backendSvc.getCircuit(String(name))
    if (!isObject(target)) continue
    if (field === 'state') choices.report(target as Circuit, { state: told })
    else writeField(target, field, told)
  }
}

/** A utility of the home screen names the indicator that colours its dot, or has the name of one. */
function colorUtilities({ indicatorColors, services }: BackendSvc, { refName, type }: Circuit, value: number): void {
  const named = /^homeutilityindicator$/i.test(String(type)) ? refName : undefined
  for (const [utility, { secondaryIndicator: dot }] of Object.entries(services.dgnSvc.homeScreenUtilities)) {
    if (isRecord(dot) && (dot.refName === refName || utility === named)) dot.color = indicatorColors[value]
  }
}

/** A fault has its own value where the configuration gives one. */
function isActive({ indicator: { active }, value, status }: Told): boolean {
  return active === undefined ? status : value === active
}

function tiltAwning({ exteriorSvc }: Services, { indicator: { refName }, value }: Told): void {
  if (/closed/i.test(refName)) exteriorSvc.awningTiltClosed = value === 1
  else if (/left/i.test(refName)) exteriorSvc.awningTiltLeft = value === 1
  else if (/right/i.test(refName)) exteriorSvc.awningTiltRight = value === 1
}

/** Tells whatever waits for the bed or its slide, and so has a field of that name, whether it is out of the way. */
function lockButtons({ SocketSvc, configLoaderSvc, dgnSvc }: Services, { indicator, status }: Told): void {
  const { refName, system } = indicator
  if (!system) {
    if (SocketSvc.compiledErrors.some(({ object }) => object === indicator)) return
    configLoaderSvc.reportCircuit(indicator, 'Dummy Status', 'No system defined in option object', 30)
    return
  }
  const buttons = dgnSvc.slides.flatMap(slide => Object.values(slide.buttons))
  for (const waiting of [...buttons, ...Object.values(dgnSvc.machines), ...Object.values(dgnSvc.bedLift)]) {
    if (Object.hasOwn(waiting, refName)) writeField(waiting, refName, status)
  }
}
