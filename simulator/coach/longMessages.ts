/** What is too long for one frame, in packets of seven bytes, each after its number. */
export const inPackets = (message: number[]): number[][] =>
  Array.from({ length: Math.ceil(message.length / 7) }, (_, i) => [i + 1, ...message.slice(7 * i, 7 * i + 7)])

/** The same in another way. Each frame begins with the number of the message, from 0 to 7, and its own. */
export function fastPacket(content: number[], message = 0): number[][] {
  const frames = [[message << 5, content.length, ...content.slice(0, 6)]]
  for (let place = 6; place < content.length; place += 7) {
    frames.push([(message << 5) | frames.length, ...content.slice(place, place + 7)])
  }
  return frames
}
