/*
 * Hands the circuits of a coach to the device services by type. parseObject enters a circuit in
 * RootState.circuits and then calls the handler found under its type, so a handler can count on a
 * checked refName and on that entry. Handlers complete the record in place, and where they file
 * the record itself, a state written to it later is seen by every holder. Where several buttons
 * work one seat or utility, the first becomes the shared record and later ones only add an entry
 * to it, so their order in the document counts. Old entries are gone by then, since makeCoach runs
 * dataReset first.
 */
import type { Circuit } from '../../common/circuit'
import { fieldOf, isName, isRecord, registry } from '../../common/records'
import type { Indicator } from '../devices/climate/indicators'
import type { VentFan } from '../devices/climate/VentFan'
import { DC_LOAD, DIMMER, type Light, type LightDimmer, type LightMasterGroups } from '../devices/lighting/Light'
import { isDump } from '../devices/tanks/tankDumps'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { addDimmedLoads } from './loads'
import {
  buildCareFreeAwning,
  buildDoorLock,
  buildingBedLift,
  buildingLift,
  buildMachine,
  buildSlideLock,
  buildSlideOrAwning,
  getDirection,
} from './machinery'
import { standFor, without } from './refNames'

/**
 * A circuit whose type is a list gets here once for each type, with circuit.type set to that one
 * during the call. An error thrown by a handler is caught and reported in forEachCircuit, so the
 * circuits after it are still read.
 */
type Kind = (loader: ConfigLoaderSvc, circuit: Circuit) => void

/**
 * How a circuit of each type reaches the service of its family, once it is in `circuits` of `RootState`. Circuits of any
 * other type are only there.
 */
export const circuitKinds: Record<string, Kind> = {
  light: addLight,
  rgb: addLight,

  lightUtility({ services: { dgnSvc } }, circuit) {
    dgnSvc.lightUtilities[circuit.refName] = circuit
  },

  rgbMode({ services: { lightSvc } }, circuit) {
    const zone = String(fieldOf(circuit, 'zone'))
    lightSvc.rgbModes[zone] ??= registry()
    lightSvc.rgbModes[zone][circuit.refName] = circuit
  },

  // There is a single place for it, so the last such circuit read is the one that counts.
  lightDimmer({ services: { lightSvc } }, circuit) {
    lightSvc.lightDimmer = circuit as LightDimmer
  },

  seating(loader, circuit) {
    const { seatingSvc } = loader.services
    if (circuit.function === 'control') addSeatControl(loader, circuit)
    if (circuit.function === 'temp') {
      // A hidden circuit does not open the page by itself, but it is still filed below.
      if (!circuit.hide) seatingSvc.availablePage('temp', true)
      seatingSvc.seatingTemp[circuit.refName] = circuit
    }
  },

  seatingStatus({ services: { seatingSvc } }, circuit) {
    seatingSvc.seatingStatus[circuit.refName] = circuit
  },

  fuelSource({ services: { hvacSvc } }, circuit) {
    hvacSvc.fuelSource[circuit.refName] = circuit
  },

  hvacIndicator: addIndicator,

  fanSlider({ services: { hvacSvc } }, circuit) {
    hvacSvc.sliderCircuit = circuit
  },

  genHvacOvrde({ services: { hvacSvc } }, circuit) {
    hvacSvc.hvacOvrdeMessage = circuit.message as string | undefined
  },

  hvacUtilities({ services: { RootState, dgnSvc } }, circuit) {
    // parseObject has already registered the circuit under its longer name, so both names lead to
    // the same record. A circuit that already has the short name keeps it.
    circuit.refName = without(circuit.refName, 'Toggle')
    // Its states are written by the name that it has from now on.
    RootState.circuits[circuit.refName] ??= circuit
    circuit.enabled ??= true
    dgnSvc.hvacUtilities[circuit.refName] = circuit
    dgnSvc.systems.hvacUtilities = true
  },

  fan: addFan,

  inverterPower({ services: { powerSvc } }) {
    powerSvc.inverterPowerButton = true
  },

  acPowerUtils({ services: { powerSvc } }, circuit) {
    powerSvc.acUtils[circuit.refName] = circuit
  },

  dcPowerUtils({ services: { powerSvc } }, circuit) {
    powerSvc.dcUtils[circuit.refName] = circuit
  },

  dcDimEMS: addDimmedLoads,

  tankManagement({ services: { tankSvc } }, circuit) {
    // A dump that has setWarning is filed by name like the rest instead of being processed as a
    // dump.
    if (isDump(circuit) && !circuit.setWarning) tankSvc.processTankDumps(circuit)
    else tankSvc.tankManagement[circuit.refName] = circuit
  },

  homeUtilities: addHomeUtility,

  awningContol({ services: { RootState, dgnSvc } }, circuit) {
    dgnSvc.awningControls[circuit.refName] = circuit
    RootState.hasAwningControls = true
  },

  machine: buildMachine,
  slideLock: buildSlideLock,
  doorLock: buildDoorLock,
  slide: buildSlideOrAwning,
  enhancedSafetySlide: buildSlideOrAwning,
  awning: buildSlideOrAwning,
  careFreeAwning: buildCareFreeAwning,
  lift: buildingLift,
  bedlift: buildingBedLift,
}

function addLight({ services: { lightSvc } }: ConfigLoaderSvc, light: Circuit): void {
  light.lightName = light.name
  light.stateChange = false
  light.value = 100
  lightSvc.lights[light.refName] = light as Light
  lightSvc.lightCircuits.push(light.circuit as number)
  addToMasters(light, lightSvc.lightMasterGroups)
}

/** Lights are switched together by room and by location, four neighbouring circuits to a group. */
function addToMasters(light: Circuit, { room, location }: LightMasterGroups): void {
  const { refName, circuit = 0, messagePGN = DIMMER } = light
  // A light without a room joins no group at all, not even that of its location.
  if (!light.room || circuit <= 0) return
  // Circuits 1 to 4 give group 129 and 5 to 8 give 130: for circuit 8, 7 / 4 is 1.75, cut to 1,
  // plus 129.
  const group = Math.trunc((circuit - 1) / 4) + 129
  for (const [places, place] of [[room, light.room] as const, [location, light.location] as const]) {
    if (!place) continue
    places[place] ??= {}
    const groups = places[place]
    groups[group] ??= []
    // notInRoomMaster keeps a light out of its room's group only; it still joins that of its
    // location. Lights on DC_LOAD go into one list for the whole place instead, whatever their
    // number.
    if (messagePGN === DIMMER && !(places === room && light.notInRoomMaster)) groups[group].push(refName)
    if (messagePGN === DC_LOAD) {
      groups.dcLoad ??= []
      groups.dcLoad.push(refName)
    }
  }
}

/** "frontSeatReclineUp" is the direction "Up" of the control "Recline" of the seat "frontSeat". */
function addSeatControl(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const { seatingSvc } = loader.services
  if (!circuit.hide) seatingSvc.availablePage('control', true)
  const button = getDirection(loader, circuit)
  if (!button) {
    loader.reportCircuit(circuit, 'seating', 'direction not defined in seating', 10)
    return
  }
  const control = isName(circuit.control) ? circuit.control : ''
  const name = without(button.refName, control)
  // For "frontSeatReclineUp" the seat is "frontSeat", and its systems get Recline: { Up:
  // "frontSeatReclineUp" }. A later "frontSeatReclineDown" adds Down to the same record.
  if (!seatingSvc.seatingControls[name]) {
    standFor(circuit, button.name)
    seatingSvc.seatingControls[name] = circuit
  }
  const seat = seatingSvc.seatingControls[name]
  seat.systems ??= registry()
  const systems = seat.systems as Record<string, Record<string, string>>
  systems[control || 'unknown'] ??= registry()
  systems[control || 'unknown'][button.direction] = circuit.refName
}

/** "frontFanHighStatus" tells of the high speed of the front fan, unless the circuit says otherwise. */
function addIndicator({ services: { hvacSvc } }: ConfigLoaderSvc, circuit: Indicator): void {
  const { refName } = circuit
  const has = (word: string) => refName.includes(word)
  // The first word of this list that the name contains wins, and upper and lower case matter. A
  // speed is looked for only if the system is "Fan".
  const system = circuit.system || ['HP', 'AC', 'AH', 'Fan'].find(has)
  const speed = system === 'Fan' ? ['Low', 'Med', 'High'].find(has) : undefined
  circuit.system = system
  if (speed) circuit.speed = speed
  circuit.room ||= without(refName, speed ?? '', system ?? '', 'Status')
  hvacSvc.indicators[refName] = circuit
}

function addFan({ services: { dgnSvc, ventFanSvc } }: ConfigLoaderSvc, fan: VentFan): void {
  dgnSvc.hasFans = true
  fan.upName ??= 'Up'
  fan.downName ??= 'Down'
  // This default is taken whole or not at all: a document that gives only some of these switches
  // does not get the others filled in.
  fan.powerControls ??= { onUp: true, offDown: true, downOff: true, upOn: true }
  // The answers of ventFanSvc come after the spread, so they win over attributes of the same name
  // in the document, while its other attributes stay. During these calls fan.attribute is still
  // what the document gave.
  fan.attribute = {
    ...fan.attribute,
    hasTimer: ventFanSvc.hasFanTimer(fan),
    hasIntakeAndExaust: ventFanSvc.hasIntakeAndExaust(fan),
    hasSpeedSelection: ventFanSvc.fanHasSpeedSelection(fan),
    hasLid: ventFanSvc.fanHasLid(fan.refName),
    hasToggleablePower: ventFanSvc.fanPowerToggleable(fan),
    isValidFan: ventFanSvc.isValidFan(fan),
    hasFanModes: ventFanSvc.fanHasModes(fan),
  }
  ventFanSvc.fans[fan.refName] = fan
}

/** The buttons of one utility stand side by side; the first brings the record that they share. */
function addHomeUtility(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const { dgnSvc } = loader.services
  if (!circuit.hide) dgnSvc.systems.homeScreenUtilities = true
  const button = getDirection(loader, circuit)
  if (!button) {
    loader.reportCircuit(circuit, 'homeUtilities', 'direction not defined in homeUtilities', 10)
    return
  }
  const { direction, displayName } = button
  // The indicator is read before the shared record is touched: for the first button that record is
  // this very circuit, and its secondaryIndicator is replaced below.
  const { refName, secondaryIndicator: indicator } = circuit
  if (!dgnSvc.homeScreenUtilities[button.refName]) {
    standFor(circuit, button.name)
    circuit.directions ??= []
    dgnSvc.homeScreenUtilities[button.refName] = circuit
  }
  const utility = dgnSvc.homeScreenUtilities[button.refName]
  const buttons = utility.directions as object[]
  if (indicator) {
    buttons.push({ refName, direction, indicator })
    // The first indicator stands for the whole utility: it is a plain name at first and a record
    // from then on, whose refName later buttons keep. If the first button had none, the next one
    // that has an indicator provides it.
    const configured = utility.secondaryIndicator
    utility.secondaryIndicator = {
      refName: isRecord(configured) ? configured.refName : (configured ?? indicator),
      color: 'rgba(0,0,0,1.0)',
    }
  } else {
    buttons.push({ refName, direction, displayName })
  }
}
