import type { ModuleLink } from '../ReadAndWrite/ModuleLink'

/** What a link can do, as its module's firmware versions say. */
export type Flags = Record<string, (link: ModuleLink) => boolean | number>

/** The members that a table of flags gives to a link. */
export type FlagsOf<Table extends Flags> = {
  readonly [Name in keyof Table]: ReturnType<Table[Name]> extends number ? number : boolean
}

/** Each flag is worked out whenever it is read, since the versions arrive while the link is in use. */
export function defineFlags(link: ModuleLink, flags: Flags): void {
  for (const [name, flag] of Object.entries(flags)) Object.defineProperty(link, name, { get: () => flag(link) })
}

/** From which main controller on a filter file has which version, latest first. */
const filterFileVersions = [
  { since: 2.12, version: 6 },
  { since: 2.0, version: 3 },
  { since: 1.22, version: 6 },
  { since: 1.09, version: 3 },
]

export function filterFileVersionSupported({ _stmVersion }: ModuleLink): number {
  return filterFileVersions.find(({ since }) => _stmVersion >= since)?.version ?? 2
}
