import type { CoachConfig, ConfigEnvelope } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { versionOf } from './document'

type Step = (loader: ConfigLoaderSvc, config: CoachConfig) => void

/**
 * What is done once the circuits are built, in this order.
 *
 * Each step concerns one family of devices or screens: where one fails, the others still get their section.
 */
const steps: Record<string, Step> = {
  appOptions: (loader, config) => loader.populateAppOptions(config),
  devices: (loader, config) => loader.populateCoachBasics(config),
  favorites: ({ services }) => services.favoritesSvc.retrieveFavorite(),
  canVariables: (loader, config) => loader.populateCanVariables(config),
  views: (loader, config) => loader.populateViews(config),
  iconOverride: (loader, config) => loader.populateIcons(config),
  tanks: (loader, config) => loader.populateTanks(config),
  aquaHot: (loader, config) => loader.populateAquaHot(config),
  lights: (loader, config) => loader.populateLights(config),
  machinery: (loader, config) => loader.populateMachinery(config),
  messageCenter: (loader, config) => loader.populateMessageCenter(config),
  shades: (loader, config) => loader.populateShades(config),
  power: ({ services }, config) => services.powerSvc.populatePower(config),
  validSlides: (loader, { validSlides }) => validSlides && loader.populateValidSlides(validSlides),
  rero: (loader, config) => loader.populateRero(config),
  radio: (loader, config) => loader.populateRadio(config),
  audio: ({ services }, config) => config.audio && services.radioSvc.populateAudioSystem(config),
  avZone: (loader, config) => loader.populateAv(config),
  leveling: ({ services }, { leveling }) => leveling && services.levelingSvc.initializeLeveling(leveling),
  flags: (loader, config) => loader.populateFlags(config),
  state: (loader, config) => loader.populateState(config),
  variables: (loader, config) => loader.populateVariables(config),
  exteriorMessages: loader => loader.scheduleMessages(),
  Hvac: ({ services }, config) => services.hvacSvc.populateHvac(config),
  home: ({ services }) => services.backendSvc.populateHomeScreen(),
}

export const application = {
  /**
   * Makes the coach of a document, in place of the one before.
   *
   * Where the circuits cannot be built, the coach before is put back and the reason is thrown.
   */
  populateData(this: ConfigLoaderSvc, envelope: ConfigEnvelope): void {
    const before = this.inForce
    this.savingData = true
    this.waits.avData.stop()
    // The circuit under a finger may be another one afterwards, or none: it gets its stop first.
    this.services.gestures.endHold()
    try {
      this.makeCoach(envelope)
    } catch (error) {
      this.inForce = undefined
      if (before) this.makeCoach(before)
      throw error
    } finally {
      this.savingData = false
    }
  },

  makeCoach(this: ConfigLoaderSvc, envelope: ConfigEnvelope): void {
    const { RootState, SocketSvc, messageCenterSvc } = this.services
    // Circuits and devices keep their state in the records of the document, so each application gets records of its own.
    const config = structuredClone(envelope.data)
    this.dataReset()
    this.populateIdentity(config)
    messageCenterSvc.initializeListOfNotifications()
    this.assigningCircuits(config)
    this.populateAppBasics(config)
    this.inForce = envelope
    for (const [section, populate] of Object.entries(steps)) this.attempt(section, () => populate(this, config))
    RootState.blockCan = false
    SocketSvc.configDataReady = true
    if (RootState.configBuildMode) this.remoteConfig = true
  },

  /** The circuits are built for a maker and a floor plan, so these come first. */
  populateIdentity(this: ConfigLoaderSvc, { coach, floorPlan }: CoachConfig): void {
    const { RootState, Settings } = this.services
    const models = typeof floorPlan === 'object' ? floorPlan : undefined
    if (!this.testAllConfigs) {
      const [only] = models ? Object.values(models) : [floorPlan as string | undefined]
      RootState.selectedFloorPlan = Settings.cachedFloorPlanName || (coach ? coach.model : only) || null
    }
    if (!coach) return
    const model = models ? models[RootState.selectedFloorPlan?.toLowerCase() ?? ''] : coach.model
    Object.assign(RootState.coach, coach, { model: model ?? '' })
  },

  populateAppBasics(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { RootState, colorSvc, dgnSvc, notificationSvc } = this.services
    RootState.waitForStatus = config.waitForStatus === true
    RootState.digitalInputStatus = Boolean(config.circuits.dummyPGN?.statusPGN?.includes('FFB8'))
    dgnSvc.command = config.DGN.command
    dgnSvc.status = config.DGN.status
    notificationSvc.setupSns()
    RootState.displayMake = config.displayMake ?? true
    RootState.configVersion = versionOf(config)
    colorSvc.defaultStyle = config.style ?? 'classicColors'
    colorSvc.processCSS(config.style)
  },
}
