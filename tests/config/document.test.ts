/*
 * Covers the functions that judge a downloaded document before it is applied. usableDocument
 * removes parts that cannot be read and throws if something essential is missing; the version
 * helpers turn a version into a sortable number, a model or a text; isForCoach compares the
 * document with the coach that the panel knows.
 */
import { expect, test } from 'vitest'
import type { CoachConfig } from '../../app/config/CoachConfig'
import { isForCoach, usableDocument, versionOf, versionToDateInt, versionToModel } from '../../app/config/document'
import defaultConfig from '../../app/json/config.json'
import { aDocument, type ConfigPart } from '../coach'
import { aPanel } from '../panel'

test('the document of the app is usable', () => {
  // Works on a clone, so that the imported configuration stays as it is whatever happens to the
  // document.
  expect(usableDocument(structuredClone(defaultConfig))).toMatchObject({ version: expect.any(String) })
})

// The last column holds the circuits that remain. undefined means that the whole section goes, {}
// that it stays without circuits. A null circuit goes alone, and circuit 4 beside it stays.
test.each([
  ['null', null, undefined],
  ['a text', 'tanks', undefined],
  ['a section without circuits', {}, {}],
  ['a section with an empty list', { circuits: [] }, {}],
  [
    'a section with a circuit that is null',
    { circuits: { 3: null, 4: { refName: 'fresh' } } },
    { 4: { refName: 'fresh' } },
  ],
])('%s costs the rest of the document nothing', (_, tanks, left) => {
  const { circuits } = aDocument()
  const document = usableDocument({ ...aDocument(), circuits: { ...circuits, tanks } })
  expect(document.circuits).toEqual({ ...circuits, tanks: left && { circuits: left } })
})

test('a name that is a record counts as left out, and what stands beside it stays', () => {
  // The one parameter fills every place for a name, so the same document can be built with records
  // as names and with none.
  const document = (name?: object) =>
    aDocument({
      circuits: { dcDim: { name, circuits: { 3: {} } } },
      power: { dcPower: { house: { batteryName: name }, spare: { batteryName: name }, multiBattery: true } },
      shades: { label: ['dayNight'], nightMasterOnly: true, front: { shadeName: name } },
      tanks: { direction: 'horizontal', grey: { title: name, present: true } },
      leveling: { utilityButtons: [{ displayName: name }], jackButtons: [{ displayName: name }] },
    } as ConfigPart)
  // toEqual treats a field that is undefined like one that is absent, so either way of dropping a
  // name passes.
  expect(usableDocument(document({}))).toEqual(document())
})

// toThrow looks for the reason within the message, so the wording around it is free.
test.each([
  ['nothing', undefined, 'DGN.command'],
  ['a text', '<html>', 'DGN.command'],
  ['no DGNs', { ...aDocument(), DGN: {} }, 'DGN.command'],
  ['no sections', { ...aDocument(), circuits: null }, 'circuits'],
  ['a list of sections', { ...aDocument(), circuits: [] }, 'circuits'],
  ['no circuit in any section', { ...aDocument(), circuits: { dcDim: { circuits: { 3: 'x' } } } }, 'no circuits'],
  ['no views', { ...aDocument(), views: undefined }, 'views'],
  ['no generator', { ...aDocument(), power: { acPower: {} } }, 'power.acPower.generator'],
])('%s is refused with the reason', (_, document, reason) => {
  expect(() => usableDocument(document)).toThrow(reason)
})

// The digits are month, day and year: 102918 becomes 181029, so a later date is a larger number.
// Five digits are still read, with a year of one digit: 02271 gives 1, 02, 27, hence 10227. Four
// digits are too few and give 0.
test.each([
  ['V2-102918', 181029, 'V2'],
  ['Halvorn-031522', 220315, 'Halvorn'],
  ['V2-02271', 10227, 'V2'],
  ['V2-1029', 0, 'V2'],
  ['V2-', 0, 'V2'],
  ['1.0.0', 1, '1.0.'],
  ['', 0, ''],
  [null, 0, ''],
])('the version %s has the date %i and the model "%s"', (version, date, model) => {
  expect(versionToDateInt(version)).toBe(date)
  expect(versionToModel(version)).toBe(model)
})

test.each([
  [{ version: 'V1' }, 'V1'],
  [{ version: 2.1 }, '2.1'],
  [{}, '1.0.0'],
])('the version of %j is the text "%s"', (document, version) => {
  // The version of aDocument is removed first, so that the last row really has none and falls back
  // to '1.0.0'.
  expect(versionOf({ ...aDocument(), version: undefined, ...document } as CoachConfig)).toBe(version)
})

const corvelle = { manufacturer: 'Ostrelin', make: 'Corvelle', ver: 'V1', model: 'J' }

// The third column changes the coach of the panel, not the document. With several floor plans the
// list decides: the document names L as its model but also lists J, which is selected. As long as
// ver is 0 the coach is unknown, and another make is accepted.
test.each<[string, ConfigPart, present: object, expected: boolean]>([
  ['of the same coach', { coach: corvelle }, {}, true],
  ['of another make', { coach: { ...corvelle, make: 'Brisal' } }, {}, false],
  ['of another version', { coach: { ...corvelle, ver: 'V2' } }, {}, false],
  ['of another floor plan', { coach: { ...corvelle, model: 'L' } }, {}, false],
  ['of several floor plans', { coach: { ...corvelle, model: 'L' }, floorPlan: { j: 'J', l: 'L' } }, {}, true],
  ['that names no coach', {}, {}, true],
  ['of another make, while the coach is not known,', { coach: { ...corvelle, make: 'Brisal' } }, { ver: 0 }, true],
])('a document %s fits the coach or not', (_, document, present, expected) => {
  const panel = aPanel()
  panel.RootState.selectedFloorPlan = 'J'
  panel.RootState.coach = { ...corvelle, ...present }
  expect(isForCoach(panel, aDocument(document))).toBe(expected)
})
