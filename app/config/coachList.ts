import type { FloorPlanEntry, FloorPlanTable } from './floorPlanTable'

/** A coach of the floor-plan table: what it is called, and the numbers by which it says who it is. */
export interface ListedCoach {
  make: string
  model: string
  /** "2", or "2A" for a version with a letter. */
  version: string
  floorPlan: string
  /** "ID", version, make, model, floor plan, letter of the version or model year, no minor version. */
  frame: number[]
  /** The same as the coach's configuration variables have it: make, model, floor plan, version, letter or year. */
  variables: number[]
}

const NONE = 0xff

/** Every coach that the table knows, in its order. What is called "Ship" only keeps a place free. */
export function listCoaches(makes: FloorPlanTable['floorPlanObj']): ListedCoach[] {
  const coaches = makes.flatMap(({ make, info = [] }, makeNumber) =>
    info.flatMap(({ model, version: versions = {} }, modelNumber) =>
      Object.entries(versions).flatMap(([version, floorPlans]) =>
        Object.entries(floorPlans).flatMap(([number, entry]) => {
          const place = [makeNumber, modelNumber, Number(number)]
          const names = { make, model: model ?? entry.model ?? '', version }
          return namesOf(entry).map(([floorPlan, year]) => ({
            ...names,
            floorPlan,
            ...numbersOf(version, place, year),
          }))
        }),
      ),
    ),
  )
  return coaches.filter(({ model, floorPlan }) => [model, floorPlan].every(name => name && !/^ship$/i.test(name)))
}

/** A floor plan may have a name for each model year. */
function namesOf({ tempName = '', year }: FloorPlanEntry): [name: string, year?: number][] {
  return year ? Object.entries(year).map(([key, { tempName }]) => [tempName, Number(key)]) : [[tempName]]
}

function numbersOf(version: string, place: number[], year?: number): Pick<ListedCoach, 'frame' | 'variables'> {
  const number = Number.parseInt(version, 10)
  // A letter is counted in the frame, and stands as itself in the variable, where it cannot be taken for a year.
  const letter = version.replace(/^\d+/, '').charCodeAt(0)
  const letterNumber = letter ? letter - 64 : undefined
  return {
    frame: [0x49, 0x44, number, ...place, year ?? letterNumber ?? NONE, NONE],
    variables: [...place, number, year ?? (letter || 0)],
  }
}
