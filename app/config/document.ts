import { isRecord } from '../../common/records'
import { Utilities } from '../../common/Utilities'
import type { Services } from '../services'
import type { CoachConfig, ConfigEnvelope } from './CoachConfig'
import { inForm } from './documentForm'

/** Without these a document makes no coach. */
const requiredSections = ['DGN.command', 'DGN.status', 'circuits', 'views', 'power.acPower.generator']

/**
 * The door for every configuration document, whether it was downloaded, cached, pushed or read from the module.
 *
 * Fails with the reason for a document that makes no coach. What is wrong with a single circuit is found when the
 * document is applied.
 */
export function usableDocument(document: unknown): CoachConfig {
  for (const path of requiredSections) {
    if (!isRecord(Utilities.doesPathExist(document, path))) throw new Error(`The configuration has no ${path}`)
  }
  const config = inForm(document as CoachConfig)
  for (const [name, section] of Object.entries<unknown>(config.circuits)) {
    if (isRecord(section)) section.circuits = filledEntries(section.circuits)
    else delete config.circuits[name]
  }
  const hasCircuit = Object.values(config.circuits).some(({ circuits }) => Object.values(circuits).some(isRecord))
  if (!hasCircuit) throw new Error('The configuration has no circuits')
  return config
}

/** Some editors write a record without names as a list. An entry that is null counts as left out. */
function filledEntries(circuits: unknown): object {
  if (typeof circuits !== 'object') return {}
  return Object.fromEntries(Object.entries(circuits ?? {}).filter(([, circuit]) => circuit !== null))
}

/** A usable document out of its envelope, which is given as JSON text. */
export function usableEnvelope(text: string): ConfigEnvelope {
  const envelope: unknown = JSON.parse(text)
  return { data: usableDocument(isRecord(envelope) ? envelope.data : undefined) }
}

/** The floor plan that a document is for, or the first of several. */
export function floorPlanOf({ coach, floorPlan }: CoachConfig): string | null | undefined {
  const [first] = isRecord(floorPlan) ? Object.values(floorPlan) : [floorPlan]
  return coach ? coach.model : first
}

/** The floor plan of the coach, once that has said which one it is. */
export const toldFloorPlan = ({ RootState }: Services) => (RootState.coach.ver ? RootState.selectedFloorPlan : null)

/**
 * Whether a document is for the present coach, as far as both say which one they are.
 *
 * A version does not tell: it may be the same for all coaches of a maker.
 */
export function isForCoach(services: Services, { coach, floorPlan }: CoachConfig): boolean {
  const present = services.RootState.coach
  const told = toldFloorPlan(services)
  if (!coach || !told) return true
  const { manufacturer, make, ver, model = told } = coach
  const isOneOfSeveral = isRecord(floorPlan) && Object.hasOwn(floorPlan, told.toLowerCase())
  const isSameModel =
    manufacturer === present.manufacturer && make === present.make && String(ver) === String(present.ver)
  return isSameModel && (isOneOfSeveral || model === told)
}

/** The document that the phone keeps, unless that is another coach's. */
export function ownDocument(services: Services): CoachConfig | undefined {
  const { cachedFloorPlan } = services.Settings
  const document: CoachConfig | undefined = cachedFloorPlan ? JSON.parse(cachedFloorPlan).data : undefined
  return document && isForCoach(services, document) ? document : undefined
}

/** A section in the form for the current floor plan, where the document has one: `Lviews` before `views`. */
export function ofFloorPlan<Key extends keyof CoachConfig & string>(
  { RootState }: Services,
  config: CoachConfig,
  section: Key,
): CoachConfig[Key] {
  return (config[`${RootState.selectedFloorPlan}${section}`] ?? config[section]) as CoachConfig[Key]
}

/** The names in a section that lists rooms. Whatever else stands there is no room. */
export function roomsIn(services: Services, config: CoachConfig, section: string): string[] | undefined {
  const rooms = ofFloorPlan(services, config, section)
  return Array.isArray(rooms) ? rooms.filter(room => typeof room === 'string') : undefined
}

export function versionOf(config: CoachConfig): string {
  return String(config.version ?? '1.0.0')
}

/** The date of a version text as a number that grows with it: "V2-102918" gives 181029. No date gives 0. */
export function versionToDateInt(version: string | null | undefined): number {
  if (!version) return 0
  const date = version.slice(version.indexOf('-') + 1)
  const [month, day, year] = date.match(/..?/gs) ?? []
  return Number.parseInt(`${year}${month}${day}`, 10) || 0
}

/** The model of a version text: "V2-102918" gives "V2". */
export function versionToModel(version: string | null | undefined): string {
  return version?.slice(0, version.indexOf('-')) ?? ''
}
