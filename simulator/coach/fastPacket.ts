/** Splits what is too long for one frame. Each begins with the number of the message, from 0 to 7, and its own. */
export function fastPacket(content: number[], message = 0): number[][] {
  const frames = [[message << 5, content.length, ...content.slice(0, 6)]]
  for (let place = 6; place < content.length; place += 7) {
    frames.push([(message << 5) | frames.length, ...content.slice(place, place + 7)])
  }
  return frames
}
