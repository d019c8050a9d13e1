/** Takes a line on something that happened: "lights front ceiling 50%". */
export type Tell = (line: string) => void
