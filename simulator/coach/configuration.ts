import usual from '../../app/json/config.json'

type Document = Record<string, unknown>
export type Configuration = typeof usual

/** One circuit of a coach's configuration. */
export interface Circuit {
  number: number
  refName: string
  type?: string
  /** As people call it: "front ceiling". */
  name: string
  dimmable: boolean
}

interface Configured {
  refName: string
  name?: string
  type?: string
  room?: string
  dimmable?: boolean
}

/** The usual configuration with these laid over it, the last one on top. */
export function configurationWith(layers: Document[]): Configuration {
  return layers.reduce(laidOver, usual) as Configuration
}

/** Records are laid over each other member by member, and null takes a member away. */
function laidOver(below: Document, above: Document): Document {
  const joined = { ...below }
  for (const [name, value] of Object.entries(above)) {
    const present = below[name]
    if (value === null) delete joined[name]
    else joined[name] = isRecord(present) && isRecord(value) ? laidOver(present, value) : value
  }
  return joined
}

const isRecord = (value: unknown): value is Document =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** What the configuration says of an air conditioner, or of a fan in the roof. */
interface AirConditioner {
  instance: number
  refName: string
  /** Its make. */
  controller?: string
  type?: string
  room?: string
}

export function airConditionersIn({ Hvac }: Configuration): AirConditioner[] {
  const { AirCon = {} } = Hvac as { AirCon?: Record<string, Omit<AirConditioner, 'instance'>> }
  return Object.entries(AirCon).map(([instance, configured]) => ({ instance: Number(instance), ...configured }))
}

export function circuitsIn({ circuits }: Configuration, section: string): Circuit[] {
  const sections: Record<string, { circuits: Record<string, Configured> } | undefined> = circuits
  const found = new Map<number, Circuit>()
  for (const [key, circuit] of Object.entries(sections[section]?.circuits ?? {})) {
    // "12a" and "12b" show the same output.
    const number = Number.parseInt(key, 10)
    const { refName, name = refName, type, room = '', dimmable = false } = circuit
    const spoken = `${room} ${name.replace('<br>', ' ')}`.trim().toLowerCase()
    if (!found.has(number)) found.set(number, { number, refName, type, name: spoken, dimmable })
  }
  return [...found.values()]
}
