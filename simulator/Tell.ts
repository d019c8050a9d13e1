/** Takes a line on something that happened: "lights front ceiling 50%". */
export type Tell = (line: string) => void

/** Tells of a state only as it begins, however often it is given. Nothing is told of the first one, and of none. */
export function tellChanges(tell: Tell, first?: string): (state: string | undefined) => void {
  let last = first
  return state => {
    if (state && state !== last) tell(state)
    last = state
  }
}
