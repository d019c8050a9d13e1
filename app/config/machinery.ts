import { Awning } from '../../classes/Awning/Awning'
import { CareFreeAwning } from '../../classes/Awning/CareFreeAwning'
import type { ButtonGroup } from '../../classes/Machinery/ButtonGroup'
import { EnhancedSafetySlide } from '../../classes/Slide/EnhancedSafetySlide'
import { Slide } from '../../classes/Slide/Slide'
import { ValidSystem } from '../../classes/Slide/ValidSystem'
import type { Circuit, ConfigRecord } from '../../common/circuit'
import { isName, isRecord } from '../../common/records'
import type { CoachConfig } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { severities } from './findings'
import { without } from './refNames'

/** The words by which the buttons of a machine differ, and the fields in which the machine keeps their refNames. */
const machineButtons = { Extend: 'ext', Retract: 'ret', Stop: 'stop' }
const slideLockButtons = { Lock: 'lock', Unlock: 'unlock' }
const doorLockButtons = { Lock: 'lockRef', Unlock: 'unlockRef' }
const bedLiftButtons = { Up: 'up', Down: 'down' }

const touches = ['press', 'pressRelease', 'hold', 'holdRelease']

/**
 * Puts machines together from the circuits of their buttons.
 *
 * A machine is known by what the refNames of its buttons have in common. The circuit of the first button stands for it.
 */
export const machinery = {
  buildMachine(this: ConfigLoaderSvc, circuit: Circuit): void {
    const { RootState, dgnSvc, exteriorSvc } = this.services
    if (!circuit.hide) RootState.hasMachine = true
    circuit.circuitDiagStatus = false
    const machine = groupButton(dgnSvc.machines, circuit, machineButtons)
    if (!machine) return
    if ('bedLift' in circuit) machine.bedLift = circuit.bedLift
    if ('dmBedRaisedStatus' in circuit) machine.dmBedRaisedStatus = false
    if (typeof circuit.lockOutMessage === 'string') {
      const { manufacturer } = RootState.coach
      circuit.lockOutMessage = exteriorSvc.getMachineObj(manufacturer, 'lockOutMessage', circuit.lockOutMessage)
    }
  },

  buildSlideLock(this: ConfigLoaderSvc, circuit: Circuit): void {
    groupButton(this.services.dgnSvc.slideLocks, circuit, slideLockButtons)
  },

  buildDoorLock(this: ConfigLoaderSvc, circuit: Circuit): void {
    const { RootState, backendSvc, dgnSvc } = this.services
    RootState.doorLocks = true
    if (RootState.moduleType === 'vardane') backendSvc.views.doorLocks = true
    let lock = groupButton(dgnSvc.doorLocks, circuit, doorLockButtons)
    if (!lock) {
      dgnSvc.doorLocks[circuit.refName] ??= circuit
      lock = dgnSvc.doorLocks[circuit.refName]
    }
    if (circuit.delay === undefined) lock.delay = 0
  },

  buildingLift(this: ConfigLoaderSvc, circuit: Circuit): void {
    const { lifts } = this.services.dgnSvc
    const button = this.getDirection(circuit)
    if (!button) return
    if (!lifts[button.refName]) {
      this.services.exteriorSvc.hasLifts = true
      circuit.name = button.name
      circuit.directions ??= {}
      lifts[button.refName] = circuit
    }
    const directions = lifts[button.refName].directions as Record<string, string>
    directions[button.direction] = circuit.refName
  },

  buildingBedLift(this: ConfigLoaderSvc, circuit: Circuit): void {
    if (this.services.RootState.moduleType === 'vardane') {
      circuit.type = 'lift'
      this.buildingLift(circuit)
    } else {
      groupButton(this.services.dgnSvc.bedLift, circuit, bedLiftButtons)
    }
  },

  /** Some editions keep a TV lift as a record of its own, with the commands of both directions. */
  buildingTvLift(this: ConfigLoaderSvc, circuit: Circuit): void {
    const { backendSvc, dgnSvc } = this.services
    if (circuit.name === undefined) {
      const error = 'The name of a TV lift failed to be processed'
      this.reportCircuit(circuit, String(circuit.type), error, 10, severities.serious)
      return
    }
    const refName = without(circuit.refName, 'Down', 'Up')
    circuit.name = without(circuit.name || circuit.refName, 'Down', 'Up')
    backendSvc.tvList[refName] ??= { ...circuit, refName, up: {}, down: {} }
    const lift = backendSvc.tvList[refName]
    const commands = lift[circuit.refName.includes('Up') ? 'up' : 'down'] as ConfigRecord
    for (const touch of touches) if (touch in circuit) commands[touch] = circuit[touch]
    if (!lift.hide) dgnSvc.systems.hasTvLift = true
  },

  buildSlideOrAwning(this: ConfigLoaderSvc, circuit: Circuit): void {
    const { dgnSvc, exteriorSvc } = this.services
    const isAwning = circuit.type === 'awning'
    if (isAwning) exteriorSvc.hasAwnings = true
    else exteriorSvc.hasSlides = true
    const groups: ButtonGroup[] = isAwning ? dgnSvc.awnings : dgnSvc.slides
    let group = groups.find(group => group.includes(circuit))
    if (!group) {
      this.getAttributesFromSlidesAndAwnings(circuit)
      group = isAwning ? new Awning(exteriorSvc.awningObj ?? {}, circuit) : this.newSlide(circuit)
      groups.push(group)
    }
    group.initialize(circuit)
  },

  newSlide(this: ConfigLoaderSvc, circuit: Circuit): Slide {
    const { RootState, bleSocketSvc, dgnSvc, exteriorSvc } = this.services
    const warning = exteriorSvc.slideObj ?? {}
    const messages = {
      getSlideObj: exteriorSvc.getSlideObj.bind(exteriorSvc),
      manufacturer: RootState.coach.manufacturer,
    }
    if (circuit.type === 'slide') return new Slide(warning, circuit, messages)
    const configCan = dgnSvc.configCan.bind(dgnSvc)
    return new EnhancedSafetySlide(warning, circuit, configCan, messages, bleSocketSvc, RootState)
  },

  /** A floor plan may give the first button of a slide or awning a name, place and visibility of its own. */
  getAttributesFromSlidesAndAwnings(this: ConfigLoaderSvc, circuit: Circuit): void {
    const plan = this.services.RootState.selectedFloorPlan?.toLowerCase() ?? ''
    const { name, priority, hide, diagName } = circuit
    Object.assign(circuit, {
      name: circuit[`${plan}name`] || name,
      priority: circuit[`${plan}priority`] || priority || 1,
      hide: circuit[`${plan}hide`] || hide || false,
      diagName: circuit[`${plan}diagName`] || diagName || '',
    })
  },

  /** An awning that tells its position. One circuit holds all of its buttons. */
  buildCareFreeAwning(this: ConfigLoaderSvc, circuit: Circuit): void {
    const { RootState, dgnSvc, exteriorSvc } = this.services
    const { ext, ret, stop } = circuit
    if (!isButton(ext) || !isButton(ret)) {
      this.reportCircuit(circuit, 'careFreeAwning', 'ext or ret not defined', 10)
      return
    }
    exteriorSvc.hasAwnings = true
    const awning = new CareFreeAwning(exteriorSvc.awningObj ?? {}, circuit)
    awning.priority = (circuit.priority as number | undefined) ?? dgnSvc.awnings.length
    for (const button of [ext, ret, stop].filter(isButton)) {
      awning.initialize(button)
      RootState.circuits[button.refName] = button
    }
    dgnSvc.awnings.push(awning)
  },

  /** Slide rooms with inflatable seals, which a controller of their own drives. */
  populateValidSlides(this: ConfigLoaderSvc, { slides, hide }: NonNullable<CoachConfig['validSlides']>): void {
    const { SocketSvc, dgnSvc, exteriorSvc } = this.services
    if (!hide) exteriorSvc.hasSlides = true
    const sendCAN = SocketSvc.sendCAN.bind(SocketSvc)
    exteriorSvc.validSystem = new ValidSystem(slides, sendCAN, dgnSvc.canHandler.bind(dgnSvc), hide)
  },
}

/** Files a button with its machine, under the field that its word stands for; nothing if its refName holds no word. */
function groupButton(
  machines: Record<string, Circuit>,
  circuit: Circuit,
  buttons: Record<string, string>,
): Circuit | undefined {
  const { refName, name } = circuit
  const words = Object.keys(buttons)
  const held = words.filter(word => refName.includes(word))
  if (held.length === 0) return undefined
  const common = without(refName, ...words)
  if (!machines[common]) {
    if (name) circuit.name = without(name, ...words)
    machines[common] = circuit
  }
  for (const word of held) machines[common][buttons[word]] = refName
  return machines[common]
}

function isButton(value: unknown): value is Circuit {
  return isRecord(value) && isName(value.refName)
}
