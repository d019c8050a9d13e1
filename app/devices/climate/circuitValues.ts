import { type HvacZone, isSame, type OpModes } from '../../../classes/Hvac/HvacZone'
import { bits } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import type { CvCircuit } from '../../../common/circuit'
import { isRecord } from '../../../common/records'
import type { Services } from '../../services'
import { floorReaders } from './floorHeatValues'
import type { HvacSvc } from './hvacSvc'
import { showDeviceKey } from './indicators'
import { chooseButtons, chooseThermostats } from './roomLists'

declare module '../../../common/circuit' {
  interface CvCircuit {
    aqEnabled?: unknown
    hpEnabled?: unknown
    newRefName?: unknown
    newAirConCtrl?: unknown
    threeSp?: unknown
    speed?: unknown
    time?: unknown
    maxRoomsOnGen?: unknown
  }
}

/** What a variable of the coach tells of its climate. */
export interface Told {
  variable: CvCircuit
  room: string
  /** 0 also where the module has none to tell. */
  value: number
  state: boolean
  data: CanData
}

/** How a variable is read that concerns more than one zone, by its type without "hvac". */
const readers: Record<string, (hvacSvc: HvacSvc, told: Told) => void> = {
  thermostats: (hvacSvc, { variable, state }) => chooseThermostats(hvacSvc, variable, state),
  buttons: (hvacSvc, { variable, state, value }) => chooseButtons(hvacSvc, variable, state, value),
  aircon: (hvacSvc, { variable, state }) => state && replaceAirConditioners(hvacSvc, variable),
  fanspeed: (hvacSvc, { variable, data }) => hvacSvc.fanSpeed([variable.room ?? []].flat(), data, variable),
  externaldevicestatus: (hvacSvc, { room, variable, value }) => showDeviceKey(hvacSvc, room, variable.refName, value),

  indicator(hvacSvc, { variable, value, data }) {
    hvacSvc.indicators[variable.refName] ??= variable
    hvacSvc.processIndicators(Object.assign([...data], { 2: value }), variable)
  },

  floorheatopt({ Hvac: { floorHeat } }, { state }) {
    if (floorHeat) floorHeat.hidden = !state
  },

  schedulemode(hvacSvc, { state }) {
    hvacSvc.showScheduleMode = state
  },
}

const NIGHT = 0x0b
const DEHUMIDIFY = 0x0a
const modeNames = ['Off', 'Cool', 'Heat', 'Auto']

/** The same for what tells of one zone. */
const zoneReaders: Record<string, (zone: HvacZone, told: Told, services: Services) => void> = {
  hptoggle: chooseHeat,

  heatpump({ statuses }, { state }, { choices }) {
    choices.report(statuses, { heatPumpStatus: state })
  },

  aquahot({ statuses }, { state }, { choices }) {
    choices.report(statuses, { aquaHotStatus: state })
  },

  secondstageheat(zone, { state }) {
    zone.secondStageHeat = Boolean(zone.heatable) && state
  },

  slider(zone, { value }, { choices }) {
    choices.report(zone, { fanValue: value })
    // The key of the automatic speed then goes off.
    if (value) choices.report(zone.statuses, { fanSp: 'fanSlider' })
  },

  modes(zone, { room, value }, services) {
    zone.isManualFan = bits(value, 4, 1) ? 'manual' : 'auto'
    services.choices.report(zone.statuses, { coolStatus: bits(value, 0, 1) === 1 })
    zone.nightStatus = value === NIGHT
    zone.dehumidStatus = value === DEHUMIDIFY
    const isShed = areShed(services, `${room}AC`)
    zone.nightIndicator = zone.nightStatus && !isShed
    zone.dehumidIndicator = zone.dehumidStatus && !isShed
  },

  opmode(zone, { value }, services) {
    showMode(services, zone, value)
    zone.opMode ??= { zone: 'off', AHZone: 'off', HPZone: 'off' }
  },

  greeopmode(zone, { room, value }, services) {
    showMode(services, zone, value)
    zone.dehumidStatus = value === DEHUMIDIFY
    zone.dehumidIndicator = zone.dehumidStatus && !areShed(services, `${room}AC`, `${room}DehumidStatus`)
  },
}

/** The configuration variables that concern the climate. */
export const circuitValues = {
  processCV(this: HvacSvc, variable: CvCircuit, data: CanData): void {
    const { RootState, evalSvc } = this.services
    const type = String(variable.type).toLowerCase().replace('hvac', '')
    if (this.showScheduleMode && type !== 'schedulemode') return
    const value = data[2] === 0xff ? 0 : data[2]
    variable.state = value !== 0
    evalSvc.circuitStateConditional(variable)

    const { room = '' } = variable
    const told = { variable, room, value, state: Boolean(variable.state), data }
    const zone = this.climateZones[room]
    const floor = this.Hvac.floorHeat?.zones?.[room]
    readers[type]?.(this, told)
    if (zone) zoneReaders[type]?.(zone, told, this.services)
    if (zone) this.checkCompressorFanSpeedsConditional(zone)
    if (floor) floorReaders[type]?.(floor, told, this.services)
    RootState.hvacButtons = this.hvacButtons
    judgeMessages(this.services)
  },

  /** Whether the burner of the hydronic heater runs; configurations ask for it. */
  fuelSourceStatus(this: HvacSvc, [load, , state]: CanData): void {
    if (isSame(this.Hvac.aquahotBurner?.circuit, load)) this.aquahotBurner = state === 1
  },
}

/** Shows a mode; undefined for a value that is none of them. */
function showMode({ choices }: Services, zone: HvacZone, value: number): void {
  zone.opMode = modeNames[value]
  if (!zone.opMode) return
  choices.report(zone.statuses, {
    off: zone.opMode === 'Off',
    coolStatus: zone.opMode === 'Cool',
    auto: zone.opMode === 'Auto',
  })
}

/** Where a zone has both kinds of heat, a variable says which of them runs when it heats. */
function chooseHeat(zone: HvacZone, { variable, value }: Told, { choices }: Services): void {
  const { statuses } = zone
  zone.hpToggle = heatAt(value, variable)
  if (isRecord(zone.opMode)) choices.report(zone.opMode as OpModes, { zone: zone.hpToggle })
  if (zone.delayStatus) {
    console.warn('HP toggle will be processed with FFE2')
    return
  }
  const heats = (statuses.aquaHotStatus || statuses.heatPumpStatus) && statuses.auto === false && !statuses.coolStatus
  choices.report(statuses, {
    heatPumpStatus: heats && zone.hpToggle === 'heatPump',
    aquaHotStatus: heats && zone.hpToggle !== 'heatPump',
  })
}

function heatAt(value: number, { aqEnabled, hpEnabled }: CvCircuit): HvacZone['hpToggle'] {
  if (aqEnabled !== undefined && hpEnabled !== undefined) {
    return value === aqEnabled ? 'aquaHot' : value === hpEnabled ? 'heatPump' : ''
  }
  if (value === 0) return ''
  return value === 2 ? 'aquaHot' : 'heatPump'
}

/** Whether energy management has switched off all of these loads that the coach has. */
function areShed({ RootState }: Services, ...names: string[]): boolean {
  const loads = names.flatMap(name => RootState.circuits[name] ?? [])
  return loads.length > 0 && loads.every(({ shed }) => shed)
}

/** A coach may have another air conditioner than usual, or have it in another room. */
function replaceAirConditioners({ Hvac }: HvacSvc, variable: CvCircuit): void {
  const [rooms, names, makes] = [variable.room, variable.newRefName, variable.newAirConCtrl].map(
    given => [given ?? []].flat() as string[],
  )
  for (const [name, list] of Object.entries({ NEWREFNAME: names, NEWAIRCONCTRL: makes })) {
    if (!list.length || list.length === rooms.length) continue
    console.error(`ERROR. SIZE OF ${name} AND ROOM ARRAYS DO NOT MATCH IN ${variable.refName}`)
    return
  }
  for (const unit of Object.values(Hvac.AirCon ?? {})) {
    const place = rooms.indexOf(unit.refName)
    unit.refName = names[place] ?? unit.refName
    unit.controller = makes[place] ?? unit.controller
  }
}

/** Some messages of the configuration depend on what its climate variables say. */
function judgeMessages({ messageCenterSvc }: Services): void {
  const messages = Object.entries(messageCenterSvc.additionalMessages)
  const keys = messages.filter(([, { refName = '' }]) => /hvac/i.test(refName)).map(([key]) => key)
  if (keys.length) messageCenterSvc.processWarning(keys)
}
