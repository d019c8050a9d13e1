/*
 * Advances a simulated coach with its panel by whole hours and compares the heap before and after
 * three of them.
 */
import { simulateWithPanel } from '../simulator/inMemory'
import { type Measure, memoryInUse } from './measure'

const HOUR = 3600

export default async function* (): AsyncGenerator<Measure> {
  const { coach, panel, platform } = simulateWithPanel()
  while (!panel.SocketSvc.configDataReady) await new Promise(resolve => setTimeout(resolve, 20))
  const pass = (hours: number) => {
    coach.advance(hours * HOUR)
    platform.showFrame()
  }
  // The first hour fills what is kept anyway, so it comes before the baseline.
  pass(1)
  const before = memoryInUse()
  pass(3)
  const value = memoryInUse() - before
  yield { name: 'Memory kept after three hours beside a coach, on both sides', value, unit: 'MB', atMost: 1 }
}
