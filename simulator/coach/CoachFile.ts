import type { FamilyKind } from './Family'

/** What a coach has beyond the usual one: the default export of a file in simulator/coaches/. */
export interface CoachFile {
  /** What the console tells of it. */
  about: string
  /** Other coaches that it also has everything of. */
  like?: CoachFile[]
  /** More devices on its bus. */
  families?: FamilyKind[]
  /** Its audio-video devices, as the file store has them. */
  avData?: object
  /** What is laid over app/json/config.json. Records are joined, lists replaced, and null takes something away. */
  configuration?: Record<string, unknown>
}

const files = import.meta.glob<CoachFile>('../coaches/*.ts', { eager: true, import: 'default' })
/** By their names. */
export const coaches: ReadonlyMap<string, CoachFile> = new Map(
  Object.entries(files).map(([path, file]) => [path.slice('../coaches/'.length, -3), file]),
)

/** Everything that makes the coach of this name, the usual things not included. */
export function partsOf(name: string): CoachFile[] {
  const file = coaches.get(name)
  if (!file) throw new Error(`There is no coach ${name}`)
  return withLike(file)
}

const withLike = (file: CoachFile): CoachFile[] => [...(file.like ?? []).flatMap(withLike), file]
