import type { Circuit } from '../../common/circuit'
import { isRecord, recordsIn } from '../../common/records'
import { Utilities } from '../../common/Utilities'
import type { Services } from '../services'
import { counts } from '../state/conditions'
import type { CoachConfig } from './CoachConfig'

interface Breakers {
  breakerSizeList?: (string | number)[]
  shoreBreakerSizeMessages?: Record<string, string[]>
}

/** Something wrong with a configuration: what it concerns, how many points it costs, and the fault in words. */
export type Fault = [object: unknown, score: number, error: string]

/** Everything that is known to go wrong when people write configurations. What can't even be tested, the loader reports. */
export function faultsOf(services: Services, config: CoachConfig): Fault[] {
  const tests = {
    views: () => viewFaults(config),
    lights: () => allLightFaults(services, config),
    types: () => typeFaults(config),
    breakers: () => breakerFaults(services, config),
  }
  const faults: Fault[] = []
  for (const [part, test] of Object.entries(tests)) {
    services.configLoaderSvc.attempt(part, () => faults.push(...test()))
  }
  return faults
}

function viewFaults({ views, aquaHot, rero }: CoachConfig): Fault[] {
  const isEmpty = (section: object | undefined) => Object.keys(section ?? {}).length === 0
  return Object.keys(views).flatMap((view): Fault[] => {
    const name = view.toLowerCase()
    if (views[view] !== true) return []
    if (name === 'diagnosticspage' && isEmpty(aquaHot)) {
      return [[view, 20, 'Diagnostics page view should not be true if there is no aquaHot object populated']]
    }
    if (name === 'rero' && isEmpty(rero)) {
      return [[view, 20, 'Rero view should not be true if there is no rero object populated']]
    }
    return []
  })
}

function allLightFaults(services: Services, config: CoachConfig): Fault[] {
  const { dcDim, dcLoad } = config.circuits
  return [dcDim, dcLoad]
    .flatMap(section => Object.entries(recordsIn(section?.circuits)))
    .filter(([, circuit]) => isShownLight(services, circuit))
    .flatMap(([number, light]) => lightFaults(services, config, number, light))
}

function isShownLight(services: Services, circuit: Circuit): boolean {
  return circuit.type === 'light' && !circuit.hide && counts(services, circuit)
}

function lightFaults({ RootState }: Services, config: CoachConfig, number: string, light: Circuit): Fault[] {
  const ofFloorPlan = config[`${RootState.selectedFloorPlan}lightButtons`] as CoachConfig['lightButtons']
  const rooms = ofFloorPlan ?? config.lightButtons ?? ['main', 'interior']
  const names = rooms.map(room => (typeof room === 'string' ? room : room.name))
  const { dimmable, hold, room = '' } = light
  const isRgb = /rgb/i.test(room)
  const errors = [instanceError(number, light)]
  if (!isRgb && dimmable === true) errors.push(dimmingError(light))
  if (dimmable !== true && firstOf(hold)) errors.push('Non-Dimmable Light with a hold command')
  if (!isRgb && room !== 'special' && !names.includes(room)) {
    errors.push('This lights room is not listed in the lightButtons array')
  }
  return errors.filter(error => error !== undefined).map(error => [numbered(number, light), 5, error])
}

/** The commands of a light must drive the output that the light is on. */
function instanceError(number: string, { press, pressRelease, holdRelease, room = '' }: Circuit): string | undefined {
  if (!pressRelease && !holdRelease) {
    if (/rgb/i.test(room)) return undefined
    return 'Light object has no pressRelease or holdRelease messages defined and is not hidden'
  }
  const plain = 'Light circuit number does not match CAN instance'
  const inBranch = (action: string) =>
    `Light object has conditional ${action} messages but the instance doesn't match the circuit key`
  const commands: [command: string | undefined, error: string][] = [
    [firstOf(pressRelease), plain],
    [firstOf(holdRelease), plain],
    [
      isRecord(press) && press.conditional ? firstOf(press.press) : undefined,
      'Light circuit with conditional press does not match CAN instance',
    ],
    [firstOf(firstBranch(pressRelease)), inBranch('pressRelease')],
    [firstOf(firstBranch(holdRelease)), inBranch('holdRelease')],
  ]
  const [command, error] = commands.find(([command]) => command) ?? []
  return command?.split(',')[2]?.toLowerCase() === Utilities.convertToHex(number) ? undefined : error
}

function dimmingError({ hold, holdRelease }: Circuit): string | undefined {
  if (firstOf(hold)) return undefined
  if (!isRecord(holdRelease) || !holdRelease.conditional) {
    return 'Dimmable Light with no hold command or holdRelease command'
  }
  return firstKey(holdRelease) ? undefined : 'Dimmable Light with no hold command'
}

/** The first of a list of commands. */
function firstOf(commands: unknown): string | undefined {
  return Array.isArray(commands) && commands[0] ? String(commands[0]) : undefined
}

/** "$rootScope.ignition::moving::parked" chooses "moving" first. */
const firstKey = ({ conditional }: Record<string, unknown>) => String(conditional).split('::')[1]

function firstBranch(commands: unknown): unknown {
  return isRecord(commands) && commands.conditional ? commands[firstKey(commands)] : undefined
}

function typeFaults({ circuits }: CoachConfig): Fault[] {
  const untyped = Object.entries(recordsIn(circuits.dcDim?.circuits)).filter(
    ([, { type }]) => !type || type === 'error',
  )
  return untyped.map(([number, circuit]) => [numbered(number, circuit), 5, `No Type for ${number}`])
}

/** Several circuits may have the same name. */
const numbered = (circuit: string, { name, type }: Circuit) => ({ name, type, circuit })

/** The size of the shore breaker is told to the main controller, by the instance that it has in this coach. */
function breakerFaults({ RootState }: Services, { power }: CoachConfig): Fault[] {
  const { breakerSizeList = [], shoreBreakerSizeMessages = {} } = power.acPower as Breakers
  const instance = `0x${RootState.QMDInstance.toString(16)}`
  return breakerSizeList.flatMap((circuit): Fault[] => {
    const messages = shoreBreakerSizeMessages[circuit]
    if (!messages) {
      const error = 'There are more breaker size selections available than there are messages to set the breaker size'
      return [[{ name: 'Too many breaker options', circuit }, 5, error]]
    }
    const wrong = messages
      .map(text => text.split(','))
      .filter(([, , all, to]) => /^0xff$/i.test(all) && to !== instance)
    const error = 'Breaker Size Selection message does not match QMD Instance of coach'
    return wrong.map(() => [{ name: 'Breaker Size Message', circuit }, 10, error])
  })
}
