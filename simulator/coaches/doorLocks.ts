/*
 * Describes two doors, each with a pair of neighbouring outputs. The entry door keeps both ways in
 * one circuit, while the cargo door has a circuit for each. Each sequence first switches off the
 * output of the opposite way, so that a door is not driven both ways at once.
 */
import type { CoachFile } from '../coach/CoachFile'
import { Doors } from '../coach/Doors'
import { output } from '../coach/keys'

/** The first output of each door locks it, the next one unlocks it. */
const [ENTRY, CARGO] = [130, 132]

/**
 * The command itself ends after a second. The cargo door relies on that, as its sequences send no
 * off after the pulse.
 */
const pulse = (number: number) => output(number, 'on', 1)
const off = (number: number) => output(number, 'off', 0)

/**
 * For the entry door this gives 130 as entryDoorLock and 131 as entryDoorUnlock. First outputs
 * have to lie at least two apart, or one door replaces an entry of the other.
 */
const outputs = (number: number, refName: string) => ({
  [number]: { refName: `${refName}Lock`, type: 'relay' },
  [number + 1]: { refName: `${refName}Unlock`, type: 'relay' },
})

export default {
  about: 'Has a door with a key for each way, and one whose two keys drive a circuit each.',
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
