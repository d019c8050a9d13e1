/*
 * Runs a simulated coach and a panel in one process, moves the panel to the relay connection and
 * measures the time per frame and the memory kept over a simulated hour.
 */
import { simulateWithPanel } from '../simulator/inMemory'
import { type Measure, memoryInUse } from './measure'

const MINUTE = 60

const nextTurn = () => new Promise(resolve => setTimeout(resolve))

export default async function* (): AsyncGenerator<Measure> {
  const { coach, panel, platform } = simulateWithPanel({ coach: 'everything' })
  const { SocketSvc, webSocketSvc } = panel
  // The configuration and the first connection must be ready before the switch, and the new socket
  // before the frames are counted.
  while (!SocketSvc.configDataReady || !SocketSvc.isReady()) await nextTurn()
  SocketSvc.switchConnection()
  while (!webSocketSvc.isReady) await nextTurn()

  let frames = 0
  webSocketSvc.on('canMessage', list => {
    frames += list.length
  })
  /** Has the relay server send all that it knows of the coach, once a second. */
  const pass = async (minutes: number) => {
    for (let second = 0; second < minutes * MINUTE; second++) {
      coach.advance(1)
      SocketSvc.requestCurrentState()
      await nextTurn()
      platform.showFrame()
    }
  }
  await pass(10)
  const before = memoryInUse()
  const start = performance.now()
  // Drops the frames of the ten minutes of warm-up, which the time does not cover.
  frames = 0
  await pass(60)
  const time = ((performance.now() - start) * 1000) / frames
  // That is about 139 frames for each of the 3,600 requests; with far fewer, the figures would say
  // little.
  if (frames < 500_000) throw new Error(`Only ${frames} frames came in an hour`)
  yield { name: 'A frame of the coach over the relay server, on both sides', value: time, unit: 'µs', atMost: 100 }
  yield { name: 'Memory kept after an hour of them', value: memoryInUse() - before, unit: 'MB', atMost: 1 }
}
