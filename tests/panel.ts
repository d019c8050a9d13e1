import { vi } from 'vitest'
import { createServices, type Services } from '../app/services'
import type { CanTxFrame } from '../common/can'
import type { Circuit } from '../common/circuit'
import { MemoryPlatform } from '../platform/memory'

export interface Panel extends Services {
  platform: MemoryPlatform
  /** A test knows which circuits its coach has. */
  RootState: Services['RootState'] & { circuits: Record<string, Circuit> }
  /** The frames that left for the module: "19FEDB00 01 FF FA 05 FF 00 FF FF". */
  sent: string[]
}

/** A whole panel in memory, linked to a module that takes every frame. Give services of your own in place of any. */
export function aPanel({
  stored,
  files,
  ...given
}: { stored?: Record<string, string>; files?: Record<string, unknown> } & Partial<Services> = {}): Panel {
  const services = createServices({ platform: new MemoryPlatform({ stored, files }), ...given })
  const sent: string[] = []
  if (!given.bleSocketSvc) {
    vi.spyOn(services.bleSocketSvc, 'sendCAN').mockImplementation(async frame => void sent.push(readable(frame)))
  }
  return Object.defineProperty(services, 'sent', { value: sent }) as Panel
}

function readable({ id, data }: CanTxFrame): string {
  return [id, ...data].map(text => text.replace(/^0x/, '').toUpperCase()).join(' ')
}
