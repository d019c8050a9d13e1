/** Tracks that there are nowhere else. */
const tracks = [
  { title: 'Two Lane Morning', artist: 'The Odometers', album: 'Miles and Miles', seconds: 221 },
  { title: 'Shore Power', artist: 'Thirty Amp', album: 'Hook-Up', seconds: 187 },
  { title: 'Dry Camping Blues', artist: 'Marlene Oakes', album: 'Last Exit Before the Desert', seconds: 254 },
]

/** A player that a stereo has on one of its sources. */
export class Music {
  plays = true
  /** Of the track, from 0. */
  number = 0
  /** In seconds, since the track began. */
  elapsed = 0

  get track() {
    return tracks[this.number]
  }

  skip(by: number): void {
    this.number = (this.number + by + tracks.length) % tracks.length
    this.elapsed = 0
  }

  live(seconds: number): void {
    if (this.plays) this.elapsed += seconds
    if (this.elapsed >= this.track.seconds) this.skip(1)
  }
}
