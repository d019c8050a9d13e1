import type { CvCircuit } from '../../common/circuit'
import { isRecord } from '../../common/records'
import type { Timer } from '../../common/timers'
import { addOperations, type Joined, Service } from '../core/Service'
import { storedJson, storedNumber } from '../core/stored'
import type { Services } from '../services'
import { application } from './application'
import { avData } from './avData'
import type { ConfigEnvelope } from './CoachConfig'
import { usableEnvelope } from './document'
import { WantedFile } from './downloads'
import { findings } from './findings'
import { type FloorPlanEntry, type FloorPlanTable, isFloorPlanTable } from './floorPlanTable'
import { identity } from './identity'
import { moduleExchange } from './moduleExchange'
import { sources } from './sources'
import { type Answer, toldIdentity } from './toldIdentity'
import { variableRequests } from './variableRequests'

const operations = [
  application,
  avData,
  findings,
  identity,
  moduleExchange,
  sources,
  toldIdentity,
  variableRequests,
] as const
export interface ConfigLoaderSvc extends Joined<typeof operations> {}

/**
 * Gets the configuration document of the coach, keeps it in step with the module and applies it.
 *
 * The phone's cached document is the reference: it is compared with the module's on every connection.
 */
export class ConfigLoaderSvc extends Service {
  /** The document cached when the app started; while all configurations are tested, the one under test. */
  config: ConfigEnvelope | undefined
  /** The document that is applied now. */
  inForce: ConfigEnvelope | undefined

  // What the screens show of the exchange
  /** The module's document is in order, as far as is known. While it is false, a cover lies over the panel. */
  remoteConfig = true
  downloading = false
  downloadingFailure = false
  /** The owner knows that there is no document to be had, and goes on without. */
  isFailureKnown = false
  /** A document is being stored or applied. */
  savingData = false
  /** This phone writes the module's document. */
  writingConfig = false
  /** Another phone writes the module's document. */
  writeLocked = false
  /** Seconds that the owner is asked to wait for the other phone. */
  secondUserTimer = 120
  /** The top of the exterior confirmation, in pixels. */
  notchHeight = 0

  // The configuration tester
  configTestMode = false
  /** Every floor plan is applied in turn; none is cached. */
  testAllConfigs = false

  // The coach's identity
  floorPlanObj: FloorPlanTable['floorPlanObj'] = []
  makeID: FloorPlanTable['makeID'] = {}
  /** What the table says of this coach. */
  floorPlanEntry: FloorPlanEntry | undefined
  /** Why the coach is not known; null while it is. */
  coachIdError: string | null = 'Error: 0-0-0-0-0'
  /** How many times in a row the receive router found the coach unknown. */
  noCoachIdYet = 0
  /** The timer by which the receive router looks whether the coach is known. */
  validCoachID: Timer | undefined
  /** Offers the choice of a floor plan by hand. */
  showMFPButton = false
  ignoreSecondaryCoachID = false
  /** An identity frame has come since the app started. */
  identified = false
  /** When the coach was last known for one, in ms of `performance.now()`. */
  identifiedAt = -1
  /** The question to the coach which one it is, while that has yet to answer. */
  question: Promise<boolean> | undefined
  /** The owner wants the coach to be told which one it is, and has not left the app since. */
  mayTell = false
  /** The coach is being told, or its owner asked whether that is still to be done. */
  telling: Promise<void> | undefined
  /** The identity variables that have come so far, by number. */
  readonly identityParts = new Map<number, number>()
  /** What each controller has said last of each identity variable, by sender and number. */
  readonly identityAnswers = new Map<string, Answer>()

  /** The coach's configuration variables, by number. */
  variables: Record<string, CvCircuit> | undefined
  variablesRequested = false
  /** The variables whose first status the remote link waits for. */
  cvCircuitsToWaitFor: Record<string, CvCircuit> = {}
  /** The climate screen has been told on which zone to open. */
  landed = false

  // The exchange with the file store and the module
  /** When a document was last downloaded, in milliseconds. */
  lastCheck: number
  /** When the floor-plan table was last fetched, in milliseconds. */
  floorPlanObjLastCheck: number
  fetchingTable = false
  /** What the file store has yet to give. */
  readonly wanted = {
    document: new WantedFile(this.services),
    floorPlans: new WantedFile(this.services),
    avCatalog: new WantedFile(this.services),
    avData: new WantedFile(this.services),
  }
  /** The floor plan and the address of the download under way, in one text. */
  underWay: string | undefined
  /** The next downloaded document goes to the module, whatever that has. */
  forcedUpdate = false
  /** The owner was asked whether to update the module, and is not asked again until the app starts anew. */
  updateOffered = false
  /**
   * The latest comparison of the two documents: only that has consequences. The coach may have said before which one it is, and
   * the module may lack the filter of its document.
   */
  comparison = { isCoachKnown: false, hasFilter: true }
  /** How often this connection has asked for the module's version again. */
  versionRetries = 0
  /** How many documents this connection has taken to the module unasked, of one coach. */
  writes = 0
  /** What the module has as its document is none. */
  isModuleUnreadable = false

  /** Each wait has its own timer, so that none is ever pending twice. */
  readonly waits = {
    coachIdentity: this.services.timers.create(),
    floorPlan: this.services.timers.create(),
    moduleRead: this.services.timers.create(),
    moduleVersion: this.services.timers.create(),
    writeAlert: this.services.timers.create(),
    writeLockCountdown: this.services.timers.create(),
    variables: this.services.timers.create(),
    secondaryCoachId: this.services.timers.create(),
    telling: this.services.timers.create(),
    avData: this.services.timers.create(),
  }

  constructor(services: Services) {
    super(services)
    const { RootState, Settings, SocketSvc, backendSvc, platform } = services
    const { storage, lifeCycle } = platform
    RootState.coach = {
      year: '2020',
      manufacturer: storage.get('coachManufacturer') || 'Ostrelin',
      make: storage.get('coachMake') || 'Ostrelin',
      model: Settings.cachedFloorPlanName || 'Halvorn',
      minorVer: storage.get('minorVer') || 0,
      ver: storage.get('coachVer') ?? 0,
    }
    backendSvc.devMode = storage.get('devMode') === 'true'
    this.lastCheck = storedNumber(storage, 'lastCheck') ?? 0
    this.floorPlanObjLastCheck = storedNumber(storage, 'floorPlanObjLastCheck') ?? 0
    this.#readCache()

    SocketSvc.on('ready', () => this.moduleReady())
    SocketSvc.on('writeLocked', event => this.moduleWriteLocked(event))
    SocketSvc.on('writeLockGranted', event => this.moduleWriteLockGranted(event))
    SocketSvc.on('writeUnlocked', event => this.moduleWriteUnlocked(event))
    SocketSvc.on('setFloorPlan', push => this.takePushedDocument(push))
    lifeCycle.on('ready', () => this.#onDeviceReady())
    lifeCycle.on('pause', () => {
      this.mayTell = false
      this.waits.telling.stop()
    })
    lifeCycle.on('resume', () => console.log('Device resume'))
  }

  #readCache(): void {
    const { Settings, platform } = this.services
    const isCachedTable = (value: unknown): value is { data: FloorPlanTable } =>
      isRecord(value) && isFloorPlanTable(value.data)
    const table = storedJson(platform.storage, 'cachedfloorPlanObj', isCachedTable)
    if (table) Object.assign(this, { floorPlanObj: table.data.floorPlanObj, makeID: table.data.makeID })
    if (!Settings.cachedFloorPlan) return
    try {
      this.config = usableEnvelope(Settings.cachedFloorPlan)
    } catch (error) {
      this.#forgetCache(error)
    }
  }

  /** The module's document takes the place of a cached one that cannot be used. */
  #forgetCache(reason: unknown): void {
    const { Settings } = this.services
    this.reportUnusable('Cache', reason)
    Settings.cachedFloorPlan = null
    Settings.cachedFloorPlanName = null
  }

  #onDeviceReady(): void {
    const { RootState, platform } = this.services
    this.getAVConfig(this.avConfigUrl)
    if (RootState.configBuildMode) this.buildModeConfigLoad('Config', 'config.json')
    if (this.config) this.#applyCached(this.config)
    this.requestFloorplanObj(this.floorPlanObjUrl)
    if (platform.device.platform === 'android') {
      platform.page.fullScreen().catch(error => console.warn(`The system bars stay as they are: ${error}`))
    }
    this.adjustMarqueeMarkTop()
  }

  #applyCached(envelope: ConfigEnvelope): void {
    try {
      this.populateData(envelope)
      // Until the module's version is known.
      this.remoteConfig = false
    } catch (error) {
      this.#forgetCache(error)
    }
  }

  /** Keeps the exterior confirmation clear of what the screen has at its top. */
  adjustMarqueeMarkTop(): void {
    const { device, page } = this.services.platform
    const height = Math.max(page.width, page.height)
    if (device.platform === 'android') this.notchHeight = 30
    else if (height > 926) this.notchHeight = /ipad/i.test(device.model) ? 50 : 0
    else this.notchHeight = height > 736 ? 70 : 40
  }

  /** The identity comes from the coach's configuration variables, not from its broadcast. */
  get hasCustomID(): boolean {
    return this.services.platform.storage.get('hasCustomID') === 'true'
  }

  /** The phone has a document, and no other one is on its way in its place. */
  get localConfig(): boolean {
    const { RootState, Settings } = this.services
    return Boolean(Settings.cachedFloorPlan) && !RootState.blockCan
  }

  /** The version of the module's document says nothing until that was read. */
  get isReadDue(): boolean {
    return this.services.platform.storage.get('unknownOnBoard') !== null
  }

  set isReadDue(isDue: boolean) {
    this.#note('unknownOnBoard', isDue)
  }

  /** The module is to have the phone's document, and has not got all of it. */
  get isWriteDue(): boolean {
    return this.services.platform.storage.get('unfinishedWrite') !== null
  }

  set isWriteDue(isDue: boolean) {
    this.#note('unfinishedWrite', isDue)
  }

  /** The coach has yet to say again which one it is. Up to then the phone may have the document of another one. */
  get isReset(): boolean {
    return this.services.platform.storage.get('coachReset') !== null
  }

  set isReset(isReset: boolean) {
    this.#note('coachReset', isReset)
  }

  #note(key: string, isDue: boolean): void {
    const { storage } = this.services.platform
    if (isDue) storage.set(key, 'true')
    else storage.remove(key)
  }

  /** Where documents come from; a development build may use a store of its own. */
  get fileStore(): string {
    const { build, RootState, backendSvc } = this.services
    return !RootState.production && backendSvc.devMode ? build.developmentFileStore : build.fileStore
  }

  get floorPlanObjUrl(): string {
    return `${this.fileStore}/files/floorPlan.json`
  }

  get avConfigUrl(): string {
    return `${this.fileStore}/files/avConfig.json`
  }
}

addOperations(ConfigLoaderSvc, operations)
