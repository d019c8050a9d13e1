import { isRecord } from '../../common/records'
import { Utilities } from '../../common/Utilities'

/** Every coach that the panel can know: which floor plan an identity stands for, and where its document is. */
export interface FloorPlanTable {
  version?: string
  /** A maker's access code, six digits, to its place in `floorPlanObj`. */
  makeID: Record<string, { name: string; index: number }>
  floorPlanObj: FloorPlanMake[]
}

interface FloorPlanMake {
  make: string
  info: FloorPlanModel[]
}

interface FloorPlanModel {
  /** Null when every floor plan names its own model, an empty text in an unused slot. */
  model: string | null
  modelNumber?: number
  /** Version number, perhaps with a letter, to floor-plan number to floor plan. */
  version: Record<string, Record<string, FloorPlanEntry>>
}

export interface FloorPlanEntry {
  /** The name of the floor plan, unless it has one for each model year. */
  tempName?: string
  year?: Record<string, { tempName: string }>
  model?: string
  /** The document's path in the file store, where it isn't the usual one. */
  url?: string
  /** Custom coach number to the path of that coach's document. */
  custom?: Record<string, string>
  /** Hex digits. */
  QMDInstance?: number | string
}

/** A coach as the table knows it. */
export interface KnownCoach {
  manufacturer: string
  make: string
  ver: string
  floorPlan: string
  entry: FloorPlanEntry
}

export function isFloorPlanTable(value: unknown): value is FloorPlanTable {
  return isRecord(value) && Array.isArray(value.floorPlanObj) && isRecord(value.makeID)
}

/**
 * Finds the coach of an identity frame: 0x49, 0x44, version, make, model, floor plan, letter of the version or model
 * year, minor version.
 */
export function findCoach(makes: FloorPlanMake[], frame: number[]): KnownCoach | undefined {
  const { maker, model, version, entry } = findEntry(makes, frame)
  const make = model?.model ?? entry?.model
  const floorPlan = entry?.year ? entry.year[frame[6]]?.tempName : entry?.tempName
  if (!maker?.make || !make || !floorPlan || !entry) return undefined
  return { manufacturer: maker.make, make, ver: `V${version}`, floorPlan, entry }
}

/** What of an identity frame the table knows. */
export function findEntry(makes: FloorPlanMake[], frame: number[]) {
  const [, , number, makeIndex, modelIndex, floorPlanNumber, letter] = frame
  const maker = makes[makeIndex]
  const model = maker?.info?.[modelIndex]
  const version = versionKey(model, number, letter)
  return { maker, model, version, entry: model?.version?.[version]?.[floorPlanNumber] }
}

/** "2A" where the model has such a version, else "2". */
function versionKey(model: FloorPlanModel | undefined, number: number, letter: number): string {
  const lettered = `${number}${Utilities.convertByteASCII(letter)}`
  const hasLetter = letter >= 1 && letter <= 254
  return hasLetter && model?.version && Object.hasOwn(model.version, lettered) ? lettered : String(number)
}
