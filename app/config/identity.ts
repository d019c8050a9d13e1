import type { CanData } from '../../common/can'
import { coachIdOf } from '../link/bleAuthentication'
import type { ListedCoach } from './coachList'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { isForCoach, ownDocument } from './document'
import { findCoach, findEntry, type KnownCoach } from './floorPlanTable'
import { variableRequest } from './variableRequests'

/** The first two bytes of an identity frame: "ID". */
const ID = [0x49, 0x44]
/** Stands in a frame for what is not known. */
const NONE = 0xff

/** What configuration variable 232 says on coaches that send no identity frame. */
const legacyFloorPlans = [
  { manufacturer: 'Brek', make: 'Drovanta', names: ['52PA', '52PB', '52PC', '52PD', '52PE'] },
  { make: 'Pellado', names: ['61HL', '63NC', '66BW', '68FR', '61ZP'] },
]

/** The instances under which a coach's main controller may answer. */
const controllerInstances = [0x81, 0x87, 0x88, 0x8f, 0x92, 0x96, 0x97, 0x98]

/** The variables in which a controller keeps the coach's identity: make, model, floor plan, version, minor version. */
export const identityVariables = [186, 187, 188, 189, 190]

const furnace = { button: 'img/vardane/FurnaceWhite.svg', indicator: 'img/vardane/FurnaceRed.svg' }

/** Finds out from the bus which coach this is, and so which document it needs. */
export const identity = {
  /**
   * To be called when a module has let the phone in. If it is another one than last time, nothing is known of its coach until
   * that tells who it is.
   */
  enterCoach(this: ConfigLoaderSvc): void {
    const { RootState, Settings, bleSocketSvc, platform } = this.services
    const { knownCoachId } = Settings
    // The relay server may write it as an owner has typed it.
    const coachId = Settings.coachId && coachIdOf(Settings.coachId)
    Settings.knownCoachId = coachId
    if (knownCoachId === null || knownCoachId === coachId) return
    // Over Bluetooth, the coach before would go on telling who it is.
    if (coachIdOf(bleSocketSvc.BLEName ?? '') !== coachId) bleSocketSvc.connection?.disconnect()
    forgetDocument(this)
    for (const key of ['hasCustomID', 'customAV']) platform.storage.remove(key)
    Settings.avData = null
    this.identified = false
    this.isReset = false
    this.forcedUpdate = false
    Object.assign(RootState, { customCoach: undefined, customFP: undefined, selectedFloorPlan: null })
    this.dropControls()
  },

  /** Takes an identity frame, or the report of a variable that says something of the kind. */
  setFloorPlan(this: ConfigLoaderSvc, frame: CanData | { data: CanData }): void {
    const { isReadingAgain, reading } = this.services.socketCanSvc
    const data = Array.isArray(frame) ? frame : frame.data
    // All that the coach has said is read again after each configuration. By then another one may have been chosen.
    const isOutdated = isReadingAgain && Number(reading?.at) <= this.identifiedAt
    if (!isOutdated) readIdentity(this, data)
    readMakerOptions(this, data)
    updateHeatImages(this)
  },

  /** Goes over to the configuration of a coach, which is downloaded also if it is the present one. */
  loadCoach(this: ConfigLoaderSvc, { frame }: Pick<ListedCoach, 'frame'>): void {
    const { RootState, platform } = this.services
    for (const key of ['cachedFloorPlanName', 'cachedFloorPlan']) platform.storage.remove(key)
    RootState.selectedFloorPlan = null
    this.setFloorPlan(frame)
  },

  // The identity in configuration variables

  /** Asks the coach which one it is, once it has had time to say so by itself. */
  askCoachLater(this: ConfigLoaderSvc, ms = 30_000): void {
    this.waits.secondaryCoachId.after(ms, () => {
      if (this.writingConfig || this.writeLocked || this.isTelling()) this.askCoachLater(60_000)
      else if (this.localConfig && !this.hasCustomID) this.requestSecondaryCoachId()
      else askAll(this)
    })
  },

  /** Asks the coach's controller for the identity that it keeps in variables, as soon as the controller is known. */
  requestSecondaryCoachId(this: ConfigLoaderSvc): void {
    const { SocketSvc } = this.services
    this.waits.secondaryCoachId.stop()
    if (this.ignoreSecondaryCoachID) return
    const instance = controllerInstance(this)
    if (instance === undefined) {
      this.waits.secondaryCoachId.after(30_000, () => this.requestSecondaryCoachId())
      return
    }
    const requests = ['1F', '1E'].flatMap(bank => identityVariables.map(id => variableRequest(instance, id, bank)))
    SocketSvc.sendOneByOne(requests)
  },

  /** Collects the reports of the identity variables; all five make an identity frame. */
  processCustomCoachId(this: ConfigLoaderSvc, data: CanData): void {
    const { storage } = this.services.platform
    const [variable, , value] = data
    if (!identityVariables.includes(variable) || value === NONE) return
    this.identityParts.set(variable, value)
    if (this.identityParts.size < identityVariables.length) return
    const [make, model, floorPlan, version, minor] = identityVariables.map(
      part => this.identityParts.get(part) as number,
    )
    this.identityParts.clear()
    const frame = [...ID, version, make, model, floorPlan, NONE, minor]
    // Where others have their minor version, a floor plan that differs from year to year has its year, and "2A" its letter.
    const letter = minor - 64
    const hasLetter = findEntry(this.floorPlanObj, [...frame.slice(0, 6), letter]).version !== String(version)
    if (findEntry(this.floorPlanObj, frame).entry?.year) frame.splice(6, 2, minor, NONE)
    else if (hasLetter) frame.splice(6, 2, letter, NONE)
    storage.set('floorplanID', frame.join(','))
    this.setFloorPlan(frame)
    storage.set('hasCustomID', 'true')
  },
}

/**
 * Asks every controller that a coach may have: without a configuration, nobody knows which ones are there.
 *
 * Until the panel has one, it asks again: the coach may be asleep, or another phone may tell it who it is.
 */
async function askAll(loader: ConfigLoaderSvc): Promise<void> {
  // Why it could not be asked is in the log of the link.
  await loader.askCoach().catch(() => {})
  if (!loader.localConfig) loader.askCoachLater()
}

function readIdentity(loader: ConfigLoaderSvc, data: CanData): void {
  if (ID.every((byte, i) => byte === data[i])) {
    loader.identified = true
    const coach = findCoach(loader.floorPlanObj, data)
    if (coach) takeIdentity(loader, coach, data[7])
    else rejectIdentity(loader, data)
  }
  readLegacyFloorPlan(loader, data)
}

function rejectIdentity(loader: ConfigLoaderSvc, data: CanData): void {
  const bytes = [2, 3, 4, 5, 7].map(i => (data[i] ?? NONE).toString(16))
  loader.coachIdError = `Error: ${bytes.join('-')}`
  console.warn(`coach identification message out of spec ${loader.coachIdError}`)
  loader.requestFloorplanObj(loader.floorPlanObjUrl, true)
  loader.reportOnly({ object: loader.coachIdError, type: 'Coach ID', error: 'Coach ID Error', score: -101 })
  loader.savingData = false
}

function takeIdentity(
  loader: ConfigLoaderSvc,
  { manufacturer, make, ver, floorPlan, entry }: KnownCoach,
  minorVer: number,
): void {
  const { RootState, SocketSvc, platform } = loader.services
  const { coach } = RootState
  loader.identifiedAt = performance.now()
  loader.floorPlanEntry = entry
  loader.setQmdInstance()
  if (loader.coachIdError && platform.device.platform === 'android') platform.page.showStatusBar()
  loader.noCoachIdYet = 0
  loader.coachIdError = null
  loader.showMFPButton = false
  loader.isReset = false
  SocketSvc.setShowCoachIdError(false)

  const changed = {
    manufacturer: coach.manufacturer !== manufacturer,
    make: coach.make !== make,
    ver: coach.ver !== ver,
    minorVer: String(coach.minorVer) !== String(minorVer),
  }
  Object.assign(coach, { manufacturer, make, ver, minorVer })
  if (changed.manufacturer) {
    platform.storage.set('coachManufacturer', manufacturer)
    loader.messageManager()
  }
  if (changed.make) platform.storage.set('coachMake', make)
  if (changed.minorVer) platform.storage.set('minorVer', String(minorVer))
  const isOtherCoach = changed.manufacturer || changed.make || changed.ver
  // The cached document is that of the coach before, even if the floor plans of both have the same name.
  if (isOtherCoach) loader.lastCheck = 0
  if (isOtherCoach || RootState.selectedFloorPlan !== floorPlan) {
    platform.storage.set('coachVer', ver)
    changeFloorPlanName(loader, floorPlan)
  }
}

/** Goes over to the document of another floor plan. */
function changeFloorPlanName(loader: ConfigLoaderSvc, floorPlan: string): void {
  const { RootState, Settings, platform } = loader.services
  console.log(`Changing floorplan to ${floorPlan}`)
  RootState.selectedFloorPlan = floorPlan
  RootState.coach.model = floorPlan
  loader.isReadDue = true
  loader.writes = 0
  loader.isFailureKnown = false
  loader.wanted.document.end()
  // Another coach's document must neither reach the module of this one, nor be there after a restart.
  const hasItsName = platform.storage.get('cachedFloorPlanName') === floorPlan
  if (!hasItsName || (Settings.cachedFloorPlan && !ownDocument(loader.services))) forgetDocument(loader)
  if (loader.inForce && !isForCoach(loader.services, loader.inForce.data)) loader.dropControls()
  loader.updateCheck()
  loader.checkModuleConfigVersion()
  RootState.recalculateNav()
}

function forgetDocument(loader: ConfigLoaderSvc): void {
  const { Settings, platform } = loader.services
  Settings.cachedFloorPlanName = null
  Settings.cachedFloorPlan = null
  for (const key of ['lastCheck', 'customHome', 'floorplanID']) platform.storage.remove(key)
  loader.lastCheck = 0
}

/** Some coaches tell their floor plan in a variable and send no identity frame. */
function readLegacyFloorPlan(loader: ConfigLoaderSvc, data: CanData): void {
  const { coach, selectedFloorPlan } = loader.services.RootState
  if (data[0] !== 232 || loader.identified) return
  const coachPlans = legacyFloorPlans.find(
    ({ make, manufacturer = coach.manufacturer }) => make === coach.make && manufacturer === coach.manufacturer,
  )
  const floorPlan = coachPlans?.names[data[2] - 1]
  if (!floorPlan) return
  loader.isReset = false
  if (floorPlan !== selectedFloorPlan) changeFloorPlanName(loader, floorPlan)
}

/** One maker tells in variables which heaters a coach has. */
function readMakerOptions({ services }: ConfigLoaderSvc, data: CanData): void {
  const { RootState, hvacSvc } = services
  const { manufacturer, make, ver } = RootState.coach
  if (manufacturer !== 'Brek' || RootState.forceBrekHeatPump) return
  if (data[0] === 238) hvacSvc.hasHeatPump = data[2] === 1
  if (data[0] === 250 && make === 'Drovanta' && ver === 'V1') RootState.hasTankHeater = data[2] === 1
}

/** A furnace gets its own picture in place of the heat pump's or the hydronic heater's. */
function updateHeatImages({ services }: ConfigLoaderSvc): void {
  const { Hvac, climateZones } = services.hvacSvc
  const heater = Hvac.aquahotBurner?.name
  for (const zone of Object.values(climateZones)) {
    zone.images ??= {}
    const { images } = zone
    if (zone.heatPumpIcon === 'Furnace') images.heatPump = furnace
    if (!heater) continue
    if (heater === 'Furnace') {
      if (!images.aquaHot?.button) images.aquaHot = { ...furnace, updatedByAHName: true }
    } else if (images.aquaHot?.updatedByAHName) {
      images.aquaHot = {}
    }
  }
}

function controllerInstance({ services }: ConfigLoaderSvc): number | undefined {
  const devices = services.dgnSvc.deviceList?.devices ?? []
  return devices
    .flatMap(device => (device?.type?.toLowerCase().includes('controller app') ? device.dipInst + 128 : []))
    .findLast(instance => controllerInstances.includes(instance))
}
