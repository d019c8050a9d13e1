import type { Services } from '../services'

/** What lies at a path such as "powerSvc.inverter.INVERTER_FIRMWARE"; never where there is nothing yet. */
type At<Owner, Path extends string> = Path extends `${infer Name}.${infer Rest}`
  ? Name extends keyof Owner
    ? At<NonNullable<Owner[Name]>, Rest>
    : never
  : Path extends keyof Owner
    ? Owner[Path]
    : never

/** The name of an operation that is yet to come; any other is refused. */
type ToCome<Name extends string> = [At<Services, Name>] extends [never] ? Name : never

/**
 * Runs an operation by its name, `call(services, 'powerSvc.renogy.house.DM_RV', data)`, and tells whether it exists.
 *
 * Only for operations of families that the panel doesn't have yet: the name of one that exists doesn't compile.
 */
export function call<Name extends string>(services: Services, name: ToCome<Name>, ...args: unknown[]): boolean {
  let owner: unknown
  let member: unknown = services
  for (const step of name.split('.')) {
    owner = member
    member = (owner as Record<string, unknown> | undefined)?.[step]
  }
  if (typeof member !== 'function') return false
  member.apply(owner, args)
  return true
}
