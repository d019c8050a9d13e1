import { vi } from 'vitest'
import floorPlanTable from '../../app/json/floorPlan.json'
import type { Panel } from '../panel'

/**
 * Answers the panel's requests with these documents, by the end of their address; the rest are not found.
 *
 * The floor-plan table is that of the app, unless another one is given.
 */
export function aFileStore({ build, platform }: Panel, given: Record<string, unknown> = {}) {
  const documents: Record<string, unknown> = { 'files/floorPlan.json': floorPlanTable, ...given }
  const requests: string[] = []
  platform.fetch = async address => {
    if (address === build.internetProbe) return new Response('{}')
    requests.push(String(address))
    const file = Object.keys(documents).find(file => String(address).endsWith(file))
    if (!file) return new Response('Not found', { status: 404 })
    const document = documents[file]
    return new Response(typeof document === 'string' ? document : JSON.stringify(document))
  }
  return {
    /** By the end of their address. More can be added. */
    documents,
    /** Every address of the store that was asked for, in order. */
    requests,
    /** Lets what was asked for arrive. */
    answer: () => vi.advanceTimersByTimeAsync(0),
  }
}
