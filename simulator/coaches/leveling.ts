/*
 * Describes a coach with four levelling jacks and builds the messages that move them. A message
 * starts from the bytes given and is filled up with FF to eight. The buttons for the sides, the
 * stop and the status circuits are exported, as lippertLeveling uses them too.
 */
import type { CoachFile } from '../coach/CoachFile'
import { LevelingJacks } from '../coach/LevelingJacks'

/** The first four bytes move jacks, the next one begins what goes on by itself. */
export const command = (...bytes: string[]) => [
  `can,0x19FFEE00,${[...bytes, ...Array(8).fill('FF')].slice(0, 8).join(',')}`,
]
/**
 * Becomes 00,00,00,00,00,FF,FF,FF: the fifth zero also ends what goes on by itself.
 */
export const STOP = command('00', '00', '00', '00', '00')

/** Jacks that run as long as a finger is on their key. */
const held = (first: string, second: string) => {
  // For the front, retracting gives 10,10,00,00,FF,FF,FF,FF.
  const run = command(first, second, '00', '00')
  // Unlike STOP, this leaves the fifth byte at FF.
  const stop = command('00', '00', '00', '00')
  // Even a short tap starts the jacks, so both kinds of release must send the stop, or they would
  // run on.
  return { press: run, hold: run, pressRelease: stop, holdRelease: stop }
}

/**
 * Retract comes before extend; swapped pairs would move the jacks the wrong way. In the calls here
 * and in lippertLeveling, 01 pairs with 04 and 10 with 40.
 */
export const jack = (displayName: string, retract: [string, string], extend: [string, string]) => ({
  displayName,
  retractJack: { displayName: 'Retract', ...held(...retract) },
  extendJack: { displayName: 'Extend', ...held(...extend) },
})

/** Each moves the two jacks of a side. */
export const sides = [
  jack('Front', ['10', '10'], ['40', '40']),
  jack('Left', ['01', '10'], ['04', '40']),
  jack('Right', ['10', '01'], ['40', '04']),
  jack('Rear', ['01', '01'], ['04', '04']),
]

const indicator = (refName: string, abbreviation: string, displayName: string) => ({
  refName,
  abbreviation,
  displayName,
  activeColor: '#d6ba00',
  inactiveColor: '#555',
})

const point = { activeColor: '#2bb637', inactiveColor: '#555' }
/**
 * Keeps its cell in the grid, so that the visible points stay in the corners.
 */
const unseen = { ...point, hide: true }

/** The state of the jacks comes where other messages have the number of a circuit. */
export const statusCircuits = {
  levelingControlStatus: {
    name: 'Leveling Status',
    statusPGN: '0x19FFED00',
    selected: true,
    circuits: { '-1': { refName: 'levelingStatus', name: 'Leveling' } },
  },
}

/**
 * The utility buttons hold the first four bytes at 00, so they move no jack directly, and choose
 * their process with the fifth: 08 levels, 03 retracts all.
 */
export default {
  about: 'Stands on a slope, with four jacks that level it.',
  families: [LevelingJacks],
  configuration: {
    views: { leveling: true },
    circuits: statusCircuits,
    DGN: { status: { LEVELING_CONTROL_STATUS: 'FFED', LEVELING_JACK_STATUS: 'FFEC' } },
    leveling: {
      type: 'Equalizer Systems',
      additionalStatusBox: [
        indicator('operating', 'OP', 'Operating'),
        indicator('excessiveSlope', 'SLOPE', 'Excessive Slope'),
        indicator('lowVoltage', 'VOLT', 'Low Voltage'),
        indicator('ignitionOn', 'IGN', 'Ignition On'),
        indicator('engageParkBreak', 'BRAKE', 'Engage Park Brake'),
      ],
      utilityButtons: [
        { refName: 'autoLevel', displayName: 'Auto Level', press: command('00', '00', '00', '00', '08') },
        { refName: 'allRetract', displayName: 'Retract All', press: command('00', '00', '00', '00', '03') },
        { refName: 'stop', displayName: 'Stop', press: STOP },
      ],
      jackButtons: sides,
      statusGrid: [
        [point, unseen, point],
        [unseen, unseen, unseen],
        [point, unseen, point],
      ],
    },
  },
} satisfies CoachFile
