/*
 * Applies configuration documents to a coach built in memory and checks what its services hold
 * afterwards. aCoach takes a partial document and, where needed, stored settings; populateData
 * applies a further document to the same coach, and receive plays in a message from the bus.
 * Results are read from the shared RootState, from the services and from compiledErrors, which
 * collects what could not be applied. The order of steps matters in many tests, since a later
 * document replaces what an earlier one left behind.
 */
import { expect, test, vi } from 'vitest'
import type { CoachConfig } from '../../app/config/CoachConfig'
import { setupConditionTargets } from '../../app/config/conditionTargets'
import defaultConfig from '../../app/json/config.json'
import { P8RGBV1 } from '../../classes/Lighting/P8RGBV1'
import { P8RGBV2 } from '../../classes/Lighting/P8RGBV2'
import { FusionRadio } from '../../classes/Radios/FusionRadio'
import { ReroRadio } from '../../classes/Radios/ReroRadio'
import type { Circuit } from '../../common/circuit'
import { aCoach, aDocument, type ConfigPart } from '../coach'

// toBe compares identity: a status written to one place must be seen in the others without
// copying. The document must stay untouched by live state, so its own record has no state after
// the change.
test('the registry, the tables and the sections hold the same records, and the document none of them', () => {
  const document = aDocument({ circuits: { dcDim: { circuits: { 3: { refName: 'ceiling', type: 'light' } } } } })
  const { RootState, backendSvc, configLoaderSvc, dgnSvc } = aCoach()
  configLoaderSvc.populateData({ data: document })
  const { ceiling } = RootState.circuits
  ceiling.state = true
  expect(dgnSvc.circuits.dcDim[3]).toBe(ceiling)
  expect(backendSvc.circuits.dcDim.circuits[3]).toBe(ceiling)
  expect(document.circuits.dcDim.circuits[3]).toEqual({ refName: 'ceiling', type: 'light' })
})

test('an option that answers at once shows what depends on it', () => {
  // The name after the first :: is taken when the condition holds, the second when it does not.
  // With the option on, the rule picks no, whose value is false, and writes it to the property
  // named by _key. The light starts hidden, so false can only come from the rule.
  const rule = { conditional: '$rootScope.circuits.porchOpt.state::no::yes', _key: 'hide', no: false, yes: true }
  const coach = aCoach()
  coach.configLoaderSvc.populateData({
    data: aDocument({
      circuits: {
        agsStatus: { circuits: { 9: { refName: 'porchOpt', type: 'opts' } } },
        dcDim: { circuits: { 3: { refName: 'porch', type: 'light', hide: true, condition: rule } } },
      },
    }),
  })
  coach.receive('15FCE', [9, 0, 1])
  expect(coach.RootState.circuits.porch.hide).toBe(false)
})

// Keys 7 and 7a share one entry, so a single status for 7 ends the wait for both. The fan shows
// that the text 'true' does not count as a request to wait.
test('the first status of an awaited variable ends the wait for it', () => {
  const heater = { refName: 'heater', type: 'action', waitForInitCvStatus: true }
  const fan = { refName: 'fan', type: 'action', waitForInitCvStatus: 'true' }
  const stove = { ...heater, refName: 'stove' }
  const coach = aCoach({ circuits: { agsStatus: { circuits: { 7: stove, '7a': heater, 8: fan } } } })
  expect(Object.keys(coach.configLoaderSvc.cvCircuitsToWaitFor)).toEqual(['7'])
  coach.receive('15FCE', [7, 0, 1])
  expect(coach.RootState.circuits.heater.state).toBe(true)
  expect(coach.configLoaderSvc.cvCircuitsToWaitFor).toEqual({})
})

test('a document applied twice gives the same coach', () => {
  const { RootState, backendSvc, configLoaderSvc, dgnSvc, lightSvc } = aCoach()
  const envelope = { data: defaultConfig as unknown as CoachConfig }
  // The services hold live objects, so the state has to be cloned. Without the copy, once would
  // change along with the second application and the comparison would prove nothing.
  const coach = () => structuredClone([RootState.circuits, dgnSvc.circuits, lightSvc.lights, backendSvc.circuits])
  configLoaderSvc.populateData(envelope)
  const once = coach()
  configLoaderSvc.populateData(envelope)
  expect(coach()).toEqual(once)
})

test('each section reaches the service that owns it', () => {
  const coach = aCoach({
    wifiRanger: true,
    displayMake: false,
    rgb: { zone1: { refName: 'rgb', name: 'RGB', colors: {} } },
    fusionRadio: {},
    views: { fusionRadio: true },
    acknowledgementMessages: { slide: 'Look out!' },
    warningMessages: { userWarning: 'disable', slide: { type: 'slide', message: 'x' }, shade: { type: 'shade' } },
    shades: { front: {} },
    circuits: { agsStatus: { circuits: { 7: { refName: 'x', type: 'status', waitForInitCvStatus: true } } } },
  })
  const { RootState, configLoaderSvc, exteriorSvc, lightSvc, radioSvc, shadeSvc } = coach
  expect(RootState).toMatchObject({ hasWifiRanger: true, displayMake: false })
  expect(lightSvc.rgbLights).toMatchObject({ zone1: {} })
  expect(radioSvc.radio).toBeInstanceOf(FusionRadio)
  expect(exteriorSvc).toMatchObject({
    slideObj: { message: 'x' },
    hasConfigWarningMessages: true,
    acknowledgementMessages: { slide: 'Look out!' },
    userMessageSelection: 'disable',
  })
  expect(shadeSvc).toMatchObject({ shadeObj: { type: 'shade' }, shades: { front: {} } })
  // The wait list is keyed by the circuit's number, not by its refName.
  expect(configLoaderSvc.cvCircuitsToWaitFor).toEqual({ 7: expect.objectContaining({ refName: 'x' }) })
})

// The mocked endHold sends the release by looking the awning up by name. The new document has no
// awning, so the message can only go out if the hold is ended before the circuits are replaced.
test('what a finger keeps moving gets its stop before its circuit is replaced', () => {
  const awning = { refName: 'awning', holdRelease: ['can,0x19FEDB00,5,0,0,0,0,0,0,0'] }
  const coach = aCoach({ circuits: { dcDim: { circuits: { 5: awning } } } })
  vi.spyOn(coach.gestures, 'endHold').mockImplementation(() => coach.dgnSvc.configCan('awning', 'holdRelease'))
  coach.configLoaderSvc.populateData({ data: aDocument() })
  expect(coach.sent).toEqual(['19FEDB00 05 00 00 00 00 00 00 00'])
})

// populatePower is made to throw in the middle of an application. The options must still arrive,
// and both blockCan and savingData must be down at the end, or the coach would stay blocked after
// one bad section. The message of the error is kept together with the name of its section.
test('a section that cannot be applied costs the others nothing', () => {
  const coach = aCoach()
  Object.assign(coach.powerSvc, {
    populatePower() {
      throw new Error('Out of power')
    },
  })
  coach.RootState.blockCan = true
  const options = [{ type: 'value', name: 'Size' }]
  coach.configLoaderSvc.populateData({ data: aDocument({ leveling: { type: 'HWH' }, options }) })
  expect(coach.backendSvc.options).toEqual(options)
  expect(coach.RootState.blockCan).toBe(false)
  expect(coach.configLoaderSvc.savingData).toBe(false)
  expect(coach.SocketSvc.compiledErrors).toEqual([expect.objectContaining({ type: 'power', object: 'Out of power' })])
})

// The cast lets through entries that the type forbids. Each list mixes one usable entry with ones
// of the wrong kind, and only the usable one may remain.
test('what is no room, no shade or no floor costs the others nothing', () => {
  const { floorHeatCtr, hvacSvc, lightSvc, shadeSvc } = aCoach({
    hvacButtons: [null, 'front', { name: 'mid' }],
    lightButtons: [null, 'front'],
    p8rgbv2: { salon: null },
    shadeButtons: [7, 'front'],
    shades: { cab: null, left: { room: 'front' } },
    Hvac: { floorHeat: { zones: { rear: null, front: { zone: 4 } } } },
  } as unknown as ConfigPart)
  expect(hvacSvc.hvacButtons).toEqual(['front'])
  expect(lightSvc.lightButtons?.map(({ name }) => name)).toEqual(['front'])
  expect(shadeSvc.shadeButtons).toEqual(['front'])
  expect(Object.keys(shadeSvc.shades)).toEqual(['left'])
  expect(floorHeatCtr.floors.map(([name]) => name)).toEqual(['front'])
})

// The wrong kinds sit at different depths here, so a check at the top of a section would not be
// enough: generator is a record, yet its leg1 is a number beside a good leg2. Such parts are
// dropped without an entry in compiledErrors.
test('a part of the power, the machinery or the radios that is none costs the parts beside it nothing', () => {
  const leg = { out: { volts: '120.0' } }
  const coach = aCoach({
    power: {
      acPower: { shore: 'none', generator: { leg1: 7, leg2: leg }, ags: [null] },
      dcPower: { solar: { chargers: 'goPower', goPowerChargers: [null, 'goPower'] } },
      cerbo: { devices: { bms: 'on', solar: { name: 7, widgetInfo: [null, ['Now', 'power', 'W']] } } },
      lithionics: { devices: { bms: null, bms2: {} } },
    },
    leveling: { type: 'HWH', utilityButtons: [null, { refName: 'stop' }], jackButtons: 'none' },
    audio: { type: 'jlaudio', sources: { FM: null, AM: { name: 'AM' } }, volumeZones: 'all' },
    LmessageCenter: { removeMessages: 7 },
    floorPlan: 'L',
  } as unknown as ConfigPart)
  const { SocketSvc, levelingSvc, powerSvc, radioSvc, receive } = coach
  expect(SocketSvc.compiledErrors).toEqual([])
  expect(powerSvc.power.acPower).toMatchObject({ generator: { leg2: leg } })
  expect(powerSvc.power.acPower).not.toHaveProperty('shore')
  expect(powerSvc.solarChargers.filter(Boolean)).toHaveLength(1)
  // A name given as a number is turned into text, while a null row in widgetInfo is removed.
  expect(powerSvc.cerbo).toEqual({ solar: expect.objectContaining({ name: '7' }) })
  expect(powerSvc.cerbo.solar?.settings.widgetInfo).toEqual([['Now', 'power', 'W']])
  expect(powerSvc.lithionicsDevices).toEqual(['bms2'])
  expect(levelingSvc.levelingSystem).toMatchObject({ utilityButtons: [{ refName: 'stop' }], jackButtons: [] })
  expect(radioSvc.JLAudio).toMatchObject({ sources: { AM: { name: 'AM' } }, volumeZones: {} })
  // A message is played in after loading, because a bad part left in place could first show when a
  // status is handled.
  receive('1FFDC', [1])
  expect(console.error).not.toHaveBeenCalled()
})

// The sources are tried in order: the cached name, then the coach's model, then floorPlan itself,
// where a map gives its first value. In the last row 'J' from the cache wins over the model 'L'.
test.each<[string, ConfigPart, string | null, string | null | undefined]>([
  ['the first of a map', { floorPlan: { l: 'Long', j: 'Short' } }, null, 'Long'],
  ['a text', { floorPlan: 'J' }, null, 'J'],
  ['the coach’s', { coach: { model: 'L' }, floorPlan: { j: 'J', l: 'Long' } }, null, 'L'],
  ['that of the cache', { coach: { model: 'L' }, floorPlan: { j: 'Jay' } }, 'J', 'J'],
])('the floor plan is %s', (_, document, cachedFloorPlanName, floorPlan) => {
  const { RootState } = aCoach(document, { stored: cachedFloorPlanName ? { cachedFloorPlanName } : {} })
  expect(RootState.selectedFloorPlan).toBe(floorPlan)
})

// The cached letter is looked up in the floorPlan map without regard to case, so 'J' finds j and
// gives 'Jay'. A letter that the map lacks empties the model instead of leaving the 'x' of the
// document.
test('the model is that of the floor plan', () => {
  const plans = { coach: { make: 'Corvelle', model: 'x' }, floorPlan: { j: 'Jay' } }
  expect(aCoach(plans, { stored: { cachedFloorPlanName: 'J' } }).RootState.coach.model).toBe('Jay')
  expect(aCoach(plans, { stored: { cachedFloorPlanName: 'L' } }).RootState.coach.model).toBe('')
})

// A section whose name starts with the floor plan's letter replaces the common one as a whole; the
// two are not merged. So lights from views is gone once Lviews exists, while shadeButtons has no
// variant for L and is used as it stands.
test('a section for the floor plan goes before the common one', () => {
  const document: ConfigPart = {
    floorPlan: 'L',
    views: { lights: true, emsPage: false },
    Lviews: { shades: true },
    lightButtons: ['front'],
    LlightButtons: ['rear'],
    shadeButtons: ['bedroom'],
  }
  const { backendSvc, lightSvc, shadeSvc } = aCoach(document)
  expect(backendSvc.views).toMatchObject({ shades: true })
  expect(backendSvc.views).not.toHaveProperty('lights')
  expect(backendSvc.views).not.toHaveProperty('emsPage')
  expect(lightSvc.lightButtons).toEqual([{ name: 'rear', refName: 'rear', displayName: 'Rear', hide: false }])
  expect(shadeSvc.shadeButtons).toEqual(['bedroom'])
})

// The second document still carries the common messageCenter, but LmessageCenter takes its place
// even though it is empty, so the count of calls stays at one.
test('the message center of a floor plan is taken without deletions', () => {
  const coach = aCoach()
  const deletions = vi.spyOn(coach.messageCenterSvc, 'processMessageCenterDeletions')
  const messageCenter = { removeMessages: ['lowBattery'] }
  coach.configLoaderSvc.populateData({ data: aDocument({ messageCenter }) })
  expect(deletions).toHaveBeenCalledExactlyOnceWith(['lowBattery'])
  coach.configLoaderSvc.populateData({ data: aDocument({ floorPlan: 'L', messageCenter, LmessageCenter: {} }) })
  expect(deletions).toHaveBeenCalledTimes(1)
})

test('icons are pictures of the panel and nothing else', () => {
  // The icons of a coach without overrides serve as the base, so the comparison below also proves
  // that a refused override leaves the former picture in place.
  const { icons } = aCoach().backendSvc
  const { backendSvc, SocketSvc } = aCoach({
    iconOverride: {
      lights: 'custom/bulb-2.svg',
      hvac: '../../secret.svg',
      shades: 'https://elsewhere.example/x.svg',
      home: 'x.svg"onerror="alert(1)',
    },
  })
  expect(backendSvc.icons).toEqual({ ...icons, lights: 'custom/bulb-2.svg' })
  // One entry for each refused value: a path that climbs out of its folder, a full address and a
  // name with a quote in it.
  expect(SocketSvc.compiledErrors).toHaveLength(3)
})

// The digits are read as hex whether they come as text or number, so 81 means 0x81, which is 129.
// The document goes before the table, an unreadable value counts as absent, and 0x96 is left when
// neither has one.
test.each([
  ['81', '97', 0x81],
  [81, undefined, 0x81],
  ['none', 97, 0x97],
  [undefined, undefined, 0x96],
])('the controller’s instance is %s in the document and %s in the floor-plan table', (own, ofTable, instance) => {
  const { RootState, configLoaderSvc } = aCoach({ QMDInstance: own })
  configLoaderSvc.floorPlanEntry = { QMDInstance: ofTable }
  // aCoach has already applied the document by now, so the instance must be worked out again for
  // the table entry to count.
  configLoaderSvc.setQmdInstance()
  expect(RootState.QMDInstance).toBe(instance)
})

test.each([
  ['0x19FFB800', true],
  ['0x19FBDA00', false],
  [undefined, false],
])('indicators reported in %s are digital inputs: %s', (statusPGN, digital) => {
  const { RootState } = aCoach({ circuits: { dummyPGN: { statusPGN, circuits: {} } } })
  expect(RootState.digitalInputStatus).toBe(digital)
})

// A condition that is false removes its shade silently, as with bunk. One that cannot be parsed,
// as with bath, removes it too but leaves an entry in compiledErrors.
test('a shade is there while its condition holds; one that cannot be read costs only its shade', () => {
  const { shadeSvc, SocketSvc } = aCoach({
    floorPlan: 'J',
    shades: {
      front: {},
      rear: { conditional: "$rootScope.selectedFloorPlan === 'J'" },
      bunk: { conditional: "$rootScope.selectedFloorPlan === 'L'" },
      bath: { conditional: '((' },
    },
  })
  expect(Object.keys(shadeSvc.shades)).toEqual(['front', 'rear'])
  expect(SocketSvc.compiledErrors).toHaveLength(1)
})

// On floor plan L the awning's condition is false, so the second name, l, is taken and only that
// branch becomes the interlock. Where a condition cannot be evaluated, as for the lift, the first
// branch applies, which here is the one that locks.
test('an interlock may depend on the floor plan', () => {
  const { exteriorSvc } = aCoach({
    floorPlan: 'L',
    warningMessages: {
      operatorsWarning: 'first',
      userWarning: 'second',
      awning: { type: 'awning', conditional: "$rootScope.selectedFloorPlan === 'J'::j::l", l: { message: 'parked' } },
      slide: { type: 'slide', message: 'level' },
      lift: { type: 'lift', conditional: 'nobody.knows::a::b', a: { message: 'locked' }, b: {} },
      rocket: { type: 'rocket', conditional: 'true' },
    },
  })
  expect(exteriorSvc.awningObj).toEqual({ message: 'parked' })
  expect(exteriorSvc.slideObj).toEqual({ type: 'slide', message: 'level' })
  expect(exteriorSvc.liftObj).toEqual({ message: 'locked' })
  // operatorsWarning goes before userWarning when a document has both.
  expect(exteriorSvc.userMessageSelection).toBe('first')
})

const parked = { condition: { parkBrakeStatus: true } }
const off = { condition: { ignitionSwitchStatus: false } }
const onlyWhile = (conditional: string) => ({ type: 'slide', conditional, ...parked })

// The key in warningMessages decides first and the type only when no key matches. That is why a
// misspelt type does no harm under the key slide, and why slideL with off loses to slide with
// parked.
test.each<[string, ConfigPart['warningMessages'], object | undefined]>([
  ['by its name, whatever its type', { slide: { type: 'awnin', ...parked } }, parked],
  ['by its name before others of its type', { slide: parked, slideL: { type: 'slide', ...off } }, parked],
  ['by its type, where none has the name', { slideL: { type: 'slide', ...parked } }, parked],
  ['while it is to count', { slide: onlyWhile('$rootScope.appState') }, parked],
  ['not while it is not to', { slide: onlyWhile('!$rootScope.appState') }, undefined],
  // A text without a condition would lock for good.
  ['not with a text alone, unless name and type agree', { slide: { message: 'x' } }, undefined],
])('the interlock of slides counts %s', (_, warningMessages, expected) => {
  const { exteriorSvc } = aCoach({ warningMessages })
  if (expected) expect(exteriorSvc.slideObj).toMatchObject(expected)
  else expect(exteriorSvc.slideObj).toBeUndefined()
})

// slideL loses to slide, which has the name itself, and sofa matches no machinery by key or type.
// Both are reported under their own keys, while userWarning is a setting and raises no entry.
test('of an interlock that no machinery goes by, the author is told', () => {
  const { SocketSvc } = aCoach({
    warningMessages: { userWarning: 'first', slide: off, slideL: { type: 'slide', ...off }, sofa: { ...off } },
  })
  expect(SocketSvc.compiledErrors.map(({ type }) => type)).toEqual(['warningMessages slideL', 'warningMessages sofa'])
})

// The same coach gets both documents, so the second result shows that a former 'disable' is
// undone: the warning text returns and the confirmation is no longer switched off.
test('the machinery is never without the warnings of its coach', () => {
  const { backendSvc, configLoaderSvc, exteriorSvc } = aCoach()
  exteriorSvc.messages = { userWarning: { genericWarning: 'Mind the step.' } }
  const apply = (warningMessages: { userWarning?: string }) => {
    configLoaderSvc.populateData({ data: aDocument({ warningMessages }) })
    return [exteriorSvc.userWarningMessage, backendSvc.exteriorConfirmDisable]
  }
  expect(apply({ userWarning: 'disable' })).toEqual(['', true])
  expect(apply({})).toEqual(['Mind the step.', false])
})

// Each controller fills its own property, rgbLights for the first and rgbLightsV2 for the second.
// The current zone is rear because front is hidden.
test('RGB zones are those of the controller that the coach has', () => {
  const zones = { front: { name: 'Front', hide: true }, rear: { name: 'Rear' } }
  const first = aCoach({ p8rgbv1: zones }).lightSvc
  expect(first.rgbLights).toMatchObject({ isP8RGB: true, zones: { rear: expect.any(P8RGBV1) } })
  expect(first.currentRgbZone).toBe('rear')
  const second = aCoach({ p8rgbv2: zones }).lightSvc
  expect(second.rgbLights).toBeNull()
  expect(second.rgbLightsV2).toMatchObject({ zones: { front: expect.any(P8RGBV2) } })
})

test('of two radios the Rero one is built', () => {
  const both = aCoach({ rero: { volumeDgn: '0x19EF1000' }, views: { reroRadio: true, fusionRadio: true } })
  expect(both.radioSvc).toMatchObject({ radio: expect.any(ReroRadio), volumeDgn: '0x19EF1000' })
  // Without a fusionRadio section the view alone is enough to build the radio, with an empty set
  // of commands.
  expect(aCoach({ views: { fusionRadio: true } }).radioSvc.fusion?.commands).toEqual({})
})

// Commands missing from the document are added as hidden entries, and one that is present gains
// hide: false, so a reader can rely on hide in all three.
test('the hydronic heater’s pump tests are hidden where the coach has none', () => {
  const { aquaHotSvc } = aCoach({ aquaHot: { commands: { reset: {} } } })
  expect(aquaHotSvc.getAqhCommands).toEqual({
    reset: { hide: false },
    testBoostPump1: { hide: true },
    testBoostPump2: { hide: true },
  })
})

// The address needs manufacturer, make and version. While ver is 0 nothing is requested; once it
// is set, a later tick sends exactly one request. The parts are put in lower case and the space in
// 'Big Rig' becomes an underscore.
test('the coach’s audio-video devices are asked for as soon as the coach is known', () => {
  const coach = aCoach()
  const getAVData = vi.spyOn(coach.configLoaderSvc, 'getAVData')
  Object.assign(coach.RootState.coach, { manufacturer: 'Big Rig', make: 'One', ver: 0 })
  coach.configLoaderSvc.populateData({ data: aDocument({ views: { avZone: true }, avZones: ['salon'] }) })
  expect(coach.av_qv_Svc.currentZone).toBe('salon')
  vi.advanceTimersByTime(3000)
  expect(getAVData).not.toHaveBeenCalled()
  coach.RootState.coach.ver = 'V1'
  vi.advanceTimersByTime(3000)
  expect(getAVData).toHaveBeenCalledExactlyOnceWith('https://files.halvorn.example/big_rig/one/v1/avdata.json')
})

// Dependencies are read out of the condition's text, past brackets, negation and comparisons. The
// condition on the floor plan names no circuit, and each of the two named circuits must list the
// warning exactly once.
test('a circuit knows which others depend on it', () => {
  const coach = aCoach({
    circuits: {
      dcLoad: {
        circuits: {
          1: { refName: 'frontAC', type: 'status' },
          2: { refName: 'rearAC', type: 'status' },
          3: {
            refName: 'warning',
            type: 'status',
            condition: [
              { conditional: "$rootScope.selectedFloorPlan==='J'", _key: 'x' },
              { conditional: '(frontAC.state>=2&&!rearAC.state)::hot::cold', _key: 'x' },
            ],
          },
        },
      },
    },
  })
  const { frontAC, rearAC, warning } = coach.RootState.circuits
  setupConditionTargets(coach, warning as Circuit)
  expect(frontAC?.refNameTargets).toEqual(['warning'])
  expect(rearAC?.refNameTargets).toEqual(['warning'])
})
