import { messageOf } from '../../common/errors'
import type { CoachConfig, ConfigEnvelope } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { usableDocument } from './document'
import { isFloorPlanTable } from './floorPlanTable'

const DAY = 86_400_000
const WEEK = 7 * DAY
/** How long the file store has for its answer: while a new document is on its way, the bus may be blocked. */
const TIME_OUT = 120_000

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
  // The floor-plan table

  /** Fetches the table of all coaches when it is a day old, or at once when forced. */
  async requestFloorplanObj(this: ConfigLoaderSvc, address: string, force = false): Promise<void> {
    const { RootState, platform } = this.services
    const now = Date.now()
    if (this.fetchingTable) return
    if (!force && now - this.floorPlanObjLastCheck <= DAY) {
      if (!this.floorPlanObj.length) this.floorPlanObjLastCheck = 0
      return
    }
    this.floorPlanObjLastCheck = now
    platform.storage.set('floorPlanObjLastCheck', String(now))
    this.fetchingTable = true
    try {
      this.getFloorplans(await this.download(address))
    } catch (error) {
      console.error(`Download Error. ${messageOf(error)}`)
      if (!this.floorPlanObj.length) await this.getOwnFloorplans()
    }
    this.fetchingTable = false
    RootState.apply()
  },

  getFloorplans(this: ConfigLoaderSvc, table: unknown): void {
    if (!isFloorPlanTable(table)) throw new Error('This is no floor-plan table')
    this.floorPlanObj = table.floorPlanObj
    this.makeID = table.makeID
    this.services.platform.storage.set('cachedfloorPlanObj', JSON.stringify({ data: table }))
  },

  /** Takes the table that comes with the app. */
  async getOwnFloorplans(this: ConfigLoaderSvc): Promise<void> {
    try {
      this.getFloorplans(await this.services.platform.dataFile('floorPlan.json'))
      console.log('floorPlanObj file loading')
    } catch (error) {
      console.error(error)
    }
  },

  // Documents of the file store

  /** Downloads the document when the last download was a week ago, else goes on with the one that the phone has. */
  updateCheck(this: ConfigLoaderSvc): void {
    const { selectedFloorPlan } = this.services.RootState
    this.floorPlanObjLastCheck = 0
    this.downloadingFailure = false
    if (this.lastCheck + WEEK >= Date.now()) {
      this.loadCachedFloorPlan()
      return
    }
    console.log('WE SHOULD CHECK FOR AN UPDATE!')
    if (selectedFloorPlan) this.processDownload(selectedFloorPlan)
    else this.endDownload()
  },

  /** Goes on with the document that the phone has, or reads the module's. */
  loadCachedFloorPlan(this: ConfigLoaderSvc): void {
    this.waits.cachedDocument.after(1500, () => {
      this.localConfig = Boolean(this.services.Settings.cachedFloorPlan)
      if (!this.localConfig) this.requestConfigFromModule()
    })
  },

  /**
   * Downloads the document of a floor plan, applies and caches it, and brings the module in step.
   *
   * Until there is another one, the document that the phone has stays in force.
   */
  async processDownload(this: ConfigLoaderSvc, floorPlan: string): Promise<void> {
    const { RootState } = this.services
    const { manufacturer, make, ver } = RootState.coach
    if (!manufacturer || !make || !ver) {
      this.endDownload()
      this.remoteConfig = true
      this.waits.coachIdentity.after(1000, () => {
        if (floorPlan === RootState.selectedFloorPlan) this.processDownload(floorPlan)
      })
      return
    }
    this.waits.coachIdentity.stop()
    const address = this.setUrl('config.json')
    if (!address) {
      this.endDownload()
      this.remoteConfig = true
      this.loadCachedFloorPlan()
      return
    }
    await this.downloadDocument(floorPlan, address)
  },

  async downloadDocument(this: ConfigLoaderSvc, floorPlan: string, address: string): Promise<void> {
    const { RootState } = this.services
    this.savingData = true
    this.downloading = true
    const asked = `${floorPlan} ${address}`
    if (this.underWay === asked) return
    this.underWay = asked
    // By the time of the answer the coach may have said that it is another one.
    const isWanted = () =>
      this.underWay === asked && asked === `${RootState.selectedFloorPlan} ${this.setUrl('config.json')}`
    try {
      const document = usableDocument(await this.download(address))
      if (isWanted()) this.takeDownload(floorPlan, document)
    } catch (error) {
      if (isWanted()) this.failDownload(error)
    }
    if (this.underWay !== asked) return
    this.underWay = undefined
    this.endDownload()
    RootState.apply()
  },

  /** Any answer but a JSON document fails, as the login page of a hotspot does. */
  download(this: ConfigLoaderSvc, address: string): Promise<unknown> {
    const { platform, timers } = this.services
    return timers.within(TIME_OUT, async signal => {
      const answer = await platform.fetch(address, { cache: 'reload', signal })
      const body = await answer.text()
      if (!answer.ok) throw new Error(`${answer.status} ${body}`)
      return JSON.parse(body)
    })
  },

  takeDownload(this: ConfigLoaderSvc, floorPlan: string, document: CoachConfig): void {
    const { Settings, backendSvc } = this.services
    this.downloadingFailure = false
    backendSvc.resetOptFilter()
    console.log('SETTING FLOORPLAN')
    if (this.testAllConfigs) {
      this.config = { data: document }
      this.populateData(this.config)
    } else {
      this.saveData(floorPlan, { data: document })
    }
    if (this.forcedUpdate) {
      this.forcedUpdate = false
      this.updateModule(Settings.cachedFloorPlan)
    } else {
      this.checkModuleConfigVersion()
    }
  },

  failDownload(this: ConfigLoaderSvc, reason: unknown): void {
    const { configBuildMode } = this.services.RootState
    this.lastCheck = 0
    this.downloadingFailure = !configBuildMode
    this.remoteConfig = configBuildMode
    this.writingConfig = false
    this.endWriteLock()
    console.error(`Download Error. ${messageOf(reason)}`)
    this.reportOnly({ object: messageOf(reason), type: 'Failed Download', error: 'Download Failed', score: -101 })
  },

  /** Lets frames pass again and takes away what covers the screen, however a download ended. */
  endDownload(this: ConfigLoaderSvc): void {
    const { RootState, Settings } = this.services
    RootState.blockCan = false
    this.downloading = false
    this.savingData = false
    this.localConfig = Boolean(Settings.cachedFloorPlan)
  },

  /** Applies and caches a downloaded document, with the identity of the coach that it was downloaded for. */
  saveData(this: ConfigLoaderSvc, floorPlan: string, envelope: ConfigEnvelope): void {
    const { RootState, platform } = this.services
    RootState.coach.model = RootState.selectedFloorPlan
    envelope.data.coach = { ...RootState.coach }
    this.adopt(floorPlan, envelope)
    this.waits.cachedDocument.stop()
    this.lastCheck = Date.now()
    platform.storage.set('lastCheck', String(this.lastCheck))
    console.log(`${floorPlan} has been saved!`)
  },

  /** Caches a document and applies it. If that fails, the cache gets back what it had before the error is thrown. */
  adopt(this: ConfigLoaderSvc, floorPlan: string | null, envelope: ConfigEnvelope): void {
    const { Settings } = this.services
    const { cachedFloorPlanName, cachedFloorPlan } = Settings
    // A store without room for it keeps none: better no document at the next start than an old one.
    Settings.cachedFloorPlan = null
    this.attempt('Cache', () => {
      Settings.cachedFloorPlan = JSON.stringify(envelope)
    })
    Settings.cachedFloorPlanName = floorPlan
    try {
      this.populateData(envelope)
    } catch (error) {
      Object.assign(Settings, { cachedFloorPlanName, cachedFloorPlan })
      throw error
    }
    this.localConfig = true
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
    this.localConfig = false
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
    if (selectedFloorPlan) this.processDownload(selectedFloorPlan)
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

  // Other sources

  /** In the build in which configurations are made, the app's own document takes the place of a download. */
  async buildModeConfigLoad(this: ConfigLoaderSvc, floorPlan: string, file: string): Promise<void> {
    const { RootState, platform } = this.services
    try {
      const document = usableDocument(await platform.dataFile(file))
      await this.getOwnFloorplans()
      this.takeDownload(floorPlan, document)
    } catch (error) {
      this.failDownload(error)
      this.downloadingFailure = true
      this.remoteConfig = false
      this.reportOnly({ object: messageOf(error), type: 'Download Error', error: 'Download Failed', score: 100 })
    }
    RootState.apply()
  },

  /** A pushed document is applied, but neither cached nor written to the module. */
  takePushedDocument(this: ConfigLoaderSvc, push: PushedDocument): void {
    const { RootState, colorSvc, hvacSvc } = this.services
    try {
      const document = usableDocument(JSON.parse(JSON.parse(push.config)))
      const { name, version, make, options } = push
      RootState.selectedFloorPlan = name
      RootState.serverVersion = version
      Object.assign(RootState.coach, { model: name, make })
      // A document for several floor plans does not say which of them this coach has.
      if (!document.coach) document.floorPlan = name
      hvacSvc.hasHeatPump = Boolean(options?.heatPump)
      RootState.hasGenerator = Boolean(options?.generator)
      RootState.hasTankHeater = Boolean(options?.tankHeater)
      this.populateData({ data: document })
      colorSvc.styles = document.style
      colorSvc.processCSS()
    } catch (error) {
      this.reportUnusable('Relay', error)
    }
  },
}
