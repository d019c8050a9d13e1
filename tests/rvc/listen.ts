import type { Panel } from '../panel'

/** An operation of a service, or of a device that the service holds: "powerSvc.inverter.INVERTER_FIRMWARE". */
export type OperationName = `${string}.${string}`

/** Puts in place of the named operations some that only take note of their calls: gives name and arguments of each. */
export function listen(panel: Panel, ...names: OperationName[]): unknown[][] {
  const heard: unknown[][] = []
  for (const name of names) {
    const path = name.split('.')
    const operation = path.pop() as string
    let owner = panel as unknown as Record<string, unknown>
    for (const step of path) {
      owner[step] ??= {}
      owner = owner[step] as Record<string, unknown>
    }
    owner[operation] = (...args: unknown[]) => void heard.push([name, ...args])
  }
  return heard
}
