/** The commands of a device, for one way of sending them. */
type Section = Record<string, { title?: string; command?: string | string[] }>

const found = import.meta.glob<Record<string, Section>>('../public/avSetup/irCodes/*.json', {
  eager: true,
  import: 'default',
})

/** The command files by their names in the app: "avSetup/irCodes/direcTV.json". */
export const irCodes = Object.fromEntries(
  Object.entries(found).map(([path, file]) => [path.replace('../public/', ''), file]),
)
