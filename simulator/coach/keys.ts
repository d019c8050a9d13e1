import { hex } from '../bytes'

const codes = { on: '01', off: '03', stop: '04', toggle: '05', dim: '15', unlock: '22' }

/** Tells an output of the main controller something, as a configuration has a key send it: for so many seconds, if given. */
export const output = (number: number | '{shadeCircuits}', what: keyof typeof codes, seconds = 0xff) =>
  `can,0x19FEDB00,${typeof number === 'number' ? hex(number) : number},FF,C8,${codes[what]},${hex(seconds)},00,FF,FF`

/** A key that runs a motor on an output: for two seconds at a time, and until the finger leaves. */
export function drives(number: number) {
  const [run, stop] = [[output(number, 'on', 2)], [output(number, 'off', 0)]]
  return { press: run, hold: run, pressRelease: stop, holdRelease: stop }
}

/** Has machinery of these kinds rest while the ignition is on, and say so. */
export const restsWhileDriving = (...kinds: string[]) => {
  const condition = { ignitionSwitchStatus: false }
  return Object.fromEntries(kinds.map(type => [type, { type, message: 'genericIgnitionOffMessage', condition }]))
}
