import type { CanByte } from '../../common/can'
import { isRecord } from '../../common/records'
import { storedJson } from '../core/stored'
import { type ListedCoach, listCoaches } from './coachList'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { identityVariables } from './identity'
import { variableRequest } from './variableRequests'

/** The controllers that may keep a coach's identity, the bank in which they do, and the one in which some have it. */
const controllers = [0x81, 0x87, 0x88, 0x92, 0x96, 0x97, 0x98]
const [BANK, OTHER_BANK] = ['1F', '1E']
const NONE = 0xff
const VERSION = 189

/** How often the coach is told, at most, while one of its controllers says otherwise. */
const ATTEMPTS = 3
/** In ms: what the last answer takes, which the module may hold back for a second. */
const ANSWER_TIME = 3000
/** In ms: after this it is tried again over a link that takes nothing now. */
const PAUSE = 1000

/** Under this key stands what the coach has yet to be told. It outlasts the link and the app. */
const KEY = 'untoldIdentity'

interface Untold {
  /** Another coach must never be told. */
  coachId: string | null
  /** Without one the coach is told that its owner has not said which one it is. */
  coach?: ListedCoach
  /** What it was told before. */
  former?: ListedCoach
}

/** What a controller says of an identity variable. */
export type Answer = [variable: number, value: number]

const isUntold = (value: unknown): value is Untold => isRecord(value) && 'coachId' in value

/** Makes a coach say which one it is, and loads its configuration once it does. */
export const toldIdentity = {
  /** Without a coach, the present one is to say by itself again which one it is. */
  tellCoach(this: ConfigLoaderSvc, coach?: ListedCoach): void {
    const { Settings, platform } = this.services
    const { former } = untoldBy(this) ?? { former: toldCoach(this) }
    platform.storage.set(KEY, JSON.stringify({ coachId: Settings.knownCoachId, coach, former }))
    this.mayTell = true
    this.goOnTelling()
  },

  /** Whether the coach has yet to hear something. */
  isTelling(this: ConfigLoaderSvc): boolean {
    return untoldBy(this) !== undefined
  },

  /** Goes on with what the coach has yet to be told. */
  goOnTelling(this: ConfigLoaderSvc): void {
    this.telling ??= goOn(this).finally(() => {
      this.telling = undefined
    })
  },

  /**
   * Asks the coach which one it is: since this phone has heard that, another one may have told it something else.
   *
   * What it answers counts at once. Gives false if it has yet to say by itself which one it is, as after a reset. Fails when the
   * link does not take all questions.
   */
  askCoach(this: ConfigLoaderSvc): Promise<boolean> {
    this.question ??= ask(this).finally(() => {
      this.question = undefined
    })
    return this.question
  },

  /** From now on, and after the next start of the app, the coach is the one that it says itself. Until then it is unknown. */
  forgetIdentity(this: ConfigLoaderSvc): void {
    const { storage } = this.services.platform
    for (const key of ['hasCustomID', 'floorplanID']) storage.remove(key)
    this.setFloorPlan([0x49, 0x44])
    this.isReset = true
    this.showMFPButton = true
  },
}

/** Tells it all from the beginning: nobody knows how much of it has arrived before the link was lost. */
async function goOn(loader: ConfigLoaderSvc): Promise<void> {
  const { RootState, platform } = loader.services
  const untold = untoldBy(loader)
  if (!untold) return
  // While the app was put away, another phone may have set the coach right.
  loader.mayTell ||= await platform.dialogs.confirm(questionAbout(untold.coach))
  if (!loader.mayTell) {
    platform.storage.remove(KEY)
    await takeBack(loader, untold)
    return
  }
  // Why it could not leave is in the log of the link.
  const hasLeft = await tell(loader, untold.coach).then(
    () => true,
    () => false,
  )
  // Meanwhile the owner may have unpaired the phone, put it away, or chosen another coach.
  const isWanted = loader.mayTell && JSON.stringify(untoldBy(loader)) === JSON.stringify(untold)
  if (hasLeft && isWanted) finish(loader, untold.coach)
  else if (RootState.appState) loader.waits.telling.after(PAUSE, () => loader.goOnTelling())
}

/** The coach stays what it was. It may have heard half of what it was to be told. */
async function takeBack(loader: ConfigLoaderSvc, { former }: Untold): Promise<void> {
  const answers = await answersTo(loader, requests(BANK)).catch(() => [])
  if (former && answers.some(isVersion) && !answers.some(isKnown)) {
    loader.waits.telling.after(0, () => loader.tellCoach(former))
  } else {
    loader.confirmIdentity()
  }
}

/** What the coach was told last, by this phone or another one. */
function toldCoach({ floorPlanObj, hasCustomID, services }: ConfigLoaderSvc): ListedCoach | undefined {
  const told = hasCustomID && services.platform.storage.get('floorplanID')
  return told ? listCoaches(floorPlanObj).find(({ frame }) => told.startsWith(frame.slice(0, 7).join())) : undefined
}

const questionAbout = (coach: ListedCoach | undefined) =>
  coach
    ? `Your coach was not told yet that it is a ${coach.make} ${coach.model} ${coach.floorPlan}. Tell it now?`
    : 'Your coach was not told yet to say by itself which one it is. Tell it now?'

const isVersion = ([variable]: Answer) => variable === VERSION
/** A coach without a version is none: it was told only half of who it is. */
const isKnown = (answer: Answer) => isVersion(answer) && answer[1] !== NONE

async function ask(loader: ConfigLoaderSvc): Promise<boolean> {
  if (loader.ignoreSecondaryCoachID) return true
  // Many empty answers in a row take it away meanwhile.
  const { hasCustomID } = loader
  loader.identityParts.clear()
  const answers = await answersTo(loader, requests(BANK))
  // An answer may be lost.
  if (!hasCustomID || !answers.some(isVersion) || answers.some(isKnown)) return hasSaid(loader)
  if ((await answersTo(loader, requests(OTHER_BANK))).some(isKnown)) return true
  loader.forgetIdentity()
  loader.services.SocketSvc.requestCurrentState()
  return false
}

/** Whether the coach has said which one it is, if it was reset. */
async function hasSaid(loader: ConfigLoaderSvc): Promise<boolean> {
  if (!loader.isReset) return true
  loader.services.SocketSvc.requestCurrentState()
  // What it says takes as long as an answer.
  await answersTo(loader, [])
  return !loader.isReset
}

function untoldBy({ services }: ConfigLoaderSvc): Untold | undefined {
  const untold = storedJson(services.platform.storage, KEY, isUntold)
  return untold?.coachId === services.Settings.knownCoachId ? untold : undefined
}

/** Fails when the link does not take all of it. */
async function tell(loader: ConfigLoaderSvc, coach: ListedCoach | undefined): Promise<void> {
  const told = new Map(identityVariables.map((variable, i) => [variable, coach?.variables[i] ?? NONE]))
  const { [VERSION]: version, ...others } = Object.fromEntries(told)
  // A coach without a version is none, so nobody takes one that has heard only half for another one.
  const steps = [{ [VERSION]: NONE }, others, { [VERSION]: version }]
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    const commands = [...steps.flatMap(step => writes(loader, step)), ...requests(BANK)]
    loader.identityAnswers.clear()
    const answers = await answersTo(loader, commands)
    if (answers.every(([variable, value]) => value === told.get(variable))) return
  }
  console.error('A controller of the coach still says that it is another one')
}

/**
 * What every controller has said last of each variable, some time after the commands have left.
 *
 * It may have been asked by another phone just before: the module doesn't repeat what all phones know.
 */
async function answersTo({ identityAnswers, services }: ConfigLoaderSvc, commands: CanByte[][]): Promise<Answer[]> {
  await services.SocketSvc.sendOneByOne(commands)
  await new Promise<void>(done => services.timers.after(ANSWER_TIME, done))
  return [...identityAnswers.values()]
}

function finish(loader: ConfigLoaderSvc, coach: ListedCoach | undefined): void {
  const { storage } = loader.services.platform
  storage.remove(KEY)
  loader.identityParts.clear()
  if (coach) {
    storage.set('hasCustomID', 'true')
    loader.loadCoach(coach)
  } else {
    loader.forgetIdentity()
    loader.checkModuleConfigVersion()
  }
}

function writes({ services }: ConfigLoaderSvc, values: Record<string, number>): CanByte[][] {
  const { variableWriteCode } = services.build
  return Object.entries(values).flatMap(([variable, value]) =>
    controllers.map(controller => {
      return ['0x19FED900', 0xff, controller, Number(variable), BANK, value, 0xff, 0xd1, variableWriteCode]
    }),
  )
}

const requests = (bank: string) =>
  identityVariables.flatMap(variable => controllers.map(controller => variableRequest(controller, variable, bank)))
