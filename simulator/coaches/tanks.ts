import type { CoachFile } from '../coach/CoachFile'
import { drives, output } from '../coach/keys'

/** The outputs that open a valve, each before the one that closes it. */
const [BLACK, GREY] = [140, 142]
/** Opens the valve of the fresh tank for as long as it is on. */
const FRESH = 144
/** Locks the valves in the same way. The key for that goes by the lock, so it reports after it. */
const [LOCK, SAFETY] = [145, 146]

const valve = (number: number, tank: string) =>
  ['Open', 'Close'].map((way, i) => {
    const names = { refName: `${tank.toLowerCase()}Dump${way}`, name: `${tank} Dump ${way}` }
    return [number + i, { ...names, type: 'tankManagement', ...drives(number + i) }]
  })

export default {
  about: 'Has gas on board next to its water tanks, and valves that empty these.',
  configuration: {
    tanks: { lpg: { title: 'LPG', present: true } },
    circuits: {
      tanks: { circuits: { 3: { refName: 'lpgTank', name: 'LPG' } } },
      dcDim: {
        circuits: {
          ...Object.fromEntries([...valve(BLACK, 'Black'), ...valve(GREY, 'Grey')]),
          [FRESH]: {
            refName: 'freshDump',
            name: 'Fresh Dump',
            type: 'tankManagement',
            setWarning: true,
            warningMessage: 'This empties the fresh tank.<br>Hold "Confirm" to open its valve.',
            confirmTimer: 1,
            onAndOff: true,
            on: [output(FRESH, 'on')],
            off: [output(FRESH, 'off')],
            holdRelease: [output(FRESH, 'on')],
          },
          [LOCK]: { refName: 'dumpLock', name: 'Dump Lock', type: 'load' },
          [SAFETY]: {
            refName: 'dumpSafety',
            name: 'Dump Valves',
            type: 'tankManagement',
            press: [output(LOCK, 'toggle'), output(SAFETY, 'toggle')],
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
