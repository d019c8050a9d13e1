import { messageOf } from '../../common/errors'
import type { Timer } from '../../common/timers'
import type { Services } from '../services'
import type { CoachConfig, ConfigEnvelope } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { ownDocument, usableDocument } from './document'

/** How long the file store has for its answer: while a new document is on its way, the bus may be blocked. */
const TIME_OUT = 120_000
/** In ms: how often it is looked whether the internet is back, and how long a store that refuses is left alone at most. */
const [PROBE, LONGEST_PAUSE] = [5000, 3_600_000]

/** Gets one of the data files that come with the app. */
export const ownFile = ({ platform, timers }: Services, file: string) =>
  timers.within(TIME_OUT, () => platform.dataFile(file))

/** Any answer but a JSON document fails, as the login page of a hotspot does. */
export function download({ platform, timers }: Services, address: string): Promise<unknown> {
  return timers.within(TIME_OUT, async signal => {
    const answer = await platform.fetch(address, { cache: 'reload', signal })
    const body = await answer.text()
    if (!answer.ok) throw new Error(`${answer.status} ${body}`)
    return JSON.parse(body)
  })
}

/** A file that the store has not given yet. It is asked for again for as long as somebody wants it. */
export class WantedFile {
  readonly #wait: Timer
  /** In ms: how long a store that refuses is left alone. */
  #pause = 0

  constructor(readonly services: Services) {
    this.#wait = services.timers.create()
  }

  /** Asks as soon as there is the internet. A store that refuses is asked less and less often. */
  askAgain(ask: () => void): void {
    const { backendSvc } = this.services
    this.#pause = backendSvc.internetConnection ? Math.min(2 * this.#pause || PROBE, LONGEST_PAUSE) : 0
    const tryNow = () => {
      if (backendSvc.internetConnection) ask()
      else this.#wait.after(PROBE, tryNow)
    }
    this.#wait.after(this.#pause || PROBE, tryNow)
  }

  /** It is there, or nobody wants it any more. */
  end(): void {
    this.#wait.stop()
    this.#pause = 0
  }
}

/**
 * Downloads the document of a floor plan, applies and caches it, and brings the module in step.
 *
 * Until there is another one, the document that the phone has stays in force.
 */
export function processDownload(loader: ConfigLoaderSvc, floorPlan: string): void {
  const { RootState } = loader.services
  const { manufacturer, make, ver } = RootState.coach
  if (!manufacturer || !make || !ver) {
    endDownload(loader)
    loader.remoteConfig = true
    loader.waits.coachIdentity.after(1000, () => {
      if (floorPlan === RootState.selectedFloorPlan) processDownload(loader, floorPlan)
    })
    return
  }
  loader.waits.coachIdentity.stop()
  const address = loader.setUrl('config.json')
  if (address) {
    downloadDocument(loader, floorPlan, address)
  } else {
    endDownload(loader)
    loader.remoteConfig = true
  }
}

async function downloadDocument(loader: ConfigLoaderSvc, floorPlan: string, address: string): Promise<void> {
  const { RootState } = loader.services
  loader.savingData = true
  loader.downloading = true
  const asked = `${floorPlan} ${address}`
  if (loader.underWay === asked) return
  loader.underWay = asked
  // By the time of the answer the coach may have said that it is another one.
  const isWanted = () =>
    loader.underWay === asked && asked === `${RootState.selectedFloorPlan} ${loader.setUrl('config.json')}`
  try {
    const document = usableDocument(await download(loader.services, address))
    if (isWanted()) takeDownload(loader, floorPlan, document)
  } catch (error) {
    if (isWanted()) failDownload(loader, error)
  }
  if (loader.underWay !== asked) return
  loader.underWay = undefined
  endDownload(loader)
  // What it has said of itself meanwhile may have been dropped.
  loader.askCoachLater()
}

export function takeDownload(loader: ConfigLoaderSvc, floorPlan: string, document: CoachConfig): void {
  const { Settings } = loader.services
  console.log('SETTING FLOORPLAN')
  if (loader.testAllConfigs) {
    loader.config = { data: document }
    loader.populateData(loader.config)
  } else {
    saveData(loader, floorPlan, { data: document })
  }
  if (loader.forcedUpdate) {
    loader.forcedUpdate = false
    loader.updateModule(Settings.cachedFloorPlan)
  } else {
    loader.checkModuleConfigVersion()
  }
}

/** Applies and caches a downloaded document, with the identity of the coach that it was downloaded for. */
function saveData(loader: ConfigLoaderSvc, floorPlan: string, envelope: ConfigEnvelope): void {
  const { RootState, platform } = loader.services
  RootState.coach.model = RootState.selectedFloorPlan
  envelope.data.coach = { ...RootState.coach, customCoach: RootState.customCoach }
  loader.adopt(floorPlan, envelope)
  loader.lastCheck = Date.now()
  platform.storage.set('lastCheck', String(loader.lastCheck))
  console.log(`${floorPlan} has been saved!`)
}

export function failDownload(loader: ConfigLoaderSvc, reason: unknown): void {
  const { configBuildMode } = loader.services.RootState
  loader.lastCheck = 0
  console.error(`Download Error. ${messageOf(reason)}`)
  loader.reportOnly({ object: messageOf(reason), type: 'Failed Download', error: 'Download Failed', score: -101 })
  // The panel has all it needs, and its owner has not asked for more.
  if (hasDocument(loader) && !loader.forcedUpdate) return
  loader.wanted.document.askAgain(() => downloadMissing(loader))
  loader.downloadingFailure = !configBuildMode && !loader.isFailureKnown
  loader.remoteConfig = !loader.downloadingFailure
}

/** Whether the phone has the document of this very coach. */
function hasDocument({ services }: ConfigLoaderSvc): boolean {
  const { customCoach } = services.RootState
  const own = ownDocument(services)
  return own !== undefined && (customCoach === undefined || customCoach === own.coach?.customCoach)
}

/** Downloads by itself what the coach cannot do without. */
function downloadMissing(loader: ConfigLoaderSvc): void {
  const { selectedFloorPlan } = loader.services.RootState
  if (selectedFloorPlan && !loader.testAllConfigs && !hasDocument(loader)) processDownload(loader, selectedFloorPlan)
}

/** Lets frames pass again and takes away what covers the screen, however a download ended. */
export function endDownload(loader: ConfigLoaderSvc): void {
  loader.services.RootState.blockCan = false
  loader.downloading = false
  loader.savingData = false
}
