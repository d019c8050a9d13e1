import { Truma } from '../../../classes/Heaters/Truma'
import { type HvacZone, isSame, type OpModes } from '../../../classes/Hvac/HvacZone'
import { bits } from '../../../common/bytes'
import type { CanData } from '../../../common/can'
import type { CvCircuit } from '../../../common/circuit'
import { isRecord } from '../../../common/records'
import { holds } from '../../state/conditions'
import { fanIn, isFanAuto, readFan } from './fanSpeeds'
import type { HvacSvc } from './hvacSvc'

/** What a thermostat says of the zone that it serves, or of a part of it. */
interface Status {
  data: CanData
  room: string
  zone: HvacZone
  /** The hydronic heat, the heat pump, or the mode that the configuration adds; an empty text for the zone itself. */
  part: string
}

const [OFF, COOL, HEAT, AUTO] = [0, 1, 2, 3]
/** What the air heater tells while it burns. */
const HEATER_RUNS = 0xf2
/** The operating mode of a thermostat that has none to report. */
const NO_DATA = 0xff

/**
 * The statuses of thermostats: byte 1 is the operating mode and whether the fan runs by itself, byte 2 its speed, then come
 * the set points for heat and for cooling.
 *
 * A zone may have several: one for itself, one for its hydronic heat, one for its heat pump ...
 */
export const thermostats = {
  THERMOSTAT_STATUS_1(this: HvacSvc, data: CanData): void {
    this.openBlockHeaterWindow()
    readHeaters(this, data)
    readFloor(this, data)
    const status = statusOf(this, data)
    if (status) readSetPoints(this, status)
    if (data[1] === NO_DATA) return
    readFan(this, data)
    readGatewayZone(this, data)
    if (status) readZone(this, status)
  },

  /** The block heater can be used again after every second in which neither thermostats nor air conditioners spoke. */
  openBlockHeaterWindow(this: HvacSvc): void {
    const { blockHeaterStatus } = this.services.RootState.circuits
    if (blockHeaterStatus && !this.blockHeaterWindow.running) blockHeaterStatus.disabled = false
    this.blockHeaterWindow.after(1000, () => {})
  },
}

/** Whose status it is; undefined if no zone has this thermostat, or goes by another one now. */
function statusOf(hvacSvc: HvacSvc, data: CanData): Status | undefined {
  const { additionalZones, climateZones, zones } = hvacSvc
  const key = zones[data[0]] ?? additionalZones[data[0]] ?? ''
  const part = climateZones[key] ? '' : (/(Cust|AH|HP)$/.exec(key)?.[0] ?? '')
  const room = key.slice(0, key.length - part.length)
  const zone = climateZones[room]
  const status = { data, room, zone, part }
  return zone && isInForce(hvacSvc, status) ? status : undefined
}

/** A zone may have two thermostats, of which a condition chooses one. */
function isInForce({ services }: HvacSvc, { data: [instance], room, zone }: Status): boolean {
  if (zone.altZoneCondtion === undefined) return true
  const isAlternate = holds(services, room, zone.altZoneCondtion)
  if (isSame(zone.altZone, instance)) return isAlternate
  return !isAlternate || !isSame(zone.zone, instance) || zone.fixAquaHot === true
}

function readSetPoints(hvacSvc: HvacSvc, status: Status): void {
  const { data, zone } = status
  if (isSame(zone.setTempZone, data[0]) || tellsZone(hvacSvc, status)) hvacSvc.reportSetPoints(zone, data)
}

function readZone(hvacSvc: HvacSvc, status: Status): void {
  const { data, part, room, zone } = status
  if (isSame(zone.customButton?.custZone, data[0])) {
    readCustomButton(hvacSvc, data)
  } else if (zone.delayStatus) {
    zone.delayStatus = false
    hvacSvc.services.choices.report(zone.statuses, { fanSp: fanIn(hvacSvc, room, data).fanSp })
  } else if (part !== 'Cust') {
    readModes(hvacSvc, status)
  }
}

function readCustomButton({ climateZones, services: { choices } }: HvacSvc, [instance, mode]: CanData): void {
  for (const { customButton } of Object.values(climateZones)) {
    if (customButton && isSame(customButton.custZone, instance)) choices.report(customButton, { state: mode === HEAT })
  }
}

function readModes(hvacSvc: HvacSvc, status: Status): void {
  const { data, part, room, zone } = status
  const isMain = tellsZone(hvacSvc, status)
  if (isSame(zone.HPZone, data[0])) {
    const { heatPumpStatus } = modesIn(zone, data[1])
    hvacSvc.services.choices.report(zone.statuses, { heatPumpStatus })
  }
  if (part === 'HP' && !isMain) return

  if (isMain) takeStatus(hvacSvc, status)
  const hasVariables = hvacSvc.hvacSettings && hvacSvc.hvacSettings.hvacStatuses === 'cv'
  if (!hasVariables && isSame(zone.AHZone, data[0])) readHydronicHeat(hvacSvc, status)
  hvacSvc.services.ventFanSvc.followZone(room, data)
  if (hasVariables) return

  hvacSvc.checkFanConditions(zone)
  hvacSvc.checkCompressorFanSpeedsConditional(zone)
  if (zone.genOvrdeZone !== undefined) hvacSvc.findLockedZone()
}

/** Whether a thermostat tells the state of the zone, and not only that of one heater. */
function tellsZone({ hasHeatPump }: HvacSvc, { part, zone }: Status): boolean {
  const isPumped = Boolean(hasHeatPump && zone.heatPump)
  if (part === 'HP') return isPumped || isSame(zone.HPZone, zone.zone)
  if (part === 'AH') return !isPumped && isSame(zone.AHZone, zone.zone)
  return part !== 'Cust'
}

/** Which of its keys are lit. A zone that dries its air reports cooling, and does not cool. */
function modesIn({ dehumidStatus, hpToggle }: HvacZone, operation: number) {
  const mode = bits(operation, 0, 2)
  const [isAuxiliary, isOther] = [bits(operation, 2, 1) === 1, bits(operation, 3, 1) === 1]
  return {
    off: mode === OFF || (mode === COOL && isOther),
    auto: mode === AUTO,
    heatPumpStatus: mode === HEAT && hpToggle !== 'aquaHot',
    coolStatus: mode === COOL && !isAuxiliary && !dehumidStatus,
  }
}

function takeStatus(hvacSvc: HvacSvc, status: Status): void {
  const { data, room, zone } = status
  const { Hvac, services } = hvacSvc
  const { off, ...modes } = modesIn(zone, data[1])
  const { auto, coolStatus, heatPumpStatus } = modes
  const { aquaHotStatus } = zone.statuses
  const told = { ...modes, ...fanIn(hvacSvc, room, data), off: Hvac.AirCon && off }
  hvacSvc.services.choices.report(zone.statuses, told)
  const lit = { off, auto, [zone.heatPump ? 'heatPump' : 'aquaHot']: heatPumpStatus, cool: coolStatus }
  const opMode: OpModes = {
    zone: Object.keys(lit).find(name => lit[name]) ?? 'off',
    AHZone: aquaHotStatus ? 'aquaHot' : 'off',
    HPZone: zone.HPZone !== undefined && heatPumpStatus ? 'heatPump' : 'off',
    opModeByte: data[1],
  }
  if (isRecord(zone.opMode)) hvacSvc.services.choices.report(zone.opMode as OpModes, opMode)
  else zone.opMode = opMode
  zone.fanOpMode = isFanAuto(data) ? 'auto' : 'manual'

  const { fan, manual } = zone.indicators
  fan.status = false
  const isIdle = !coolStatus && !heatPumpStatus
  if (zone.forceFanIndicatorsOn) fan.speed = isIdle && zone.statuses.fanSp !== 'Auto' ? 'On' : 'Off'
  if (manual) manual.status = isIdle && !auto

  const { status: source, cvRefName = '' } = zone.compressorFanSpeeds ?? {}
  const variable: CvCircuit | undefined = services.RootState.circuits[cvRefName]
  if (source === 'cv' && variable?.currentCan) hvacSvc.fanSpeed([room], variable.currentCan, variable)
  if (hvacSvc.thermostatCircuits?.[data[0]]?.processWarning) warnZone(hvacSvc, room)
}

/** Has the messages looked at again that concern a zone. */
function warnZone(hvacSvc: HvacSvc, room: string): void {
  for (const { warning } of Object.values(hvacSvc.services.messageCenterSvc.additionalMessages)) {
    if (!warning?.hvacWarningZones?.includes(room)) continue
    hvacSvc.processHvacWarnings(room, warning.hvacWarningMessage, warning.show)
  }
}

function readHydronicHeat(
  { Hvac, climateZones, hasHeatPump, services: { choices } }: HvacSvc,
  { data, room, zone }: Status,
): void {
  const mode = bits(data[1], 0, 2)
  const hasOwn = !isSame(zone.AHZone, zone.zone)
  // One thermostat for both heats doesn't say which of them it has taken.
  const isPumped = !hasOwn && hasHeatPump && zone.heatPump && zone.hpToggle === 'heatPump'
  const isOn = mode === HEAT && !isPumped
  const isAuto = mode === AUTO && hasOwn
  const AHZone = isOn ? 'aquaHot' : isAuto ? 'auto' : 'off'
  if (isRecord(zone.opMode)) choices.report(zone.opMode as OpModes, { AHZone })
  choices.report(zone.statuses, { aquaHotStatus: isOn })
  // One heater may serve several rooms.
  const shared = Hvac.sharedZones?.aquaHot ?? []
  const groups = Array.isArray(shared) ? [shared] : Object.values(shared)
  for (const other of groups.filter(group => group.includes(room)).flat()) {
    if (climateZones[other]?.aquaHot) choices.report(climateZones[other].statuses, { aquaHotStatus: isOn })
  }
}

// What else thermostats tell

/** Heaters with a thermostat of their own, and the rooms that show what it tells. */
function readHeaters({ climateZones, externalDevice, varioHeat }: HvacSvc, data: CanData): void {
  const [instance, operation] = data
  if (externalDevice instanceof Truma && externalDevice.zone === instance) externalDevice.thermostatStatus(data)
  if (varioHeat?.zone === instance) varioHeat.processCan(data)
  for (const zone of Object.values(climateZones)) {
    if (isSame(zone.varioHeatButtonZone, instance)) zone.varioHeatStatus = operation === HEAT
    if (isSame(zone.varioHeatIndicatorZone, instance)) zone.varioHeatIndicator = operation === HEATER_RUNS
  }
}

/** A heated floor. */
function readFloor(hvacSvc: HvacSvc, data: CanData): void {
  const { Hvac, floorHeatZoneNumbers, services } = hvacSvc
  const floor = Hvac.floorHeat?.zones?.[floorHeatZoneNumbers[data[0]]]
  if (!floor) return
  if (data[1] !== NO_DATA) services.choices.report(floor, { state: data[1] !== OFF })
  const temp = hvacSvc.setPointIn(data, 'heat')
  if (floor.components.setpoint !== 'temp' || temp === undefined) return
  services.choices.report(floor, { temp, tempCan: data })
}

/** Loads of a zone that energy management may shed. */
const loads = ['AC', 'AC2', 'HP', 'HP2', 'ACStatus', 'HPStatus']
const gatewaySpeeds: Record<number, string> = { 0: 'Auto', 50: 'Low', 200: 'High' }

/** Behind a gateway nothing says what runs in a zone. It follows from its mode and its temperature. */
function readGatewayZone(hvacSvc: HvacSvc, [instance, operation, speed]: CanData): void {
  const { climateZones, dometicCondition, dometicIndicatorZones, services } = hvacSvc
  const room = dometicIndicatorZones?.[instance] ?? ''
  const zone = climateZones[room]
  if (!zone || !holds(services, room, dometicCondition)) return
  const { FFE2FanIndicators, compressorFanSpeeds, indicators, statuses, temp } = zone
  const mode = bits(operation, 0, 4)
  const isShed = loads.some(load => services.RootState.circuits[`${room}${load}`]?.shed)
  // No number while one of them is unknown.
  const excess = Number(temp) - Number(statuses.tempSetPoint)
  indicators.AC.status = !isShed && [COOL, AUTO].includes(mode) && excess > 0
  indicators.HP.status = !isShed && [HEAT, AUTO].includes(mode) && excess < 0
  if (temp === '--') hvacSvc.zoneTempSensorErrorCall(room)
  else if (operation === OFF && FFE2FanIndicators) indicators.fan.speed = 'Off'
  else if (FFE2FanIndicators) {
    const middle = compressorFanSpeeds?.med ? 'Med' : (FFE2FanIndicators.variableFanValue ?? 'High')
    indicators.fan.speed = speed === 100 ? middle : (gatewaySpeeds[speed] ?? 'Off')
  }
}
