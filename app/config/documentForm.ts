import { fieldOf, isRecord } from '../../common/records'

/**
 * '' is a text, [] a list, and {} a record. "*" stands for every name that a record doesn't mention; "?" only for those of
 * records, among which other things may stand.
 */
type Form = '' | Form[] | RecordForm
type RecordForm = { [name: string]: Form }

const records: Form = { '*': {} }
const texts: Form = { '*': '' }
const source: Form = { leg1: { out: {} }, leg2: { out: {} } }
const keys: Form = { '*': { title: '' } }
const floors: Form = { zones: { '*': { schedule: { timeOfDay: records } } } }
const keysWithNames: Form = [{ displayName: '' }]
const jacks: Form = [{ displayName: '', retractJack: { displayName: '' }, extendJack: { displayName: '' } }]
const battery: Form = { batteryName: '' }

/**
 * A document as an example of itself: where this has a record, a document has one as well or nothing at all.
 *
 * What it doesn't mention is read with care by those who use it.
 */
const example: RecordForm = {
  coach: { manufacturer: '', make: '', model: '', customCoach: '' },
  power: {
    acPower: {
      shore: source,
      generator: source,
      inverter: { leg1: {}, leg2: {} },
      ags: { agsButtons: records, quietTimeStartValue: {}, quietTimeEndValue: {} },
      transferSwitch: '',
      breakerSizeList: [],
    },
    dcPower: {
      chassis: { batteryName: '', chassisBridge: { type: '' } },
      solar: { chargers: [], goPowerChargers: [], fsiChargers: [], jaboniChargers: [], controllerType: [] },
      batterySystem: '',
      batteryRegulator: '',
      voltaBreakerSize: [],
      house: battery,
      '?': battery,
    },
    cerbo: { devices: { '*': { name: '', widgetInfo: [['']] } } },
    lithionics: { devices: records },
  },
  circuits: { '?': { name: '' } },
  shades: { '?': { shadeName: '' } },
  tanks: { '?': { title: '' } },
  warningMessages: {},
  acknowledgementMessages: texts,
  validSlides: { slides: [{ extend: {}, retract: {} }] },
  leveling: {
    type: '',
    utilityButtons: keysWithNames,
    statusGrid: [[{}]],
    additionalStatusBox: keysWithNames,
    jackButtons: jacks,
    jackButtonsHC: jacks,
    jackButtonsHS: jacks,
    jackButtonsEC: jacks,
    jackButtonsES: jacks,
  },
  rero: {
    powerControls: keys,
    volumeControls: keys,
    numPad: keys,
    dPadCommands: keys,
    dPadControls: keys,
    inputControls: keys,
    mediaControls: keys,
  },
  fusionRadio: { volumeDgn: '', volumeZones: [''] },
  audio: { type: '', sources: { '*': { name: '' } }, volumeZones: { '*': { name: '' } } },
  avZones: [''],
  lightButtons: [],
  rgb: { '*': { name: '', colors: records } },
  messageCenter: { additionalMessages: records, removeMessages: [''] },
  Hvac: { AirCon: { '*': { refName: '', controller: '' } }, floorHeat: floors, floorheat: floors },
}

/** The same document without what has another form than the panel knows. Each such part costs a line in the log. */
export function inForm<Document extends object>(document: Document): Document {
  // A section for one floor plan is called after that: "LlightButtons".
  const sectionOf = (name: string) => Object.keys(example).find(section => name.endsWith(section)) ?? ''
  const forms = Object.keys(document).map(name => [name, example[sectionOf(name)]])
  return membersIn(document, Object.fromEntries(forms), '') as Document
}

function fitting(given: unknown, form: Form | undefined, place: string): unknown {
  if (form === undefined) return given
  if (form === '' && ['string', 'number'].includes(typeof given)) return String(given)
  if (form !== '' && typeof given === 'object' && given !== null) {
    if (!Array.isArray(form)) return membersIn(given, form, place)
    if (Array.isArray(given)) return Object.values(membersIn(given, { '*': form[0] }, place))
  }
  // Some editors write null for what is left out.
  if (given !== null) console.warn(`The configuration is strange at${place}, which counts as left out`)
  return undefined
}

function membersIn(given: object, form: RecordForm, place: string): Record<string, unknown> {
  const members = Object.entries(given).map(([name, member]) => {
    const other = isRecord(member) ? (form['?'] ?? form['*']) : form['*']
    const known = (fieldOf(form, name) as Form | undefined) ?? other
    return [name, fitting(member, known, `${place} ${name}`)]
  })
  return Object.fromEntries(members.filter(([, member]) => member !== undefined))
}
