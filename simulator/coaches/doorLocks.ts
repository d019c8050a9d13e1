import { hex } from '../bytes'
import type { CoachFile } from '../coach/CoachFile'
import { Doors } from '../coach/Doors'

/** The first output of each door locks it, the next one unlocks it. */
const [ENTRY, CARGO] = [130, 132]

/** A pulse on an output, in seconds. */
const pulse = (number: number) => `can,0x19FEDB00,${hex(number)},FF,C8,01,01,00,FF,FF`
const off = (number: number) => `can,0x19FEDB00,${hex(number)},FF,00,03,00,00,FF,FF`

const outputs = (number: number, refName: string) => ({
  [number]: { refName: `${refName}Lock`, type: 'relay' },
  [number + 1]: { refName: `${refName}Unlock`, type: 'relay' },
})

/** Has a door with a key for each way, and one whose two keys drive a circuit each. */
export default {
  families: [Doors],
  configuration: {
    circuits: {
      dcDim: { circuits: { ...outputs(ENTRY, 'entryDoor'), ...outputs(CARGO, 'cargoDoor') } },
      locks: {
        circuits: {
          1: {
            refName: 'entry',
            name: 'Entry Door',
            type: 'doorLock',
            operation: 'twoButton',
            lock: [off(ENTRY + 1), pulse(ENTRY), off(ENTRY)],
            unlock: [off(ENTRY), pulse(ENTRY + 1), off(ENTRY + 1)],
            delay: 400,
          },
          2: {
            refName: 'cargoLock',
            name: 'Cargo Door Lock',
            type: 'doorLock',
            operation: 'twoDcCircuit',
            press: [off(CARGO + 1), pulse(CARGO)],
            delay: 100,
          },
          3: {
            refName: 'cargoUnlock',
            name: 'Cargo Door Unlock',
            type: 'doorLock',
            press: [off(CARGO), pulse(CARGO + 1)],
            delay: 100,
          },
        },
      },
    },
  },
} satisfies CoachFile
