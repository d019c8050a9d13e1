import type { CoachFile } from '../coach/CoachFile'
import { drives } from '../coach/motorKeys'

/** The outputs that open a valve, each before the one that closes it. */
const [BLACK, GREY] = [140, 142]
/** Opens the valve of the fresh tank for as long as it is on. */
const FRESH = 144
/** Locks the valves in the same way. The key for that goes by the lock, so it reports after it. */
const [LOCK, SAFETY] = [145, 146]

const valve = (number: number, refName: string, name: string) => [
  [number, { refName: `${refName}DumpOpen`, name: `${name} Dump Open`, type: 'tankManagement', ...drives(number) }],
  [
    number + 1,
    { refName: `${refName}DumpClose`, name: `${name} Dump Close`, type: 'tankManagement', ...drives(number + 1) },
  ],
]

const switches = (number: number, command: string) => [
  `can,0x19FEDB00,${number.toString(16)},FF,C8,${command},FF,00,FF,FF`,
]

/** Has gas on board next to its water tanks, and valves that empty these. */
export default {
  configuration: {
    tanks: { lpg: { title: 'LPG', present: true } },
    circuits: {
      tanks: { circuits: { 3: { refName: 'lpgTank', name: 'LPG' } } },
      dcDim: {
        circuits: {
          ...Object.fromEntries([...valve(BLACK, 'black', 'Black'), ...valve(GREY, 'grey', 'Grey')]),
          [FRESH]: {
            refName: 'freshDump',
            name: 'Fresh Dump',
            type: 'tankManagement',
            setWarning: true,
            warningMessage: 'This empties the fresh tank.<br>Hold "Confirm" to open its valve.',
            confirmTimer: 1,
            onAndOff: true,
            on: switches(FRESH, '01'),
            off: switches(FRESH, '03'),
            holdRelease: switches(FRESH, '01'),
          },
          [LOCK]: { refName: 'dumpLock', name: 'Dump Lock', type: 'load' },
          [SAFETY]: {
            refName: 'dumpSafety',
            name: 'Dump Valves',
            type: 'tankManagement',
            press: [...switches(LOCK, '05'), ...switches(SAFETY, '05')],
            condition: {
              conditional: '$rootScope.circuits.dumpLock.state::locked::free',
              _key: 'image',
              locked: 'img/fonts/lockBttn.svg',
              free: 'img/frame/unlock.svg',
            },
          },
        },
      },
    },
  },
} satisfies CoachFile
