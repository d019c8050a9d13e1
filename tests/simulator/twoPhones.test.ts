/*
 * Lets two phones share one simulated coach, its module and its cloud, and checks for which coach
 * each phone takes it, what the module stores in the end and how often a document is written. The
 * tests start from twoPhones, which returns once both phones are connected; then pass moves the
 * fake clock on while links are cut, phones are paused or the network is refused. Most results are
 * read through known, which puts the word of the coach, the version in the module and the choice
 * of both phones side by side.
 */
import { expect, test, vi } from 'vitest'
import { BleConstants } from '../../classes/BLE/BleConstants'
import { prepCanIn } from '../../classes/Filter/prepCanIn'
import type { SimulatorOptions } from '../../simulator'
import { connect } from '../../simulator/coach/Family'
import { Identity } from '../../simulator/coach/Identity'
import { aSimulatedCoach, eventually } from './aSimulatedCoach'

const CONFIG = 0x01
const FILTER = 0x86

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(1000 * seconds)

/** Two phones that know the coach. The file store has the document of another one, a Brisal, in this version. */
async function twoPhones(options?: SimulatorOptions, version = 'Brisal-010227') {
  const simulated = aSimulatedCoach(options)
  const { cloud, coach, module, panel } = simulated
  // The documents share the content of the coach's configuration; only path and version tell them
  // apart.
  const store = (path: string, version: string) =>
    cloud.documents.set(`${path}/v1/config.json`, { ...coach.configuration, version })
  store('talvane/brisal', version)
  const { panel: other, platform: otherPlatform } = simulated.anotherPhone()
  await pass(30)
  // Without this check a phone that never connected would make later failures hard to understand.
  expect([panel, other].map(({ SocketSvc }) => SocketSvc.isReady())).toEqual([true, true])
  /** The owner chooses a coach in the wizard, by the code of its maker and the names in the lists. */
  const say = (code: string, ...names: string[]) => {
    const wizard = panel.manualFloorplanSelectionCtrl
    wizard.manufacturerCode = code
    wizard.validateManufacturer()
    for (const name of names) wizard.choose(name)
    wizard.finalizeData('setCV')
  }
  return {
    ...simulated,
    other,
    otherPlatform,
    store,
    say,
    sayBrisal: () => say('385561', 'Brisal', '1', '24FD'),
    /** What coach and module say, and for which coach each phone takes this one. */
    known: () => [
      [...coach.find(Identity).values.values()].join(' '),
      module.files.stored.get(CONFIG)?.version,
      ...[panel, other].map(({ RootState }) => RootState.selectedFloorPlan),
    ],
  }
}

/**
 * What known gives for either coach: the five values of Identity in one text, the version in the
 * module, then the floorplan of each phone. A value of 255 is one that the coach has not been
 * told.
 */
const brisal = ['1 0 1 1 0', 'Brisal-010227', '24FD', '24FD']
const corvelle = ['255 255 255 255 255', 'V1-010127', 'J', 'J']

test.each([3, 30, 60, 75])('a coach hears all of who it is, though request %i is lost', async requests => {
  const { module, other, sayBrisal, known } = await twoPhones()
  other.configLoaderSvc.requestSecondaryCoachId()
  // The log of the setup must go, as only changes that follow from the choice are counted below.
  vi.mocked(console.log).mockClear()
  sayBrisal()
  // No time has passed since the choice, so the count of requests starts with it. The four numbers
  // let the link break at different stages.
  module.dropLink(requests)
  await pass(60)
  expect(known()).toEqual(brisal)
  // Neither phone ever takes it for a third one.
  const changes = vi.mocked(console.log).mock.calls.filter(([line]) => String(line).startsWith('Changing floorplan'))
  // Both phones log to the same console, hence one line for each of them.
  expect(changes).toEqual([['Changing floorplan to 24FD'], ['Changing floorplan to 24FD']])
})

test('a phone that was away asks which coach this is before it gives the module its document', async () => {
  const { module, panel, otherPlatform, sayBrisal, known } = await twoPhones()
  // The order matters: the second step takes back the first, and the index picks the expected
  // result, Brisal for 0 and Corvelle for 1.
  const steps = [sayBrisal, () => panel.manualFloorplanSelectionCtrl.revertToOriginalFloorplanID()]
  for (const [i, step] of steps.entries()) {
    // Only the second phone sleeps; the first one makes the change and has a minute to bring it to
    // the module.
    otherPlatform.raise('pause')
    await pass(70)
    step()
    await pass(60)
    const document = module.files.stored.get(CONFIG)
    otherPlatform.raise('resume')
    await pass(60)
    expect(known()).toEqual([brisal, corvelle][i])
    // toBe compares the object itself, so even writing the same document once more would fail
    // here.
    expect(module.files.stored.get(CONFIG)).toBe(document)
  }
})

test('a new filter under the old version reaches all phones, even where its way is cut off', async () => {
  let cut = true
  const coach = await twoPhones({
    tell(line) {
      // The link is cut only once. If each writing were cut, the phones could never finish. The
      // callback also needs the variable coach, which exists only after twoPhones has returned, so
      // no file 01 may be written during the setup.
      if (!cut || !line.startsWith('file 01 is written')) return
      cut = false
      coach.module.dropLink()
    },
  })
  const { module, panel, other } = coach
  // As after an update of the app.
  const chassis = panel.bleSocketSvc.defaultFilter?.MessageTypes.find(({ type }) => type === 'chassis')
  Object.assign(chassis ?? {}, { byteMask: '0xFF' })
  panel.configLoaderSvc.downloadRemoteConfig()
  await pass(60)
  // The masks are read from the bytes in the module, not from a phone, and then serve as the
  // measure for both phones.
  const { masks } = prepCanIn.createFromBinary(module.files.stored.get(FILTER)?.bytes ?? new Uint8Array())
  expect([cut, masks['1FFF4']]).toEqual([false, 0xff])
  for (const { RootState, bleSocketSvc } of [panel, other]) {
    expect(bleSocketSvc.canPrep?.masks).toEqual(masks)
    // The ignition must be off here, or the true further down would not show that a frame came
    // through the new filter.
    expect(RootState.ignitionSwitchStatus).toBe(false)
  }
  coach.coach.ignition(true)
  await pass(2)
  expect([panel, other].map(({ RootState }) => RootState.ignitionSwitchStatus)).toEqual([true, true])
})

test('of two phones that update the coach at once only one writes, also after they have connected again', async () => {
  const written: string[] = []
  const { module, panel, other } = await twoPhones({ latency: 40, tell: line => written.push(line) })
  for (const phone of [panel, other]) phone.configLoaderSvc.downloadRemoteConfig()
  await pass(60)
  module.dropLink()
  await pass(60)
  // The list covers the time before and after the lost link, so a second writing after the
  // reconnection would be counted too.
  expect(written.filter(line => line.startsWith('file 01 is written'))).toHaveLength(1)
})

test('a phone that was cut off while it wrote leaves the rest to another one, and no panel lies open meanwhile', async () => {
  const written: string[] = []
  const { panel, other, store } = await twoPhones({ latency: 40, tell: line => written.push(line) })
  store('ostrelin/corvelle', 'V1-020127')
  panel.configLoaderSvc.downloadRemoteConfig()
  // Ten seconds at this latency leave the writing unfinished, so the connection breaks in the
  // middle of it.
  await pass(10)
  panel.bleSocketSvc.connection?.disconnect()
  other.configLoaderSvc.downloadRemoteConfig()
  // Remembers that a lock was seen at all. Without it the loop could pass without having checked
  // any cover.
  let isLocked = false
  for (let second = 0; second < 120; second++) {
    await pass(1)
    for (const { bleSocketSvc, sideBarCtrl } of [panel, other]) {
      // A phone that is cut off or sees no lock has nothing to hide, so it is skipped for this
      // second.
      if (!bleSocketSvc.connection?.writeLocked) continue
      isLocked = true
      expect(sideBarCtrl.covers()).not.toEqual([])
    }
  }
  expect([isLocked, panel.RootState.configVersion]).toEqual([true, 'V1-020127'])
  // The writing that was broken off leaves no such line; only the completed one counts.
  expect(written.filter(line => line.startsWith('file 01 is written'))).toHaveLength(1)
})

test.each(['chosen', 'what it says itself'])(
  'without the internet, all phones have their controls back once the coach is again %s',
  async way => {
    const { platform, otherPlatform, panel, other, say, sayBrisal } = await twoPhones({ latency: 40 })
    const haveControls = () => [panel, other].map(({ RootState }) => Object.keys(RootState.circuits).length > 0)
    // A rejected TypeError is how fetch reports a network failure, so both phones take the path
    // for being off line.
    for (const phone of [platform, otherPlatform]) phone.fetch = () => Promise.reject(new TypeError('No network'))
    sayBrisal()
    await pass(30)
    // The document of the Brisal cannot be fetched, so there are no circuits to show for it.
    expect(haveControls()).toEqual([false, false])
    if (way === 'chosen') say('104207', 'Corvelle', '1', 'J')
    else panel.manualFloorplanSelectionCtrl.revertToOriginalFloorplanID()
    await pass(60)
    expect(haveControls()).toEqual([true, true])
  },
)

test('an update that both owners want is written once', async () => {
  const written: string[] = []
  const tell = (line: string) => void (line.startsWith('file 01') && written.push(line))
  const { panel, platform, other, otherPlatform, store } = await twoPhones({ tell })
  const agree: (() => void)[] = []
  for (const { dialogs } of [platform, otherPlatform]) {
    // The dialog stays open until the test calls the stored function. Both owners can thus be
    // asked before either has agreed.
    dialogs.confirm = () => new Promise(done => agree.push(() => done(true)))
  }
  store('ostrelin/corvelle', 'V1-020127')
  for (const { configLoaderSvc } of [panel, other]) {
    // With 0 the last check lies far back, so that updateCheck does not pass over this one.
    configLoaderSvc.lastCheck = 0
    configLoaderSvc.updateCheck()
  }
  await pass(10)
  expect(agree).toHaveLength(2)
  for (const answer of agree) {
    answer()
    await pass(30)
    // Holds after each answer: the first yes writes the document, the second finds it already
    // there.
    expect(written).toEqual([expect.stringContaining('V1-020127')])
  }
})

test('a phone away from the coach waits for one that writes, and reads by its new filter', async () => {
  const { coach, module, panel, other } = await twoPhones()
  other.SocketSvc.switchConnection()
  await eventually(() => expect(other.SocketSvc.isReady()).toBe(true))
  // The lock is taken at the module itself, without any phone writing, which shows that the cover
  // follows the lock alone.
  module.files.takeLock(BleConstants.WRITE_LOCK_TYPE.CONFIG.id)
  await pass(1)
  expect(other.sideBarCtrl.covers()).toEqual(['configuration'])
  module.files.releaseLock()
  await pass(1)
  expect(other.sideBarCtrl.covers()).toEqual([])
  const chassis = panel.bleSocketSvc.defaultFilter?.MessageTypes.find(({ type }) => type === 'chassis')
  Object.assign(chassis ?? {}, { byteMask: '0xFF' })
  panel.configLoaderSvc.downloadRemoteConfig()
  await pass(15)
  coach.ignition(true)
  await pass(10)
  // The second phone must still be on the remote link, or the next line would prove nothing about
  // it.
  expect(other.SocketSvc.activeSocket()).toBe('remote')
  expect(other.RootState.ignitionSwitchStatus).toBe(true)
})

test('a choice that was cut off when the app was left is no longer made without its owner', async () => {
  for (const answer of [false, true]) {
    const { platform, otherPlatform, panel, other, sayBrisal, known } = await twoPhones()
    // An own property hides the method of the class, so each attempt to send fails and the choice
    // stays unfinished.
    panel.bleSocketSvc.sendOneByOne = () => Promise.reject('Busy')
    sayBrisal()
    await pass(5)
    platform.raise('pause')
    // Removing the own property brings the method of the class back; the resumed phone needs it to
    // carry out a yes.
    Reflect.deleteProperty(panel.bleSocketSvc, 'sendOneByOne')
    other.manualFloorplanSelectionCtrl.revertToOriginalFloorplanID()
    await pass(70)
    // The answer has to be in place before the phone resumes, because the question comes up then.
    platform.answer = answer
    platform.raise('resume')
    await pass(60)
    expect(platform.shown).toEqual([expect.stringContaining('Talvane Brisal 24FD')])
    // Only the phone on which the choice was made asks; the other owner is left alone.
    expect(otherPlatform.shown).toEqual([])
    expect(known()).toEqual(answer ? brisal : corvelle)
  }
})

test('a controller that was exchanged for a blank one does not make two phones write in turn', async () => {
  const written: string[] = []
  const { coach, otherPlatform, sayBrisal, known } = await twoPhones({ latency: 40, tell: line => written.push(line) })
  otherPlatform.raise('pause')
  await pass(70)
  sayBrisal()
  await pass(90)
  // From here the coach has an Identity that was told nothing, while the module still holds the
  // document of the Brisal.
  connect(coach, new Identity(coach, 0x87))
  otherPlatform.raise('resume')
  await pass(300)
  expect(known()).toEqual(brisal)
  // The one writing belongs to the choice itself. Five minutes with both phones awake add no
  // other.
  expect(written.filter(line => line.startsWith('file 01 is written'))).toHaveLength(1)
})

test.each([40, 150])('two phones that come and go agree with coach and module, at %i ms', async latency => {
  const written: (string | undefined)[] = []
  // Keeps the version from a line about a written file 01 and undefined for other lines, which
  // writes then drops.
  const tell = (line: string) => written.push(line.match(/file 01 is written.* (V1.*)/)?.[1])
  // All coaches of the maker go by "V1".
  const { module, panel, platform, other, otherPlatform, store, sayBrisal, known } = await twoPhones(
    { latency, tell },
    'V1-123126',
  )
  const isBrisal = (version: string) => ['1 0 1 1 0', version, '24FD', '24FD']
  const versions = () => [panel, other].map(({ RootState }) => RootState.configVersion)
  // splice(0) empties the list, so each call gives only what was written since the call before.
  const writes = () => written.splice(0).filter(Boolean)

  // The document of the new coach is older.
  sayBrisal()
  await pass(400)
  expect([known(), versions(), writes()]).toEqual([isBrisal('V1-123126'), ['V1-123126', 'V1-123126'], ['V1-123126']])

  // One phone updates the coach time and again, whatever its clock says. The other is never restarted.
  for (const [version, days] of [
    ['V1-010327', -400],
    ['V1-010427', 800],
  ] as const) {
    // The clock jumps back 400 days, then forward 800, while the versions go up by one day each.
    // The newer document must win both times.
    vi.setSystemTime(Date.now() + days * 86_400_000)
    store('talvane/brisal', version)
    panel.configLoaderSvc.downloadRemoteConfig()
    await pass(400)
    expect([known(), versions(), writes()]).toEqual([isBrisal(version), [version, version], [version]])
  }

  // An update from afar, while the other phone is away too.
  otherPlatform.raise('pause')
  panel.SocketSvc.switchConnection()
  await eventually(() => expect(panel.SocketSvc.isReady()).toBe(true))
  store('talvane/brisal', 'V1-010527')
  panel.configLoaderSvc.downloadRemoteConfig()
  await pass(5)
  // After five seconds the remote phone has not changed the module, which still holds the version
  // of the last round. Only the return to the coach brings the new one.
  expect([panel.SocketSvc.activeSocket(), module.files.stored.get(CONFIG)?.version]).toEqual(['remote', 'V1-010427'])
  for (const phone of [platform, otherPlatform]) phone.raise('resume')
  await pass(400)
  expect([known(), versions(), writes()]).toEqual([isBrisal('V1-010527'), ['V1-010527', 'V1-010527'], ['V1-010527']])

  // The coach is again the one that it says by itself, whose document has the same version.
  store('ostrelin/corvelle', 'V1-010527')
  panel.manualFloorplanSelectionCtrl.revertToOriginalFloorplanID()
  await pass(400)
  // Old and new document have the same version here, so comparing versions would show no
  // difference; one writing must still take place.
  expect([known(), writes()]).toEqual([['255 255 255 255 255', 'V1-010527', 'J', 'J'], ['V1-010527']])
})

test('a coach that was told only half of who it is counts as not told, for all phones', async () => {
  const { coach, platform, otherPlatform, sayBrisal, known } = await twoPhones({}, 'V1-010127')
  sayBrisal()
  await pass(60)
  // A third phone began to tell it something else, and never came back.
  coach.find(Identity).values.set(189, 255)
  for (const phone of [platform, otherPlatform]) phone.raise('pause')
  await pass(70)
  for (const phone of [platform, otherPlatform]) phone.raise('resume')
  await pass(100)
  // Value 189 is the fourth of the five. One missing value is enough for both phones to go back to
  // J. The version cannot tell the two coaches apart here, as both documents carry the same one.
  expect(known()).toEqual(['1 0 1 255 0', 'V1-010127', 'J', 'J'])
})

test('the filter of a new coach follows its document, though the link was lost between them', async () => {
  let cut = true
  const simulated = await twoPhones(
    {
      tell(line) {
        if (!cut || !line.startsWith('file 01 is written')) return
        cut = false
        simulated.module.dropLink()
      },
    },
    'V1-010127',
  )
  const { stored } = simulated.module.files
  // Keeps the stored object for comparison. Since the versions of both documents are equal, only a
  // different object shows that the filter was written again.
  const filter = stored.get(FILTER)
  simulated.sayBrisal()
  await pass(100)
  expect([cut, stored.get(FILTER) === filter]).toEqual([false, false])
})

test('two phones do not write in turn when the documents of their coach get another model text', async () => {
  const written: string[] = []
  const tell = (line: string) => void (line.startsWith('file 01') && written.push(line))
  const { panel, other, store } = await twoPhones({ tell })
  // Both have looked for updates this week.
  for (const phone of [panel, other]) phone.configLoaderSvc.lastCheck = Date.now()
  store('ostrelin/corvelle', 'V2-020127')
  panel.configLoaderSvc.downloadRemoteConfig()
  // Long enough for the second phone to answer with a document of its own, if it took the new one
  // for foreign.
  await pass(200)
  expect([panel, other].map(({ RootState }) => RootState.configVersion)).toEqual(['V2-020127', 'V2-020127'])
  expect(written).toHaveLength(1)
})

test('a choice that its owner gives up leaves the coach what it was', async () => {
  const { platform, say, sayBrisal, known } = await twoPhones({ latency: 40 })
  sayBrisal()
  await pass(90)
  say('104207', 'Corvelle', '1', 'L')
  // Half a second is too short to finish at this latency, so the pause falls into the middle of
  // the second choice.
  await pass(0.5)
  platform.raise('pause')
  await pass(70)
  platform.answer = false
  platform.raise('resume')
  await pass(120)
  // The coach stays the Brisal of the first, completed choice; giving up does not take it back to
  // what it says by itself.
  expect(known()).toEqual(brisal)
})

test.each([0.5, 1, 1.5])(
  'a phone that asks %f s after another one hears that the coach has forgotten who it is',
  async later => {
    const { coach, panel, other, sayBrisal } = await twoPhones()
    sayBrisal()
    await pass(90)
    const { values } = coach.find(Identity)
    // Setting keys that exist already adds none, so the map can be changed while it is walked.
    for (const variable of values.keys()) values.set(variable, 255)
    // Not awaited yet: the second question has to start while the first may still be running.
    const first = panel.configLoaderSvc.askCoach()
    await pass(later)
    const second = other.configLoaderSvc.askCoach()
    await pass(20)
    expect([await first, await second]).toEqual([false, false])
  },
)

test('one lost answer makes no phone forget which coach this is', async () => {
  const { coach, module, sayBrisal } = await twoPhones({ latency: 40 })
  sayBrisal()
  await pass(90)
  const { commands = {} } = coach.find(Identity)
  const [[dgn, answer]] = Object.entries(commands)
  let isLost = false
  // The handler is replaced in the object that the coach already uses. It swallows the first
  // request for value 189 and passes everything else on, later requests for 189 included.
  Object.assign(commands, {
    [dgn](data: number[]) {
      if (isLost || data[1] !== 0x81 || data[2] !== 189) answer(data)
      else isLost = true
    },
  })
  vi.mocked(console.log).mockClear()
  module.dropLink()
  await pass(300)
  const changes = vi.mocked(console.log).mock.calls.filter(([line]) => String(line).startsWith('Changing floorplan'))
  // isLost proves that the request was really made and dropped; otherwise an empty list of changes
  // would say little.
  expect([isLost, changes]).toEqual([true, []])
})

test('a coach that has forgotten which one it is counts as unknown, however often it has answered empty before', async () => {
  const { panel, platform } = await twoPhones()
  platform.storage.set('hasCustomID', 'true')
  // Sets the count of earlier empty answers by hand, so that the result cannot depend on starting
  // from zero.
  panel.socketCanSvc.emptyAnswers = 24
  const isKnown = panel.configLoaderSvc.askCoach()
  await pass(20)
  expect(await isKnown).toBe(false)
})

test('a phone that slept while its coach was taken for another one shows all lights, though the dates are the same', async () => {
  const { cloud, coach, panel, platform, other, otherPlatform, sayBrisal } = await twoPhones()
  const { circuits } = coach.configuration
  const dcDim = { ...circuits.dcDim, circuits: { 1: circuits.dcDim.circuits[1] } }
  // This replaces the document from the setup and keeps the coach's own version. It has only
  // circuit 1 under dcDim, so a phone that went by the version alone could keep too few lights.
  cloud.documents.set('talvane/brisal/v1/config.json', { ...coach.configuration, circuits: { ...circuits, dcDim } })
  otherPlatform.raise('pause')
  await pass(70)
  sayBrisal()
  await pass(60)
  panel.manualFloorplanSelectionCtrl.revertToOriginalFloorplanID()
  await pass(5)
  // The first phone goes to sleep, so the other one has to find out by itself.
  platform.raise('pause')
  await pass(70)
  otherPlatform.raise('resume')
  await pass(60)
  coach.light('porchLight', 100)
  await pass(2)
  expect(other.RootState.circuits.porchLight?.state).toBe(true)
})
