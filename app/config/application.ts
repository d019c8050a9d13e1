import { Service } from '../core/Service'
import type { Services } from '../services'
import type { CoachConfig, ConfigEnvelope } from './CoachConfig'
import { assigningCircuits } from './circuits'
import { setupConditionTargets } from './conditionTargets'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { floorPlanOf, versionOf } from './document'
import { populateValidSlides } from './machinery'
import {
  populateAppOptions,
  populateAquaHot,
  populateAv,
  populateCanVariables,
  populateCoachBasics,
  populateFlags,
  populateIcons,
  populateLights,
  populateMachinery,
  populateMessageCenter,
  populateRadio,
  populateRero,
  populateRgb,
  populateShades,
  populateState,
  populateTanks,
  populateVariables,
  populateViews,
} from './sections'

const DEFAULT_QMD_INSTANCE = 0x96

/** Of a coach whose own document has yet to come. Its owner can still get at messages and settings. */
const withoutControls: CoachConfig = {
  version: '',
  views: { home: true },
  circuits: { acLoad: { circuits: {} } },
  DGN: { command: {}, status: {} },
  power: { acPower: { generator: {} } },
}

type Step = (loader: ConfigLoaderSvc, config: CoachConfig) => void

/**
 * What is done once the circuits are built, in this order.
 *
 * Each step concerns one family of devices or screens: where one fails, the others still get their section.
 */
const steps: Record<string, Step> = {
  appOptions: populateAppOptions,
  devices: populateCoachBasics,
  favorites: ({ services }) => services.favoritesSvc.retrieveFavorite(),
  canVariables: populateCanVariables,
  views: populateViews,
  iconOverride: populateIcons,
  tanks: populateTanks,
  aquaHot: populateAquaHot,
  rgb: populateRgb,
  lights: populateLights,
  machinery: populateMachinery,
  messageCenter: populateMessageCenter,
  shades: populateShades,
  power: ({ services }, config) => services.powerSvc.populatePower(config),
  validSlides: populateValidSlides,
  rero: populateRero,
  radio: populateRadio,
  audio: ({ services }, config) => config.audio && services.radioSvc.populateAudioSystem(config),
  avZone: populateAv,
  leveling: ({ services }, { leveling }) => leveling && services.levelingSvc.initializeLeveling(leveling),
  flags: populateFlags,
  state: populateState,
  variables: populateVariables,
  exteriorMessages: loader => loader.messageManager(),
  Hvac: ({ services }, config) => services.hvacSvc.populateHvac(config),
  home: ({ services }) => services.backendSvc.populateHomeScreen(),
  // The first answers of the coach may come at once.
  conditions({ services }) {
    for (const circuit of Object.values(services.RootState.circuits)) {
      if (circuit) setupConditionTargets(services, circuit)
    }
  },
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
    this.wanted.avData.end()
    // The circuit under a finger may be another one afterwards, or none: it gets its stop first.
    this.services.SocketSvc.endTouch()
    try {
      makeCoach(this, envelope)
    } catch (error) {
      this.inForce = undefined
      if (before) makeCoach(this, before)
      throw error
    } finally {
      this.savingData = false
    }
  },

  /** Takes away the controls of another coach: here they would drive something else. */
  dropControls(this: ConfigLoaderSvc): void {
    const { RootState, avCtrl, av_qvCtrl } = this.services
    for (const screen of [avCtrl, av_qvCtrl]) screen.forgetActivities()
    if (this.inForce) this.populateData({ data: withoutControls, floorPlan: RootState.selectedFloorPlan ?? undefined })
  },

  /** What the document says counts, then the floor-plan table. Both are in hex digits: 81 is 0x81. */
  setQmdInstance(this: ConfigLoaderSvc): void {
    const given = [this.inForce?.data.QMDInstance, this.floorPlanEntry?.QMDInstance]
    const instances = given.map(digits => Number.parseInt(String(digits), 16))
    this.services.RootState.QMDInstance = instances.find(Boolean) ?? DEFAULT_QMD_INSTANCE
  },

  messageManager(this: ConfigLoaderSvc): void {
    const { backendSvc, exteriorSvc } = this.services
    exteriorSvc.messageManager()
    backendSvc.exteriorConfirmDisable = exteriorSvc.userMessageSelection === 'disable'
  },
}

function makeCoach(loader: ConfigLoaderSvc, envelope: ConfigEnvelope): void {
  const { RootState, SocketSvc, messageCenterSvc, socketCanSvc } = loader.services
  // Circuits and devices keep their state in the records of the document, so each application gets records of its own.
  const config = structuredClone(envelope.data)
  dataReset(loader.services)
  populateIdentity(loader, config, envelope.floorPlan)
  messageCenterSvc.initializeListOfNotifications()
  assigningCircuits(loader, config)
  populateAppBasics(loader, config)
  loader.inForce = envelope
  for (const [section, populate] of Object.entries(steps)) loader.attempt(section, () => populate(loader, config))
  RootState.blockCan = false
  // Before anybody sees that the new coach has not told anything yet.
  socketCanSvc.readAgain(0)
  SocketSvc.configDataReady = true
  if (RootState.configBuildMode) loader.remoteConfig = true
}

/** Makes every service forget what only the document before has said. */
function dataReset(services: Services): void {
  // First, since it also puts back values that are not emptied.
  services.backendSvc.endOverrides()
  services.coachTimers.stop()
  for (const service of Object.values(services)) if (service instanceof Service) service.forgetCoach()
}

/** The circuits are built for a maker and a floor plan, so these come first. */
function populateIdentity(loader: ConfigLoaderSvc, config: CoachConfig, named?: string): void {
  const { coach, floorPlan } = config
  const { RootState, Settings } = loader.services
  const models = typeof floorPlan === 'object' ? floorPlan : undefined
  if (!loader.testAllConfigs) {
    const plan = named || Settings.cachedFloorPlanName || floorPlanOf(config)
    RootState.selectedFloorPlan = plan ? String(plan) : null
  }
  if (!coach) return
  const model = models ? models[RootState.selectedFloorPlan?.toLowerCase() ?? ''] : coach.model
  Object.assign(RootState.coach, coach, { model: model ?? '' })
}

function populateAppBasics({ services }: ConfigLoaderSvc, config: CoachConfig): void {
  const { RootState, colorSvc, dgnSvc, notificationSvc } = services
  RootState.waitForStatus = config.waitForStatus === true
  RootState.digitalInputStatus = String(config.circuits.dummyPGN?.statusPGN).includes('FFB8')
  dgnSvc.command = config.DGN.command
  dgnSvc.status = config.DGN.status
  notificationSvc.setupSns()
  RootState.displayMake = config.displayMake ?? true
  RootState.configVersion = versionOf(config)
  colorSvc.defaultStyle = config.style ?? 'classicColors'
  colorSvc.processCSS(config.style)
}
