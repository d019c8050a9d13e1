/** The classes that colour the bar of a tank: usually, and where its level is one to mind. */
export interface TankColor {
  normal: string
  caution?: string
  warning?: string
  /** Gas has a colour for each of these instead. */
  low?: string
  full?: string
  disc?: string
  /** It is the end of the tank that has to be minded, not its being full. */
  runsDry?: boolean
}

const levels = { caution: 'caution', warning: 'warning' }

/** By the names of tanks. Several of a kind are numbered: "fresh", "fresh2", but also "grey", "g2". */
const tankColor: [names: RegExp, TankColor][] = [
  [/^fresh/, { normal: 'water', ...levels, runsDry: true }],
  [/^(grey|g\d|livewell|raw)/, { normal: 'grey', ...levels }],
  [/^(black|b\d|bc\d)/, { normal: 'black', ...levels }],
  [/^(oil|gas|hydraulic)/, { normal: 'good', ...levels, runsDry: true }],
  [/^lpg/, { normal: 'good', low: 'caution', full: 'heating', disc: 'warning' }],
  [/^(lng|fuel)/, { normal: 'good' }],
  [/^diesel/, { normal: 'caution' }],
]

/** One to which the configuration gives a colour usually has that. */
export function colorOf(key: string, ownColor?: string): TankColor {
  const [, color = { normal: 'water' }] = tankColor.find(([names]) => names.test(key)) ?? []
  return ownColor ? { ...color, normal: 'ownColor' } : color
}
