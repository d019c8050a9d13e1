import { Awning } from '../../classes/Awning/Awning'
import { CareFreeAwning } from '../../classes/Awning/CareFreeAwning'
import type { ButtonGroup } from '../../classes/Machinery/ButtonGroup'
import { EnhancedSafetySlide } from '../../classes/Slide/EnhancedSafetySlide'
import { Slide } from '../../classes/Slide/Slide'
import { ValidSystem } from '../../classes/Slide/ValidSystem'
import { actionOf, type Circuit } from '../../common/circuit'
import { fieldOf, isName, isRecord } from '../../common/records'
import type { DoorLock, Lift, Machine } from '../devices/exterior/Machinery'
import type { CoachConfig } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { severities } from './findings'
import { directionOf, standFor, without } from './refNames'

/** The words by which the buttons of a machine differ, and the fields in which the machine keeps their refNames. */
const machineButtons = { Extend: 'ext', Retract: 'ret', Stop: 'stop' }
const slideLockButtons = { Lock: 'lock', Unlock: 'unlock' }
const doorLockButtons = { Lock: 'lockRef', Unlock: 'unlockRef' }
const bedLiftButtons = { Up: 'up', Down: 'down' }

const touches = ['press', 'pressRelease', 'hold', 'holdRelease'] as const

/** One button of something that has several. */
interface Direction {
  /** What it belongs to. */
  refName: string
  name: string | undefined
  direction: string
  displayName: unknown
}

/**
 * Puts machines together from the circuits of their buttons.
 *
 * A machine is known by what the refNames of its buttons have in common. The circuit of the first button stands for it.
 */
export function buildMachine(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const { RootState, dgnSvc } = loader.services
  if (!circuit.hide) RootState.hasMachine = true
  circuit.circuitDiagStatus = false
  const machine = groupButton(dgnSvc.machines, circuit, machineButtons)
  if (!machine) return
  if ('bedLift' in circuit) machine.bedLift = circuit.bedLift as Machine['bedLift']
  if ('dmBedRaisedStatus' in circuit) machine.dmBedRaisedStatus = false
}

export function buildSlideLock(loader: ConfigLoaderSvc, circuit: Circuit): void {
  groupButton(loader.services.dgnSvc.slideLocks, circuit, slideLockButtons)
}

export function buildDoorLock(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const { RootState, backendSvc, dgnSvc } = loader.services
  RootState.doorLocks = true
  if (RootState.moduleType === 'vardane') backendSvc.views.doorLocks = true
  const { doorLocks } = dgnSvc
  let lock = groupButton(doorLocks, circuit, doorLockButtons)
  if (!lock) {
    doorLocks[circuit.refName] ??= circuit as DoorLock
    lock = doorLocks[circuit.refName]
  }
  if (circuit.delay === undefined) lock.delay = 0
}

export function buildingLift(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const { lifts } = loader.services.dgnSvc
  const button = getDirection(loader, circuit)
  if (!button) return
  if (!lifts[button.refName]) {
    loader.services.exteriorSvc.hasLifts = true
    standFor(circuit, button.name)
    circuit.directions ??= {}
    lifts[button.refName] = circuit as Lift
  }
  lifts[button.refName].directions[button.direction] = circuit.refName
}

export function buildingBedLift(loader: ConfigLoaderSvc, circuit: Circuit): void {
  if (loader.services.RootState.moduleType === 'vardane') {
    circuit.type = 'lift'
    buildingLift(loader, circuit)
  } else {
    groupButton(loader.services.dgnSvc.bedLift, circuit, bedLiftButtons)
  }
}

/** Some editions keep a TV lift as a record of its own, with the commands of both directions. */
export function buildingTvLift(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const { backendSvc, dgnSvc } = loader.services
  if (circuit.name === undefined) {
    const error = 'The name of a TV lift failed to be processed'
    loader.reportCircuit(circuit, String(circuit.type), error, 10, severities.serious)
    return
  }
  const refName = without(circuit.refName, 'Down', 'Up')
  standFor(circuit, without(circuit.name || circuit.refName, 'Down', 'Up'))
  backendSvc.tvList[refName] ??= { ...circuit, refName, up: {}, down: {} }
  const lift = backendSvc.tvList[refName]
  const commands = lift[circuit.refName.includes('Up') ? 'up' : 'down']
  for (const touch of touches) if (touch in circuit) commands[touch] = actionOf(circuit, touch)
  if (!lift.hide) dgnSvc.systems.hasTvLift = true
}

export function buildSlideOrAwning(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const { dgnSvc, exteriorSvc } = loader.services
  const isAwning = circuit.type === 'awning'
  if (isAwning) exteriorSvc.hasAwnings = true
  else exteriorSvc.hasSlides = true
  const groups: ButtonGroup[] = isAwning ? dgnSvc.awnings : dgnSvc.slides
  let group = groups.find(group => group.includes(circuit))
  if (!group) {
    getAttributesFromSlidesAndAwnings(loader, circuit)
    group = isAwning ? new Awning(circuit) : new (circuit.type === 'slide' ? Slide : EnhancedSafetySlide)(circuit)
    groups.push(group)
  }
  group.initialize(circuit)
}

/** A floor plan may give the first button of a slide or awning a name, place and visibility of its own. */
function getAttributesFromSlidesAndAwnings(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const plan = loader.services.RootState.selectedFloorPlan?.toLowerCase() ?? ''
  const usual = { name: undefined, priority: 1, hide: false, diagName: '' }
  for (const [field, value] of Object.entries(usual)) {
    Object.assign(circuit, { [field]: fieldOf(circuit, `${plan}${field}`) || fieldOf(circuit, field) || value })
  }
}

/** An awning that tells its position. One circuit holds all of its buttons. */
export function buildCareFreeAwning(loader: ConfigLoaderSvc, circuit: Circuit): void {
  const { RootState, dgnSvc, exteriorSvc } = loader.services
  const { ext, ret, stop } = circuit
  if (!isButton(ext) || !isButton(ret)) {
    loader.reportCircuit(circuit, 'careFreeAwning', 'ext or ret not defined', 10)
    return
  }
  exteriorSvc.hasAwnings = true
  const awning = new CareFreeAwning(circuit)
  awning.priority = (circuit.priority as number | undefined) ?? dgnSvc.awnings.length
  for (const button of [ext, ret, stop].filter(isButton)) {
    awning.initialize(button)
    RootState.circuits[button.refName] = button
  }
  dgnSvc.awnings.push(awning)
}

/** Slide rooms with inflatable seals, which a controller of their own drives. */
export function populateValidSlides({ services }: ConfigLoaderSvc, { validSlides }: CoachConfig): void {
  if (!validSlides?.slides) return
  const { exteriorSvc } = services
  const { slides, hide } = validSlides
  if (!hide) exteriorSvc.hasSlides = true
  exteriorSvc.validSystem = new ValidSystem(slides, hide)
}

/** Which button of what a circuit is; nothing if its refName tells no direction. */
export function getDirection(loader: ConfigLoaderSvc, circuit: Circuit): Direction | undefined {
  const { refName, name, buttonName } = circuit
  const direction = directionOf(refName)
  if (!direction) {
    loader.reportCircuit(circuit, undefined, 'No direction found', 10)
    return undefined
  }
  return {
    refName: without(refName, direction),
    name: name && without(name, direction),
    direction,
    displayName: buttonName,
  }
}

/** Files a button with its machine, under the field that its word stands for; nothing if its refName holds no word. */
function groupButton<Kind extends Circuit>(
  machines: Record<string, Kind>,
  circuit: Circuit,
  buttons: Record<string, string>,
): Kind | undefined {
  const { refName, name } = circuit
  const words = Object.keys(buttons)
  const held = words.filter(word => refName.includes(word))
  if (held.length === 0) return undefined
  const common = without(refName, ...words)
  if (!machines[common]) {
    if (name) standFor(circuit, without(name, ...words))
    machines[common] = circuit as Kind
  }
  // "doorStopRetract" retracts a machine that is called "doorStop". Taken for its stop, nothing would ever lock it.
  const meant = held.filter(word => word !== 'Stop' || held.length === 1 || refName.endsWith(word))
  Object.assign(machines[common], Object.fromEntries(meant.map(word => [buttons[word], refName])))
  return machines[common]
}

function isButton(value: unknown): value is Circuit {
  return isRecord(value) && isName(value.refName)
}
