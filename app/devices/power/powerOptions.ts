import type { CanData } from '../../../common/can'
import type { Condition } from '../../../common/circuit'
import { fieldOf } from '../../../common/records'
import { setIgnition, setParkBrake } from '../../state/chassis'
import { holds } from '../../state/conditions'
import { entryOf, writeField } from '../../state/fields'
import { showScreen } from '../../state/options/pages'
import type { PowerSvc } from './powerSvc'
import { chooseSolarChargers, type SolarVariable } from './solarOptions'

/** A variable that says which devices the coach has, or how its power is set. Lists are by its value. */
interface PowerVariable extends SolarVariable {
  /** What it is about; each reads some of the fields below. */
  systems?: string[]
  /** The makes to choose from. */
  devices?: (string | string[])[]
  /** The devices that it shows, or the battery system of which it tells the number of packs. */
  device?: string | string[]
  inverterType?: string
  showDcSettings?: boolean[]
  chassisBridgeOptions?: Record<string, unknown>
  colorArray?: string[]
  /** The key of the automatic start, the loads and the circuits whose field `target` or `key` it sets. */
  button?: string
  loads?: string[]
  systemName?: string
  target?: string
  key?: string
  /** Sets the opposite of this, whatever the value. */
  targetCondition?: Condition
  /** The only value that means on. */
  dummyNum?: number
  // What is on; unless given, every value but 0
  agsIgnitionStatus?: boolean[]
  ignitionStatus?: boolean[]
  dummyStatus?: boolean[]
  heaterFault?: boolean[]
}

type Apply = (powerSvc: PowerSvc, variable: PowerVariable, value: number, data: CanData) => void

const systems: Record<string, Apply> = {
  ags: (powerSvc, variable, _, data) => powerSvc.processAgsCV(variable, data),

  agsbuttons({ agsButtons }, { button = '', opposite, target }, value) {
    const record = entryOf(agsButtons, button)
    if (record && target) writeField(record, target, opposite ? value === 0 : value > 0)
  },

  transferswitch(powerSvc, { devices }, value) {
    const type = devices?.[value]
    if (typeof type === 'string' && type !== powerSvc.currentTransferSwitch) powerSvc.initializeTransferSwitch(type)
  },

  inverter(powerSvc, variable, value) {
    const { canState, devices, inverterType, showDcSettings } = variable
    const type = (value === 1 && inverterType) || (devices && (devices[value] ?? ''))
    if (type !== undefined && [type].flat()[0] !== powerSvc.currentInverter) powerSvc.initializeInverter(type)
    variable.canState = value
    // Meanwhile another variable may have said otherwise.
    const isShown = value === canState ? undefined : showDcSettings?.[value]
    if (isShown !== undefined) showScreen(powerSvc.services, 'dcSettings', isShown)
  },

  batterysystem(powerSvc, { devices }, value) {
    const type = String(devices?.[value] ?? 'none')
    if (type !== powerSvc.power.dcPower?.batterySystem) powerSvc.initializeBatterySystem(type)
  },

  batteryinstance(powerSvc, { device }, value) {
    const told = { batteryCount: value }
    powerSvc.batteryCounts[String(device)] = told
    if (device !== powerSvc.power.dcPower?.batterySystem) return
    const system = powerSvc.batterySystem()
    if (system) Object.assign(system, told)
    else console.warn('Battery not defined')
  },

  batteryregulator(powerSvc, { devices }, value) {
    const type = devices?.[value]
    const current = powerSvc.power.dcPower?.batteryRegulator
    if (typeof type === 'string' && type !== current) powerSvc.initializeBatteryRegulator(type)
  },

  chassisbridge(powerSvc, { chassisBridgeOptions = {}, devices }, value) {
    const type = devices?.[value]
    const current = powerSvc.power.dcPower?.chassis?.chassisBridge?.type
    if (typeof type === 'string' && type !== current) powerSvc.initializeChassisBridge(type, chassisBridgeOptions)
  },

  cerbo(powerSvc, { device = [] }, value) {
    for (const name of [device].flat()) powerSvc.updateCerboDevices(value === 1, name)
  },

  lithionics(powerSvc, { device = [] }, value) {
    for (const name of [device].flat()) powerSvc.updateLithionicsDevices(value === 1, name)
  },

  solar: chooseSolarChargers,

  gen(powerSvc, { colorArray, target }, value) {
    if (target === 'color') powerSvc.genBackgroundColor = colorArray?.[value] ?? ''
  },

  emsloads({ emsLoads, services }, { loads = [], opposite, refName, target, targetCondition }, value) {
    if (!target) return
    const isOn = targetCondition ? !holds(services, refName, targetCondition) : value === (opposite ? 0 : 1)
    for (const load of emsLoads.filter(({ refName }) => loads.includes(refName))) writeField(load, target, isOn)
  },

  agsignition({ power }, { agsIgnitionStatus }, value) {
    power.agsIgnition = statusIn(agsIgnitionStatus, value)
  },

  ignition: ({ services }, { ignitionStatus }, value) => setIgnition(services, statusIn(ignitionStatus, value)),

  parkbrake: ({ services }, { parkBrakeStatus }, value) =>
    setParkBrake(services, parkBrakeStatus ? parkBrakeStatus[value] : value > 0),

  dummy({ services }, { dummyNum, dummyStatus, key, systemName = '', targetRefName = '' }, value) {
    const { circuits } = services.RootState
    const state = dummyNum ? value === dummyNum : statusIn(dummyStatus, value)
    const [circuit, target] = [circuits[systemName], circuits[targetRefName]]
    if (circuit) circuit.state = state
    if (target && key) writeField(target, key, state)
  },

  heaterfault({ services }, { heaterFault }, value) {
    const { diesel, electric, waterHeaterFault } = services.RootState.circuits
    const isFaulty = statusIn(heaterFault, value)
    if (waterHeaterFault) waterHeaterFault.faultState = isFaulty
    if (!/aqua/i.test(electric?.name ?? '')) return
    for (const source of [electric, diesel]) if (source) source.fault = isFaulty
  },
}

const NO_DATA = 0xff

const statusIn = (statuses: boolean[] | undefined, value: number) => (statuses ? statuses[value] : value > 0)

/** What the variables of the coach say of its power. */
export const powerOptions = {
  /** One configuration serves several coaches: their variables say which of its devices they have. */
  processCV(this: PowerSvc, variable: PowerVariable, data: CanData): void {
    // The coach has forgotten it.
    if (data[2] === NO_DATA) return
    for (const system of [variable.systems ?? []].flat()) {
      fieldOf(systems, String(system).toLowerCase())?.(this, variable, data[2], data)
    }
  },
}
