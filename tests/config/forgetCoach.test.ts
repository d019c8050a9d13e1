/*
 * Loads a coach that has as much as possible, replaces it with a plain one and requires the
 * services to look like those of a panel that had the plain one from the start. ofEveryKind and
 * sections supply circuits and settings, stateOf turns the services into plain records, and
 * toEqual compares the two panels. A new field of a service is therefore compared without a change
 * here, and one that loading does not reset makes the test fail once something above fills it.
 */
import { expect, test, vi } from 'vitest'
import { circuitKinds } from '../../app/config/circuitKinds'
import { Service } from '../../app/core/Service'
import { Timer, Timers } from '../../common/timers'
import { partsOf } from '../../simulator/coach/CoachFile'
import { configurationWith } from '../../simulator/coach/configuration'
import { aCoach, aDocument, type ConfigPart } from '../coach'
import type { Panel } from '../panel'

/** Has whatever a circuit of any kind may need. */
const anything = {
  name: 'Up',
  room: 'front',
  location: 'interior',
  zone: 1,
  function: 'control',
  message: 'No generator',
  disable: 'false',
  timer: 5,
  emsLoads: { a: { refName: 'tub', dynamicName: true } },
  ext: { refName: 'mainExt' },
  ret: { refName: 'mainRet' },
}
/**
 * Numbers count up from 200, so no two kinds share a key. The long ending gives the kinds that
 * split a refName something to find, as in lightLockExtendUp. A kind added to circuitKinds joins
 * by itself.
 */
const ofEveryKind = Object.keys(circuitKinds).map((type, i) => [
  i + 200,
  { ...anything, refName: `${type}LockExtendUp`, type },
])

/** Laid over the simulated coach that has everything. Its own circuits keep their numbers, since they name each other. */
const sections: ConfigPart = {
  floorPlan: 'L',
  style: 'nightColors',
  displayMake: false,
  waitForStatus: true,
  QMDInstance: 81,
  appOptions: { lightpage: { dimming: 'bulb' } },
  canVariables: { level: { value: 1 } },
  systemInfo: { 1: 'Front module' },
  iconOverride: { lights: 'custom/bulb.svg' },
  views: { fusionRadio: true, rero: true, avZone: true, exterior: true },
  audio: { type: 'other' },
  fusionRadio: { volumeDgn: '0x19EF0000' },
  rero: { volumeDgn: '0x19EF1000' },
  avZones: ['salon'],
  tankHeater: true,
  aquaGo: true,
  aquaGoNoAntiFreeze: true,
  Hvac: { combi: { type: 'externalDevice', device: 'truma' } },
  aquaHot: { commands: { reset: {} } },
  rgb: { zone1: { refName: 'rgb', name: 'RGB', colors: {}, show: [] } },
  lightMasterAdditions: { on: { fan: 'press' } },
  roomMasterAdditions: { front: { on: { fan: 'press' } } },
  roomMasterExclusions: { front: { lights: ['entry'] } },
  customLightMaster: { on: {} },
  lightButtons: ['front'],
  shades: { front: {} },
  shadeButtons: ['front'],
  machineName: 'Bunks',
  constantIgnitionWarning: true,
  constantParkingWarning: true,
  dependentIgnitionWarning: true,
  dependentParkingWarning: true,
  acknowledgementMessages: { slide: 'Look out!' },
  warningMessages: {
    userWarning: 'disable',
    customPopupWarning: 'Mind the gap',
    ...Object.fromEntries(['slide', 'awning', 'lift', 'machine', 'shade'].map(type => [type, { type, message: 'x' }])),
  },
  validSlides: { slides: [{ name: 'Galley' }] },
  leveling: { type: 'HWH' },
  messageCenter: { present: false, removeMessages: ['x'] },
  actionItems: [{ displayName: 'Away' }],
  action: { enable: true },
  options: [{ type: 'value', name: 'Size' }],
  nameArray: { rooms: ['x'] },
  goPowerOneBattery: true,
  forceBrekHeatPump: true,
  wifiRanger: true,
  ignoreSecondaryCoachID: true,
  requestSolarConfigStatus: true,
  power: { acPower: { generator: { genStatusBar: {} } } },
  circuits: {
    dcDim: { circuits: { ...Object.fromEntries(ofEveryKind), 115: { bedLift: { isBedLift: true } } } },
    dummyPGN: {
      statusPGN: '0x19FFB800',
      circuits: {
        201: { refName: 'slideFault', exteriorPageSlideFault: 'Stuck', slideFaultTarget: 'front' },
        202: { refName: 'awningFault', exteriorPageAwningFault: 'Stuck', awningFaultTarget: 'front' },
        203: { refName: 'liftFault', exteriorPageLiftFault: 'Stuck', liftFaultTarget: 'front' },
      },
    },
    E210: { circuits: { 207: { refName: 'options', type: 'options', byte2: { refName: 'slideOpt' } } } },
    locks: { circuits: { 201: { refName: 'seatHeat', type: 'seating', function: 'temp' } } },
    agsStatus: {
      circuits: {
        207: { refName: 'x', type: 'status', waitForInitCvStatus: true },
        208: { refName: 'bedOption', type: 'bedLift' },
        209: { refName: 'shadesPage', type: 'optsPage' },
      },
    },
  },
}

/**
 * Timers hold scheduling details, and a service is compared under its own name; following either
 * would lead the walk away from the state.
 */
const isMachinery = (value: unknown) => [Timer, Timers, Service].some(kind => value instanceof kind)

/** What the services hold, without code and timers. */
function stateOf(panel: Panel) {
  // Holds the objects on the path from the service to the current value, not all that were met. An
  // object that contains itself ends the walk there.
  const within = new Set<unknown>()
  const plain = (value: unknown): unknown => {
    // A field that becomes undefined counts as absent in toEqual, so functions and timers do not
    // take part.
    if (typeof value === 'function' || isMachinery(value)) return undefined
    if (typeof value !== 'object' || value === null || within.has(value)) return value
    within.add(value)
    // Maps and sets are numbered in the order of insertion, so that order counts. A map with a
    // leading to 1 becomes { 0: { 0: 'a', 1: 1 } }.
    const members = value instanceof Map || value instanceof Set ? [...value].entries() : Object.entries(value)
    const record = Object.fromEntries([...members].map(([name, member]) => [name, plain(member)]))
    // Taken off the path again, so that a record shared by two fields is written out in both.
    within.delete(value)
    return record
  }
  const services = Object.entries(panel).filter(([, service]) => service instanceof Service)
  // The field services leads to the other services, which are compared by themselves.
  return Object.fromEntries(services.map(([name, { services, ...fields }]) => [name, plain(fields)]))
}

test('another coach keeps nothing of the one before', () => {
  // Parts without a configuration of their own count as empty.
  const everything = partsOf('everything').map(({ configuration = {} }) => configuration)
  const document = configurationWith([...everything, aDocument(sections)]) as unknown as ConfigPart
  const panel = aCoach(document)
  // Frames add state that the configuration alone does not create. The first bytes 201, 208 and
  // 209 are keys of circuits in sections, and 1FFB8 is the middle of the statusPGN of dummyPGN.
  panel.receive('1FFB8', [201, 1])
  panel.receive('15FCE', [208, 0, 2])
  panel.receive('15FCE', [209, 0, 1])
  // Changed by hand, so that loading has something to reset here as well.
  panel.dgnSvc.machinesNotEmpty = false
  panel.configLoaderSvc.populateData({ data: aDocument() })
  // Gives timers that the first coach started the time to fire; what they still change would show
  // in the comparison.
  vi.advanceTimersByTime(5000)
  const other = aCoach()
  // Both panels get the same frame after loading, so a leftover that alters how a frame is handled
  // is found as well.
  for (const { receive } of [panel, other]) receive('1FEDA', [250])
  expect(stateOf(panel)).toEqual(stateOf(other))
})
