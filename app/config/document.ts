import { isRecord } from '../../common/records'
import { Utilities } from '../../common/Utilities'
import type { CoachConfig, ConfigEnvelope } from './CoachConfig'

/** Without these a document makes no coach. */
const requiredSections = ['DGN.command', 'DGN.status', 'circuits', 'views', 'power.acPower.generator']

/**
 * The door for every configuration document, whether it was downloaded, cached, pushed or read from the module.
 *
 * Fails with the reason for a document that the panel could not apply.
 */
export function usableDocument(document: unknown): CoachConfig {
  for (const path of requiredSections) {
    if (!isRecord(Utilities.doesPathExist(document, path))) throw new Error(`The configuration has no ${path}`)
  }
  const config = document as CoachConfig
  for (const [name, section] of Object.entries<unknown>(config.circuits)) {
    if (isRecord(section)) section.circuits = withoutNulls(section.circuits ?? {})
    if (!isRecord(section) || !isRecord(section.circuits) || !Object.values(section.circuits).every(isRecord)) {
      throw new Error(`The circuits of the section ${name} cannot be read`)
    }
  }
  return config
}

/** A circuit that is null counts as left out. */
function withoutNulls(circuits: unknown): unknown {
  if (!isRecord(circuits)) return circuits
  return Object.fromEntries(Object.entries(circuits).filter(([, circuit]) => circuit !== null))
}

/** The same for a document in its envelope, as JSON text. */
export function usableEnvelope(text: string): ConfigEnvelope {
  const envelope: unknown = JSON.parse(text)
  return { data: usableDocument(isRecord(envelope) ? envelope.data : undefined) }
}

export function versionOf(config: CoachConfig): string {
  return config.version ?? '1.0.0'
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
