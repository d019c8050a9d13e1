import { readable } from '../../simulator/bus'
import { Coach } from '../../simulator/coach/Coach'

/** A simulated coach on whose bus somebody listens: `latest('1FFC7 01')` is the last frame that began so. */
export function aHeardCoach(name?: string) {
  const told: string[] = []
  const coach = new Coach(line => told.push(line), name)
  const heard: string[] = []
  coach.bus.join({ hear: frame => heard.push(readable(frame)) })
  return {
    coach,
    /** What the console was told. */
    told,
    heard,
    latest: (start: string) => heard.findLast(frame => frame.startsWith(start)),
    /** Puts a frame on the bus, written as it is heard. */
    send(frame: string, seconds = 1) {
      const [dgn, ...bytes] = frame.split(' ')
      coach.send(
        dgn,
        bytes.map(byte => Number.parseInt(byte, 16)),
      )
      coach.advance(seconds)
    },
  }
}
