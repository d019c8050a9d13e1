import { hex } from '../bytes'

/** What a key sends that runs a motor for two seconds at a time, on an output, and stops it as the finger leaves. */
export function drives(number: number) {
  const output = (command: string, seconds: number) => [
    `can,0x19FEDB00,${hex(number)},FF,C8,${command},${hex(seconds)},00,FF,FF`,
  ]
  const [run, stop] = [output('01', 2), output('03', 0)]
  return { press: run, hold: run, pressRelease: stop, holdRelease: stop }
}
