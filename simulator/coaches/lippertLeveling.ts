/*
 * Describes a coach with Lippert jacks, on the messages and status circuits of leveling. It offers
 * four sets of jack buttons under separate keys, three taken from the shared sides and one for
 * single corners.
 */
import type { CoachFile } from '../coach/CoachFile'
import { LippertJacks } from '../coach/LippertJacks'
import { command, jack, STOP, sides, statusCircuits } from './leveling'

/**
 * Two corners add up to a side: Left Front 00,10 and Left Rear 01,00 together make 01,10, which
 * retracts Left.
 */
const corners = [
  jack('Left Front', ['00', '10'], ['00', '40']),
  jack('Left Rear', ['01', '00'], ['04', '00']),
  jack('Right Front', ['10', '00'], ['40', '00']),
  jack('Right Rear', ['00', '01'], ['00', '04']),
]

const colors = { red: '#d63c3c', green: '#2bb637', blue: '#3c8cd6' }
const point = (displayName: string) => ({ ...colors, displayName })
/**
 * Corners start hidden, while the points of the sides start visible.
 */
const corner = (displayName: string) => ({ ...point(displayName), hide: true })

/**
 * The slice takes Front, Left and Right and drops Rear, so it depends on the order of `sides`.
 */
export default {
  about: 'Stands on a slope; its jacks tell their faults and have a touchpad of their own.',
  families: [LippertJacks],
  configuration: {
    views: { leveling: true },
    circuits: statusCircuits,
    DGN: {
      status: {
        LEVELING_CONTROL_STATUS: 'FFED',
        LEVELING_JACK_STATUS: 'FFEC',
        LIPPERT_LEVELING_SENSOR_STATUS: 'FFEB',
      },
    },
    leveling: {
      type: 'Lippert',
      utilityButtons: [
        { refName: 'cancel', displayName: 'Abort Process', hide: true, press: STOP },
        { refName: 'autoLevel', displayName: 'Auto Level', press: command('00', '00', '00', '00', '08') },
        { refName: 'allRetract', displayName: 'Retract All', press: command('00', '00', '00', '00', '03') },
        { refName: 'clearFaults', displayName: 'Clear Faults', press: command('00', '00', '00', '00', '0B') },
      ],
      jackButtonsHS: sides.slice(0, 3),
      jackButtonsHC: sides,
      jackButtonsES: corners,
      jackButtonsEC: sides,
      statusGrid: [
        [corner('frontLeft'), point('front'), corner('frontRight')],
        [point('left'), { hide: true }, point('right')],
        [corner('bottomLeft'), point('rear'), corner('bottomRight')],
      ],
    },
  },
} satisfies CoachFile
