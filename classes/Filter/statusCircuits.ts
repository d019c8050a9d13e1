import type { ConfiguredCircuits } from '../../common/circuit'

/** Numbers of circuits; or "N/A" where a message has none, and "dynamic" where any may come. */
type StatusCircuits = number[] | 'N/A' | 'dynamic'

/** The circuits that a coach has of each status message, by its DGN ("1FEDA"). */
export function statusCircuits({ circuits: sections }: ConfiguredCircuits): Map<string, StatusCircuits> {
  const found = new Map<string, StatusCircuits>()
  for (const section of Object.values(sections)) {
    for (const [number, circuit] of Object.entries(section.circuits ?? {})) {
      const statusPGN = circuit?.statusPGN || section.statusPGN
      const dgn = dgnOfStatus(statusPGN)
      if (!statusPGN) console.warn('PGN missing')
      if (dgn) found.set(dgn, withCircuit(found.get(dgn) ?? [], Number.parseInt(number, 10)))
      else reportStatus(section.name)
    }
    if (section.name !== 'OverView' && !dgnOfStatus(section.statusPGN)) reportStatus(section.name)
  }
  return found
}

function reportStatus(section: string | undefined): void {
  console.warn(`${section}: Does not have a valid status pgn`)
}

/** "0x19FEDA00" gives "1FEDA": of the first byte only the data page counts. */
function dgnOfStatus(statusPGN: unknown): string | undefined {
  if (typeof statusPGN !== 'string' || statusPGN.length !== 10) return undefined
  return (Number.parseInt(statusPGN.slice(2, 4), 16) & 1) + statusPGN.slice(4, 8)
}

/** A configuration writes "dynamic" as circuit -2 and "N/A" as circuit -1. */
function withCircuit(known: StatusCircuits, circuit: number): StatusCircuits {
  if (circuit === -2) return 'dynamic'
  if (circuit === -1) return 'N/A'
  if (!(circuit >= 0) || known === 'dynamic') return known
  if (known === 'N/A') console.error('Error --> Config.json contains a -1 or -2 in the dcDim circuit section.')
  else if (!known.includes(circuit)) known.push(circuit)
  return known
}
