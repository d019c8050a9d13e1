import type { Services } from '../services'

/** An operation of a service, or of a device that the service holds: "powerSvc.inverter.INVERTER_FIRMWARE". */
export type OperationName = `${keyof Services | 'levelingSvc'}.${string}`

/**
 * Runs an operation by its name, `call(services, 'powerSvc.renogy.house.DM_RV', data)`, and tells whether it exists.
 *
 * Only for operations of families that the panel doesn't have yet. Once one exists, it is called directly.
 */
export function call(services: Services, name: OperationName, ...args: unknown[]): boolean {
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
