import type { CoachConfig } from '../app/config/CoachConfig'
import config from '../app/json/config.json'
import { createServices, type Services } from '../app/services'
import type { CanRxFrame } from '../common/can'
import { MemoryPlatform } from '../platform/memory'
import { type Measure, memoryInUse } from './measure'

/** Each message of the coach comes ten times a second: 350 frames, as many as a busy coach sends. */
const TICKS_PER_SECOND = 10
const HOUR = 3600 * TICKS_PER_SECOND
const MILLION = 1_000_000

/** The display asks for the page every 1/60 s; drawing the fullest one may take this long. */
const FRAME_MS = 1000 / 60
const REDRAW_MS = 4

/** The default coach, connected, with a page that is drawn whenever something may have changed. */
async function openCoach(): Promise<{ services: Services; platform: MemoryPlatform }> {
  const platform = new MemoryPlatform()
  const services = createServices({ platform })
  services.RootState.draw = () => {
    const end = performance.now() + REDRAW_MS
    while (performance.now() < end);
  }
  services.configLoaderSvc.populateData({ data: config as unknown as CoachConfig })
  while (services.socketCanSvc.dgnFunctions.size === 0) await new Promise(resolve => setTimeout(resolve, 50))
  return { services, platform }
}

/** One frame of every message. The instances take turns, and so do the values. */
function traffic(tick: number): CanRxFrame[] {
  return Object.values(config.DGN.status).map((key, message) => ({
    DGN: key.length === 2 ? `0${key}42` : `1${key}`,
    SA: 0x40 + message,
    data: [tick % 40, 0, ...[2, 3, 4, 5, 6, 7].map(byte => (tick * byte + message) & 0xff)],
  }))
}

/** Receives the traffic of so many ticks, frame by frame as the local link does. Answers with frames and seconds. */
function receive({ services, platform }: Awaited<ReturnType<typeof openCoach>>, ticks: number) {
  const { SocketSvc } = services
  let frames = 0
  let ms = 0
  let drawn = performance.now()
  for (let tick = 0; tick < ticks; tick++) {
    const list = traffic(tick)
    const start = performance.now()
    for (const frame of list) SocketSvc.processCAN([frame])
    if (start - drawn > FRAME_MS) {
      drawn = start
      platform.showFrame()
    }
    ms += performance.now() - start
    frames += list.length
  }
  return { frames, seconds: ms / 1000 }
}

export default async function* (): AsyncGenerator<Measure> {
  const coach = await openCoach()
  const hour = receive(coach, HOUR)
  yield {
    name: 'CAN frames routed, an hour of mixed traffic with redraws',
    value: hour.frames / hour.seconds,
    unit: 'frames/s',
    atLeast: 100_000,
  }

  let { frames } = hour
  const before = memoryInUse()
  while (frames < 10 * MILLION) frames += receive(coach, HOUR).frames
  yield { name: 'Memory kept after ten million frames', value: memoryInUse() - before, unit: 'MB', atMost: 1 }
}
