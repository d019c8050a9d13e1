/*
 * Builds the state of climate zones and heated floors from the configuration, together with the
 * tables that turn an instance or sensor number into a room or floor. Coach-wide settings and
 * buttons come first, then the zones, then the floors, because later steps read what earlier ones
 * have set. Records of the configuration are filled in place rather than copied, so defaults,
 * statuses and components end up in the configuration's own objects. Numbers that can't be used
 * and types that aren't known are reported, and the build goes on.
 */
import {
  type BlockHeaterInfo,
  type ClimateBlock,
  DEFAULT_HVAC_FAN_SPEEDS,
  DEFAULT_HVAC_INDICATORS,
  DEFAULT_HVAC_STATUSES,
  type FloorHeat,
  type FloorHeatComponents,
  type FloorHeatZone,
  HVAC_SYSTEMS,
  type HvacZone,
  type Instance,
} from '../../../classes/Hvac/HvacZone'
import type { ConfigRecord } from '../../../common/circuit'
import { isName, isRecord, recordsIn } from '../../../common/records'
import type { CoachConfig } from '../../config/CoachConfig'
import { roomsIn } from '../../config/document'
import { severities } from '../../config/findings'
import { initialCaps } from '../../core/filters'
import type { HvacSvc } from './hvacSvc'
import { addLockMessage } from './zoneMessages'

/** What stands among the rooms of the climate section and is none. */
const sharedTables = new Set([
  'AirCon',
  'sharedZones',
  'manipulateThermistorReadings',
  'dometicIndicatorZones',
  'floorheat',
  'floorHeat',
  'rooms',
])

/**
 * The set point "num" makes FloorHeatCtr step a floor by level instead of by temperature, and the
 * statuses "zones" make describeFloor enter it in the table of zones.
 */
const basicFloor: FloorHeatComponents = {
  setpoint: 'num',
  temperature: true,
  ambientTemp: false,
  powerButton: true,
  statuses: 'cv',
}

/** What a floor shows by its type, in lower case; any other type is basic. */
const floorTypes: Record<string, FloorHeatComponents> = {
  floorheatadvanced: { ...basicFloor, setpoint: 'temp', ambientTemp: true, statuses: 'zones' },
  floorheatnumonly: { ...basicFloor, powerButton: false },
  showtemp: { ...basicFloor, ambientTemp: true, powerButton: false },
}

/** The climate zones and heated floors of a configuration, and the tables that lead from a frame to them. */
export const climateModel = {
  /** Builds the climate of a coach; what the one before had is gone already. */
  populateHvac(this: HvacSvc, config: CoachConfig): void {
    const { RootState, messageCenterSvc } = this.services
    const block = (config.Hvac ?? {}) as ClimateBlock
    this.Hvac = block
    populateBlockHeater(this, isRecord(config.blockHeater) ? config.blockHeater : {})
    this.altThermostatObj = config.altThermostatObj as HvacSvc['altThermostatObj']
    this.dometicIndicatorZones = block.dometicIndicatorZones
    // A missing condition becomes true, while one that is false stays so.
    this.dometicCondition = block.dometicIndicatorZones?.dometicCondition ?? true
    this.hvacSettings = (config.hvacSettings as HvacSvc['hvacSettings']) ?? false
    this.hasHeatPump = Boolean(config.heatPump)
    this.varioHeatZone = config.varioHeatZone as string | undefined
    this.defaultHvacSubpage = (config.defaultHvacSubpage as string | undefined) ?? false
    this.sharedWidgetThermostats = config.sharedWidgetThermostats as string[][] | undefined
    populateButtons(this, config)
    RootState.hvacButtons = this.hvacButtons

    messageCenterSvc.addNotificationGroup('hvac', { groupTitle: 'HVAC' })
    for (const [room, record] of Object.entries(block)) {
      if (sharedTables.has(room) || !isName(room) || !isRecord(record)) continue
      // Skipped records stay in Hvac but get no statuses and no entry in climateZones.
      // showDeviceKey can still find their keys, since it looks in Hvac.
      if (record.type !== 'externalDevice' && !room.startsWith('aquahotBurner'))
        populateZone(this, room, record as object as HvacZone)
    }
    this.populateHeaters()
    // The devices that these tables describe are advanced ones.
    if (block.AirCon || block.sharedZones || block.dometicIndicatorZones) this.overAllHvacType = 'advanced'

    // Either spelling will do, and `floorHeat` wins where both are given. FloorHeatCtr reads that
    // one alone.
    block.floorHeat ??= block.floorheat as FloorHeat | undefined
    if (block.floorHeat) populateFloors(this, block.floorHeat)
    // This is the service's own table, not a copy. Its name is among the shared tables, so that a
    // second build from the same block doesn't take it for a room.
    block.rooms = this.sensorRooms
    this.thermostatCircuits = config.circuits.thermostat?.circuits ?? null
    for (const [room, { remoteTempSensorError }] of Object.entries(this.climateZones)) {
      if (remoteTempSensorError) this.zoneTempSensorErrorCall(room)
    }
  },

  /** Which of its auto and off keys a zone has; to be asked again whenever what it can do changes. */
  autoOrOffButton(this: HvacSvc, room: string): HvacZone['autoOrOff'] {
    const zone = this.climateZones[room]
    if (!zone || zone.hideAuto) return false
    const { auto, autoNoHP, roomOff } = zone.canMessages ?? {}
    // With `roomOff` as well, the answer is "both" whatever the zone can do. An auto key alone
    // needs cooling and a source of heat to choose between: a coolable zone with an AHZone that
    // isn't heatable and has no heat pump gets false.
    if (auto || autoNoHP) {
      if (roomOff) return 'both'
      const heats = (zone.heatable && zone.AHZone !== undefined) || zone.heatPump
      return zone.coolable && heats ? 'auto' : false
    }
    return roomOff ? 'off' : false
  },
}

function populateBlockHeater(hvacSvc: HvacSvc, settings: ConfigRecord): void {
  hvacSvc.services.RootState.blockHeater = Boolean(settings.enabled)
  hvacSvc.blockHeaterInfo = { on: 'Enabled', off: 'OFF', disable: false }
  // The presence of the key counts, not its value: `enabled: false` with `onText: 'Heat'` leaves
  // blockHeater false but still takes "Heat" for its text.
  if (!('enabled' in settings)) return
  const { onText: on = 'Enabled', offText: off = 'OFF', disable = false, disableConditions } = settings
  const info = { on, off, disable, conditions: disableConditions ?? { ac: true } }
  // The settings are spread first, so that the defaults worked out above replace fields left
  // undefined.
  hvacSvc.blockHeaterInfo = { ...settings, ...info } as BlockHeaterInfo
}

function populateButtons(hvacSvc: HvacSvc, config: CoachConfig): void {
  const { services } = hvacSvc
  hvacSvc.thermostats = roomsIn(services, config, 'thermostats')
  // Without buttons of its own, a coach uses the very array of its thermostats, so the move below
  // shows in both.
  hvacSvc.hvacButtons = roomsIn(services, config, 'hvacButtons') ?? hvacSvc.thermostats
  const floor = hvacSvc.hvacButtons?.indexOf('floorheat') ?? -1
  // The floors go last and get the spelling used elsewhere: floorheat, front, rear becomes front,
  // rear, floorHeat. The current zone is picked after this, so it is front here.
  if (floor >= 0) {
    hvacSvc.hvacButtons?.splice(floor, 1)
    hvacSvc.hvacButtons?.push('floorHeat')
  }
  hvacSvc.singleZone = services.dgnSvc.singleZone(hvacSvc.hvacButtons) !== false
  hvacSvc.currentHvacZone = hvacSvc.hvacButtons?.[0] ?? 'front'
}

function populateZone(hvacSvc: HvacSvc, room: string, zone: HvacZone): void {
  const { climateZones, fanZones, zones } = hvacSvc
  // Must come before autoOrOffButton, which looks the zone up by its room.
  climateZones[room] = zone
  zone.refName ??= room
  // The first of several zones stands for them: `zones: [3, 4]` gives 3. The number table below
  // relies on it.
  zone.zone = zone.zones?.[0] ?? zone.zone
  for (const rooms of ['hvacRoomsToSync', 'hvacHPRoomsToSync', 'hvacAHRoomsToSync'] as const) {
    // One name, a list or nothing all become a list. On a bare string, the `includes` of a sync
    // would also match a part of a longer room name.
    zone[rooms] = [zone[rooms] ?? []].flat().filter(isName)
  }
  if (zone.hasSlider) {
    zone.minFanSliderValue = sliderValue(hvacSvc, zone.minFanSliderValue ?? 5)
    zone.fanSliderStepValue = sliderValue(hvacSvc, zone.fanSliderStepValue ?? 5)
  }
  if (zone.canMessages) {
    zone.compressorFanSpeeds ??= { ...DEFAULT_HVAC_FAN_SPEEDS }
    zone.heatPumpText ??= 'Heat Pump'
    zone.coolText ??= 'Cool'
    // Capabilities are settled before the keys are chosen, because a condition still in text form
    // would count as true there.
    for (const system of HVAC_SYSTEMS) evaluateCapability(hvacSvc, zone, system)
    zone.autoOrOff = hvacSvc.autoOrOffButton(room)
  }
  // Each zone needs objects of its own, since statuses are changed in place; shared ones would
  // show one room's mode in the others.
  zone.indicators = structuredClone(DEFAULT_HVAC_INDICATORS)
  zone.statuses = { ...DEFAULT_HVAC_STATUSES }
  addToSensor(hvacSvc, zone.thermostatCircuit, room)

  // The suffix tells which thermostat of the room a frame belongs to. If front has 1 as both
  // `zone` and `AHZone`, `zones[1]` ends up as "frontAH".
  const numbers: [Instance | undefined, string][] = [
    [zone.altZone, room],
    [zone.zone, room],
    [zone.custZone, `${room}Cust`],
    [zone.AHZone, `${room}AH`],
    [zone.HPZone, `${room}HP`],
  ]
  // Where two have one number, the later one gets its frames.
  for (const [number, key] of numbers) if (number !== undefined) zones[Number(number)] = key

  if (zone.fanZone !== undefined) fanZones[Number(zone.fanZone)] = room

  addMessages(hvacSvc, room, zone)
  addTm510Zone(hvacSvc, room, zone)
  describeZone(hvacSvc, zone)
}

function sliderValue({ services }: HvacSvc, value: unknown): HvacZone['minFanSliderValue'] {
  if (!isRecord(value)) return value as number | string
  return services.evalSvc.processHvacConditional(value).condition
}

/**
 * Replaces a condition in text form by its result, once per build. If evaluating throws, the text
 * stays and the remaining zones are still built.
 */
function evaluateCapability({ services }: HvacSvc, zone: HvacZone, system: (typeof HVAC_SYSTEMS)[number]): void {
  const condition = zone[system]
  if (typeof condition !== 'string') return
  try {
    zone[system] = services.evalSvc.eval(condition) as boolean
  } catch (error) {
    console.error('Hvac eval', error)
  }
}

/** Some sensors measure for several rooms and floors. */
function addToSensor({ sensorRooms }: HvacSvc, sensor: Instance | undefined, room: string): void {
  if (sensor === undefined) return
  const rooms = sensorRooms[Number(sensor)] ?? []
  // The set keeps a room from being listed twice when it is added again for the same sensor.
  sensorRooms[Number(sensor)] = [...new Set([...rooms, room])]
}

function addMessages(hvacSvc: HvacSvc, room: string, zone: HvacZone): void {
  const { messageCenterSvc } = hvacSvc.services
  const name = initialCaps(zone.messageCenterRoom ?? hvacSvc.nameOf(room))
  messageCenterSvc.addNotification('hvac', `${room}tempSensor`, sensorMessage(`${name} Temp Sensor`))
  if (zone.genOvrdeZone !== undefined) addLockMessage(hvacSvc, room, name)
}

function sensorMessage(title: string) {
  const text = `${title} Error!`
  return { level: 1, messageCenterDisplay: false, title: `${title} `, message: text, marquee: text }
}

function addTm510Zone({ tm510Zones }: HvacSvc, room: string, { tm510Zone, refName }: HvacZone): void {
  if (tm510Zone === undefined) return
  const number = Number.parseInt(String(tm510Zone), 10)
  if (typeof tm510Zone !== 'string') {
    console.warn('Invalid tm510Zone in', room, 'zone must be a string.')
  } else if (!(number >= 1 && number <= 4)) {
    console.warn('Invalid tm510Zone in', room, 'zones must be between 1 and 4.')
  } else {
    tm510Zones[number] = refName
  }
}

function describeZone(hvacSvc: HvacSvc, zone: HvacZone): void {
  const type = String(zone.type ?? 'advanced').toLowerCase()
  zone.components = { setpoint: true, temperature: true, statuses: 'zones' }
  if (type === 'basic') zone.components = { setpoint: false, temperature: false, statuses: 'circuits' }
  if (type === 'basic' || type === 'advanced') {
    // One advanced zone makes the whole coach advanced, and a basic one after it doesn't take that
    // back.
    if (hvacSvc.overAllHvacType !== 'advanced') hvacSvc.overAllHvacType = type
    return
  }
  console.error('There is no Hvac type for', zone)
  // A zone of unknown type keeps the components of an advanced one, and the error goes to the list
  // of the socket service.
  hvacSvc.services.SocketSvc.compiledErrors.push({
    severity: severities.serious,
    object: zone,
    type: zone.type,
    error: 'No HVAC type defined',
    score: 20,
  })
}

function populateFloors(hvacSvc: HvacSvc, floorHeat: FloorHeat): void {
  const { dgnSvc, messageCenterSvc } = hvacSvc.services
  // Written back so that the floors FloorHeatCtr lists are those prepared here; it reads their
  // components without a check.
  floorHeat.zones = recordsIn(floorHeat.zones)
  const floors = Object.entries(floorHeat.zones)
  messageCenterSvc.addNotificationGroup('floorheatErr', { groupTitle: 'Floor Heat' })
  for (const [name, floor] of floors) {
    const refName = `${name}FloorHeat`
    // State true keeps the floor visible in FloorHeatCtr. Any such entry also makes the options,
    // not `hide`, decide there which floors are shown.
    if (floor.disable) dgnSvc.disableOptions[refName] = { refName, disable: floor.disable, state: true }
    addToSensor(hvacSvc, floor.thermostatCircuit, `floorHeat${name}`)
    hvacSvc.floorHeatZoneNumbers[Number(floor.zone)] = name
    const title = floors.length === 1 ? '' : initialCaps(floor.display ?? name)
    messageCenterSvc.addNotification(
      'floorheatErr',
      `${name}floortempSensor`,
      sensorMessage(`${title} Floor Temp Sensor`),
    )
    // Floors start as off, whatever the configuration says; the choice of commands in FloorHeatCtr
    // depends on this.
    floor.state = false
    describeFloor(hvacSvc, name, floor)
  }
}

function describeFloor({ zones }: HvacSvc, name: string, floor: FloorHeatZone): void {
  const type = String(floor.type).toLowerCase()
  floor.components = { ...(floorTypes[type] ?? basicFloor) }
  // Floors come after the climate zones, so a floor takes over a number they share: bath with zone
  // 5 sets `zones[5]` to "floorheatbath".
  if (floor.components.statuses === 'zones') zones[Number(floor.zone)] = `floorheat${name}`
}
