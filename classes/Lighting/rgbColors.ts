import type { P8RGB, Rgb } from './P8RGB'

/** The colours along the "RGB" slider. Between two of them it fades from one to the other. */
const hues: [position: number, color: Rgb][] = [
  [0, [255, 0, 0]],
  [150, [255, 255, 0]],
  [200, [0, 255, 0]],
  [350, [0, 255, 255]],
  [450, [0, 0, 255]],
  [500, [255, 0, 255]],
  [600, [255, 0, 0]],
]

export function hueColor(position: number): Rgb {
  const i = Math.max(
    1,
    hues.findIndex(([end]) => position <= end),
  )
  const [[start, from], [end, to]] = [hues[i - 1], hues[i]]
  return mix(from, to, (100 * (position - start)) / (end - start))
}

/** What makes a colour: a place on the "RGB" slider, and by how many percent that hue is lightened, and then darkened. */
export interface Parts {
  rgb: number
  lightened: number
  darkened: number
}

/** White, grey and black have no hue, and so no parts. */
export function partsOf(color: Rgb): Parts | undefined {
  const [least, most] = [Math.min(...color), Math.max(...color)]
  if (least === most) return undefined
  const hue = color.map(value => 255 * ((value - least) / (most - least))) as Rgb
  return { rgb: positionOf(hue), lightened: (100 * least) / most, darkened: 100 - (100 * most) / 255 }
}

function positionOf(hue: Rgb): number {
  const isBetween = (from: Rgb, to: Rgb) => hue.every((value, i) => (value - from[i]) * (value - to[i]) <= 0)
  const i = hues.findIndex(([, from], i) => isBetween(from, hues[i + 1][1]))
  const [[start, from], [end]] = [hues[i], hues[i + 1]]
  const faded = Math.max(...hue.map((value, i) => Math.abs(value - from[i])))
  return start + ((end - start) * faded) / 255
}

/** So many percent of the way from one colour to another. */
export function mix(from: Rgb, to: Rgb, percent: number): Rgb {
  return from.map((value, i) => value + ((to[i] - value) * percent) / 100) as Rgb
}

export const [BLACK, WHITE]: Rgb[] = [
  [0, 0, 0],
  [255, 255, 255],
]

/** As a style has it. */
export const css = (color: Rgb) => `rgb(${color.join(', ')})`

/** A colour to choose by name, and where the sliders stand for it. */
export interface Preset {
  name: string
  color: Rgb
  rgb: number
  saturation: number
  /** What the page shows of it, where that is another colour. */
  preview?: Rgb
  /** Between which greens a zone has this colour, where its module rounds them. */
  greens?: [from: number, to: number]
}

const [red, orange, blue, magenta]: Preset[] = [
  { name: 'Red', color: [255, 0, 0], rgb: 0, saturation: 0 },
  { name: 'Orange', color: [255, 165, 0], rgb: 97.059, saturation: 0, greens: [160, 180] },
  { name: 'Blue', color: [0, 0, 255], rgb: 450, saturation: 0 },
  { name: 'Magenta', color: [255, 0, 255], rgb: 500, saturation: 0 },
]

/** Those of each version of the controller. */
export const presets: Record<'p8rgbv1' | 'p8rgbv2', Preset[]> = {
  p8rgbv1: [
    red,
    orange,
    { name: 'Yellow', color: [255, 255, 0], rgb: 150, saturation: 0 },
    { name: 'Green', color: [0, 150, 0], rgb: 250, saturation: 58.824, preview: [0, 255, 0], greens: [140, 160] },
    blue,
    magenta,
  ],
  p8rgbv2: [
    red,
    orange,
    { name: 'Green', color: [0, 255, 0], rgb: 200, saturation: 0 },
    blue,
    magenta,
    { name: 'White', color: WHITE, rgb: 350, saturation: 100 },
  ],
}

export function isPreset({ color: [red, green, blue], greens = [green, green] }: Preset, zone: P8RGB): boolean {
  const [from, to] = greens
  return zone.mode === 0 && zone.red === red && zone.blue === blue && zone.green >= from && zone.green <= to
}
