import { messageOf } from '../../common/errors'
import { isDue } from '../../common/Moment'
import type { ConfigEnvelope } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { floorPlanOf, usableDocument } from './document'
import { download, endDownload, failDownload, ownFile, processDownload, takeDownload } from './downloads'
import { isFloorPlanTable } from './floorPlanTable'

const DAY = 86_400_000
const WEEK = 7 * DAY

/** What the relay server sends to a phone that has no document. */
interface PushedDocument {
  name: string
  version: string
  make: string
  options?: { heatPump?: boolean; generator?: boolean; tankHeater?: boolean }
  /** The document as JSON text, which was made a JSON text once more. */
  config: string
}

/** Gets documents from the file store, the relay server and the app itself. */
export const sources = {
  /** Fetches the table of all coaches when it is a day old, or at once when forced. Until there is one, the app's own counts. */
  async requestFloorplanObj(this: ConfigLoaderSvc, address: string, force = false): Promise<void> {
    const hasTable = this.floorPlanObj.length > 0
    if (this.fetchingTable || (hasTable && !force && !isDue(this.floorPlanObjLastCheck, DAY))) return
    const now = Date.now()
    this.floorPlanObjLastCheck = now
    this.services.platform.storage.set('floorPlanObjLastCheck', String(now))
    this.fetchingTable = true
    if (!hasTable) await getOwnFloorplans(this)
    try {
      getFloorplans(this, await download(this.services, address))
      this.wanted.floorPlans.end()
    } catch (error) {
      console.error(`Download Error. ${messageOf(error)}`)
      this.wanted.floorPlans.askAgain(() => this.requestFloorplanObj(address, true))
    }
    this.fetchingTable = false
  },

  /** Downloads the document when the last download was a week ago. */
  updateCheck(this: ConfigLoaderSvc): void {
    const { selectedFloorPlan } = this.services.RootState
    this.floorPlanObjLastCheck = 0
    this.downloadingFailure = false
    if (!isDue(this.lastCheck, WEEK)) return
    console.log('WE SHOULD CHECK FOR AN UPDATE!')
    if (selectedFloorPlan) processDownload(this, selectedFloorPlan)
    else endDownload(this)
  },

  /** Caches a document and applies it. If that fails, the cache gets back what it had before the error is thrown. */
  adopt(this: ConfigLoaderSvc, floorPlan: string | null, envelope: ConfigEnvelope): void {
    const { Settings } = this.services
    const { cachedFloorPlanName, cachedFloorPlan } = Settings
    // A store without room for it keeps none: better no document at the next start than an old one.
    Settings.cachedFloorPlan = null
    Settings.cachedFloorPlan = JSON.stringify(envelope)
    Settings.cachedFloorPlanName = floorPlan
    try {
      this.populateData(envelope)
    } catch (error) {
      Object.assign(Settings, { cachedFloorPlanName, cachedFloorPlan })
      throw error
    }
    this.downloadingFailure = false
    this.isFailureKnown = false
    this.wanted.document.end()
    // It may have variables that the coach was never asked for.
    this.requestCvs()
  },

  /** Downloads the document afresh and writes it to the module. */
  downloadRemoteConfig(this: ConfigLoaderSvc): void {
    const { RootState, SocketSvc, platform } = this.services
    if (this.hasCustomID) this.requestSecondaryCoachId()
    console.log('Starting update')
    SocketSvc.finishCommands()
    RootState.blockCan = true
    this.forcedUpdate = true
    this.isFailureKnown = false
    this.lastCheck = 0
    this.floorPlanObjLastCheck = 0
    // A download that hangs does not count.
    this.underWay = undefined
    platform.storage.remove('lastCheck')
    this.requestFloorplanObj(this.floorPlanObjUrl)
    this.updateCheck()
  },

  /** Downloads and applies the document of the selected floor plan again, as soon as one is selected. */
  recalculateConfig(this: ConfigLoaderSvc): void {
    const { selectedFloorPlan } = this.services.RootState
    this.waits.floorPlan.stop()
    if (selectedFloorPlan) processDownload(this, selectedFloorPlan)
    else this.waits.floorPlan.after(3000, () => this.recalculateConfig())
  },

  /** Where the file store has a document of this coach; nothing when there is no such place. */
  setUrl(this: ConfigLoaderSvc, document: 'config.json' | 'avdata.json'): string | undefined {
    const { coach, customCoach } = this.services.RootState
    const { floorPlanEntry } = this
    const usual = `${coach.manufacturer}/${coach.make}/${coach.ver}/${document}`
    const path = customCoach
      ? floorPlanEntry?.custom?.[customCoach.replace('CSTM: ', '')]
      : (document === 'config.json' && floorPlanEntry?.url) || usual
    if (!path) return undefined
    if (/^[a-z][a-z\d+.-]*:|[?#]|(^|\/)\.\.?(\/|$)/i.test(path)) {
      console.error(`${path} is no path of the file store`)
      return undefined
    }
    const place = path.toLowerCase().replace(/\s/g, '_').split('/').map(encodeURIComponent).join('/')
    return `${this.fileStore.toLowerCase()}/${place}`
  },

  /** In the build in which configurations are made, the app's own document takes the place of a download; the floor plan is for one without any. */
  async buildModeConfigLoad(this: ConfigLoaderSvc, floorPlan: string, file: string): Promise<void> {
    try {
      const document = usableDocument(await ownFile(this.services, file))
      await getOwnFloorplans(this)
      const { RootState } = this.services
      RootState.selectedFloorPlan = floorPlanOf(document) || floorPlan
      takeDownload(this, RootState.selectedFloorPlan, document)
    } catch (error) {
      failDownload(this, error)
      this.downloadingFailure = true
      this.remoteConfig = false
      this.reportOnly({ object: messageOf(error), type: 'Download Error', error: 'Download Failed', score: 100 })
    }
  },

  /** A pushed document is applied, but neither cached nor written to the module. */
  takePushedDocument(this: ConfigLoaderSvc, push: PushedDocument): void {
    const { RootState, backendSvc, colorSvc, hvacSvc } = this.services
    try {
      const document = usableDocument(JSON.parse(JSON.parse(push.config)))
      const { name, version, make, options } = push
      RootState.serverVersion = version
      Object.assign(RootState.coach, { model: name, make })
      this.populateData({ data: document, floorPlan: name })
      // The server knows what this very coach has.
      hvacSvc.hasHeatPump = Boolean(options?.heatPump)
      RootState.hasGenerator = Boolean(options?.generator)
      RootState.hasTankHeater = Boolean(options?.tankHeater)
      backendSvc.populateHomeScreen()
      colorSvc.styles = document.style
      colorSvc.processCSS()
    } catch (error) {
      this.reportUnusable('Relay', error)
    }
  },
}

function getFloorplans(loader: ConfigLoaderSvc, table: unknown): void {
  if (!isFloorPlanTable(table)) throw new Error('This is no floor-plan table')
  loader.floorPlanObj = table.floorPlanObj
  loader.makeID = table.makeID
  loader.services.platform.storage.set('cachedfloorPlanObj', JSON.stringify({ data: table }))
}

/** Takes the table that comes with the app. */
async function getOwnFloorplans(loader: ConfigLoaderSvc): Promise<void> {
  try {
    getFloorplans(loader, await ownFile(loader.services, 'floorPlan.json'))
    console.log('floorPlanObj file loading')
  } catch (error) {
    console.error(error)
  }
}
