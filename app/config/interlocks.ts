import { isRecord } from '../../common/records'
import { machineryKinds } from '../devices/exterior/operationMessages'
import type { CoachConfig } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'

type Warnings = NonNullable<CoachConfig['warningMessages']>
type Entry = Record<string, unknown>

/** Each has a record `slideObj`, `machineObj` ... of what must hold before it may move. */
const kinds = [...machineryKinds, 'shade']
/** What else stands among these records. */
const texts = ['operatorsWarning', 'userWarning', 'customPopupWarning']

/** What must hold before each kind of machinery may move. */
export function populateInterlocks(loader: ConfigLoaderSvc, warnings: Warnings = {}): void {
  const { exteriorSvc, shadeSvc } = loader.services
  const read = new Set<unknown>()
  for (const kind of kinds) {
    let interlock: Entry | undefined
    for (const entry of entriesFor(kind, warnings)) {
      const found = inForce(loader, entry)
      // With a text but no condition it locks for good. That must be meant, and not come of a wrong name or type.
      const isMeant = entry.type === kind && (entry.conditional ? found !== entry : entry === warnings[kind])
      if (found && !found.condition && !isMeant) continue
      read.add(entry)
      // What chooses nothing for this coach takes no condition back.
      if (found || !interlock?.condition) interlock = found
    }
    Object.assign(kind === 'shade' ? shadeSvc : exteriorSvc, { [`${kind}Obj`]: interlock })
  }
  for (const [name, entry] of Object.entries(warnings)) {
    if (texts.includes(name) || read.has(entry)) continue
    loader.reportCircuit(entry, `warningMessages ${name}`, 'No machinery goes by this warning', 10)
  }
}

/**
 * The entry that is named after the kind, whatever its type; where there is none, that of the type. Others of the type count
 * if they choose something for this very coach. The last one holds.
 */
function entriesFor(kind: string, warnings: Warnings): Entry[] {
  const { [kind]: own } = warnings
  return Object.values(warnings)
    .filter(isRecord)
    .filter(entry => entry === own || (entry.type === kind && (entry.conditional || !isRecord(own))))
}

/** The entry itself, or what it chooses, if anything. It may also count only while something holds. */
function inForce(loader: ConfigLoaderSvc, entry: Entry): Entry | undefined {
  const { evalSvc } = loader.services
  const { conditional, type } = entry
  if (!conditional) return entry
  const isChoice = String(conditional).includes('::')
  // Where that can't be worked out, the first one holds: better a wrong lock than none.
  let found: unknown = isChoice ? Object.values(entry).find(isRecord) : entry
  loader.attempt(`warningMessages ${type}`, () => {
    found = isChoice ? evalSvc.processLocationConditional(entry) : evalSvc.eval(conditional) && entry
  })
  return isRecord(found) ? found : undefined
}
