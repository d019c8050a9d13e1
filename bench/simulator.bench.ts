import { simulateWithPanel } from '../simulator/inMemory'
import { type Measure, memoryInUse } from './measure'

const HOUR = 3600

/** A panel that follows a coach. */
async function aCoach() {
  const simulated = simulateWithPanel()
  const { panel, module } = simulated
  const { bleSocketSvc, SocketSvc } = panel
  await until(() => bleSocketSvc.enabled)
  bleSocketSvc.pair(module.name, module.address)
  await until(() => bleSocketSvc.isConnected)
  bleSocketSvc.bleAuthenticatePin(module.guard.pin)
  await until(() => SocketSvc.configDataReady)
  return simulated
}

async function until(isTrue: () => boolean): Promise<void> {
  while (!isTrue()) await new Promise(resolve => setTimeout(resolve, 20))
}

export default async function* (): AsyncGenerator<Measure> {
  // A log that nobody reads would be kept.
  const { log, debug, warn, error } = console
  Object.assign(console, { log() {}, debug() {}, warn() {}, error() {} })
  const { coach, platform } = await aCoach()
  const pass = (hours: number) => {
    coach.advance(hours * HOUR)
    platform.showFrame()
  }
  pass(1)
  const before = memoryInUse()
  pass(3)
  const kept = memoryInUse() - before
  Object.assign(console, { log, debug, warn, error })
  yield { name: 'Memory kept after three hours beside a coach, on both sides', value: kept, unit: 'MB', atMost: 1 }
}
