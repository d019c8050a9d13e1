import type { CoachFile } from '../coach/CoachFile'
import { output } from '../coach/keys'
import { ModuleRgb } from '../coach/ModuleRgb'

/** A strip of coloured lamps on an output of the main controller, which switches and dims it. */
const strip = (name: string, number: number) => ({
  name,
  powerRefName: `rgbPower${number}`,
  dimmable: true,
  on: [output(number, 'on')],
  off: [output(number, 'off')],
  hold: [output(number, 'dim')],
  holdRelease: [output(number, 'stop')],
})
const power = (number: number) => [number, { refName: `rgbPower${number}`, name: `RGB ${number}`, dimmable: true }]

/** The zones "salon" and "galley", for either version of the controller. */
export const zones = {
  salon: { refName: 'salon', name: 'Salon', strips: { ceiling: strip('Ceiling', 105), floor: strip('Floor', 106) } },
  galley: { refName: 'galley', name: 'Galley', strips: { counter: strip('Counter', 107) } },
}

export const circuits = (type: 'P8RGBV1' | 'P8RGBV2') => ({
  dcDim: { circuits: Object.fromEntries([105, 106, 107].map(power)) },
  agsStatus: {
    circuits: Object.fromEntries(
      Object.keys(zones).flatMap((zone, i) =>
        ['command', 'settings', 'status'].map((kind, j) => [240 + 3 * i + j, { refName: `rgb_${zone}_${kind}`, type }]),
      ),
    ),
  },
})

export default {
  about: 'Has coloured lights that the main controller drives.',
  families: [ModuleRgb],
  configuration: { views: { p8rgbv2: true }, p8rgbv2: zones, circuits: circuits('P8RGBV2') },
} satisfies CoachFile
