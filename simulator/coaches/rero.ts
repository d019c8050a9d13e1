/*
 * Builds the key tables of an AV system, in which each key has a title and the CAN message it
 * sends. A key's code follows from its place in its table: up, right, down, left and ok start at
 * 0x08 and so get 8 to 12. A key put in between shifts the codes of those after it.
 */
import { hex } from '../bytes'
import type { CoachFile } from '../coach/CoachFile'
import { FIRST_INPUT, ReroSystem } from '../coach/ReroSystem'

/** Keys by their names and texts, with codes from `first` on. */
const keys = (first: number, texts: Record<string, string>) =>
  Object.fromEntries(
    Object.entries(texts).map(([name, title], i) => [
      name,
      { title, command: [`can,0x19FFCC00,${hex(first + i)},FF,FF,FF,FF,FF,FF,FF`] },
    ]),
  )
/**
 * The order counts: radio gets FIRST_INPUT + 1, hdmi + 2 and bluetooth + 3, in step with circuits
 * 1 to 3 of reroStatus.
 */
const inputs = { radio: 'Radio', hdmi: 'HDMI', bluetooth: 'Bluetooth' }

export default {
  about: 'Has a Rero AV system.',
  families: [ReroSystem],
  configuration: {
    views: { rero: true },
    DGN: { status: { RERO_STATUS: 'FACD' } },
    rero: {
      powerControls: keys(0x01, { on: 'Power' }),
      volumeControls: keys(0x02, { mute: 'Mute', up: '+', down: '-' }),
      dPadCommands: keys(0x08, { up: 'Up', right: 'Right', down: 'Down', left: 'Left', ok: 'OK' }),
      dPadControls: keys(0x10, {
        previousTrack: '7',
        rScan: '5',
        fScan: '6',
        nextTrack: '8',
        stop: '3',
        pause: '2',
        play: '1',
      }),
      numPad: keys(0x20, {
        one: '1',
        two: '2',
        three: '3',
        four: '4',
        five: '5',
        six: '6',
        seven: '7',
        eight: '8',
        nine: '9',
        zero: '0',
      }),
      mediaControls: keys(0x30, { menu: 'Menu', source: 'Source', band: 'Band' }),
      inputControls: { ...keys(FIRST_INPUT + 1, inputs), ...keys(0x3f, { navi: 'Navi' }) },
    },
    circuits: {
      reroStatus: {
        name: 'Rero',
        statusPGN: '0x19FACD00',
        selected: true,
        circuits: { 1: { refName: 'Radio' }, 2: { refName: 'HDMI' }, 3: { refName: 'Bluetooth' } },
      },
    },
  },
} satisfies CoachFile
