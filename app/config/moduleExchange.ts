import { messageOf } from '../../common/errors'
import { Utilities } from '../../common/Utilities'
import type { CoachConfig } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import {
  isForCoach,
  ownDocument,
  toldFloorPlan,
  usableDocument,
  versionOf,
  versionToDateInt,
  versionToModel,
} from './document'

/** How many documents a connection gets unasked. */
const MAX_WRITES = 3
const MAX_VERSION_RETRIES = 4
/** Seconds that another phone gets to write its document. */
const WRITE_TIME = 120

/** Stands in the store from the time that a document is to be written until the module has all of it. */
const UNFINISHED = 'unfinishedWrite'
/** What stands there when another phone was writing one. */
const REFUSED = 'refused'

/** The relay server may send one without anything in it. */
type WriteLockEvent = { lockType?: { name: string } } | undefined

/** Whether a lock is that of the configuration: other files of the module have locks of their own. */
const concernsConfig = (event: WriteLockEvent) => event?.lockType?.name === 'conf'

/** A random delay in ms, so that not all phones ask at once. `min` and `max` are in tenths of a second. */
const randomDelay = (min: number, max: number) => 100 * Utilities.getRandomIntInclusive(min, max)

/**
 * Keeps the phone's document and the module's the same. They are compared on every connection, after every download, and when
 * another phone has written.
 *
 * - The module's is read when it is newer, when the phone has none of this coach, and when it may be another coach's: after one
 *   of the two has changed, its version does not tell.
 * - The phone's is written, with its filter, where the module has none or another coach's, and where a write is due.
 * - A phone without a document that can be written downloads one.
 * - The coach is asked which one it is before anything is written by itself.
 * - The owner is asked whether to write what is only newer, once until the app starts again.
 */
export const moduleExchange = {
  moduleReady(this: ConfigLoaderSvc): void {
    this.writes = 0
    this.isModuleUnreadable = false
    this.isWriteDue = this.services.platform.storage.get(UNFINISHED) !== null
    // What the coach said before it was left may be out of date.
    this.identityParts.clear()
    this.identityAnswers.clear()
    this.askCoachLater()
    this.endWriteLock()
    forgetUnpairedCoach(this)
    this.goOnTelling()
    this.checkModuleConfigVersion()
  },

  /** Compares the two documents, and does what follows from it. The coach may have said just now which one it is. */
  checkModuleConfigVersion(this: ConfigLoaderSvc, isCoachKnown = false): void {
    const { RootState, SocketSvc } = this.services
    this.waits.moduleVersion.stop()
    if (!SocketSvc.isReady() || RootState.configBuildMode) return
    // Another phone may have heard already which coach this is. What this one has is still the document of the coach before.
    if (this.isTelling()) return
    // The end of a write brings another comparison.
    if (this.writingConfig) return
    const comparison = { isCoachKnown }
    this.comparison = comparison
    SocketSvc.requestConfigVersion(
      version => comparison === this.comparison && compareVersions(this, version),
      error => comparison === this.comparison && retryVersion(this, error),
    )
  },

  /** Asks the coach which one it is, and then compares the documents again. */
  async confirmIdentity(this: ConfigLoaderSvc): Promise<void> {
    // Without an answer, the next connection compares again.
    const isCoachKnown = await this.askCoach().catch(() => false)
    if (isCoachKnown) this.checkModuleConfigVersion(true)
    else giveUpOnModule(this)
  },

  /** Takes over the module's document, if it is this coach's. */
  requestConfigFromModule(this: ConfigLoaderSvc): void {
    const { RootState, SocketSvc } = this.services
    this.waits.moduleRead.stop()
    if (!SocketSvc.isReady() || SocketSvc.activeSocket() !== 'local' || RootState.configBuildMode) return
    if (this.isModuleUnreadable) return
    const { comparison } = this
    SocketSvc.requestConfig(
      ({ data }) => comparison === this.comparison && takeModuleDocument(this, data),
      error => {
        if (comparison !== this.comparison) return
        const reason = messageOf(error)
        console.error(`Request config failed: ${reason}`)
        if (reason === 'Unreadable') replaceUnreadable(this)
        else if (reason !== 'WriteLocked')
          this.waits.moduleRead.after(randomDelay(20, 80), () => this.requestConfigFromModule())
      },
    )
  },

  /** Writes a document, given in its envelope as JSON, to the module. */
  updateModule(this: ConfigLoaderSvc, envelope: string | null): void {
    const { RootState, SocketSvc, platform } = this.services
    if (RootState.configBuildMode) {
      this.remoteConfig = true
      console.log('Config skipped!')
      return
    }
    if (!envelope) return
    platform.storage.set(UNFINISHED, 'true')
    // Away from the coach it waits for the next connection beside it.
    if (SocketSvc.activeSocket() !== 'local') return
    console.log('WRITING')
    this.isWriteDue = false
    this.writingConfig = true
    SocketSvc.writeConfig(
      envelope,
      () => {
        console.log('Config updated!')
        platform.storage.remove(UNFINISHED)
        this.isOnBoardOurs = true
        this.writingConfig = false
        this.remoteConfig = true
      },
      error => {
        console.error(error)
        this.writingConfig = false
        // Once the other phone is done, it may still have to be written.
        this.isWriteDue = this.writeLocked
        if (this.writeLocked) platform.storage.set(UNFINISHED, REFUSED)
        giveUpOnModule(this)
        if (messageOf(error) === 'Timeout') {
          this.waits.writeAlert.after(1000, () => {
            platform.dialogs.alert(
              'There was an error writing the config to the module, the previous config has been loaded.  Please try again.',
            )
          })
        }
      },
    )
  },

  // Another phone writes its document

  moduleWriteLocked(this: ConfigLoaderSvc, event: WriteLockEvent): void {
    if (!concernsConfig(event)) return
    this.remoteConfig = false
    this.writeLocked = true
    this.isOnBoardOurs = false
    this.waits.writeLockCountdown.every(1000, () => this.secondUserTimer--)
    this.waits.writeLock.after(WRITE_TIME * 1000, () => {
      this.waits.writeLockCountdown.stop()
      this.secondUserTimer = WRITE_TIME
      this.remoteConfig = true
    })
  },

  /** This phone has been given the write lock. */
  moduleWriteLockGranted(this: ConfigLoaderSvc, event: WriteLockEvent): void {
    if (concernsConfig(event)) this.remoteConfig = false
  },

  moduleWriteUnlocked(this: ConfigLoaderSvc, event: WriteLockEvent): void {
    if (!concernsConfig(event)) return
    this.remoteConfig = true
    this.isModuleUnreadable = false
    this.endWriteLock()
    this.waits.moduleVersion.after(randomDelay(0, 50), () => this.checkModuleConfigVersion())
  },

  endWriteLock(this: ConfigLoaderSvc): void {
    this.waits.writeLock.stop()
    this.waits.writeLockCountdown.stop()
    this.writeLocked = false
    this.secondUserTimer = WRITE_TIME
  },
}

/**
 * After another coach was unpaired, the panel still holds its controls. Without `localConfig` they stay covered until
 * this coach has its own.
 */
function forgetUnpairedCoach(loader: ConfigLoaderSvc): void {
  const { RootState, Settings } = loader.services
  loader.localConfig = Boolean(Settings.cachedFloorPlan)
  if (RootState.selectedFloorPlan) return
  RootState.customCoach = undefined
  loader.isFailureKnown = false
  loader.floorPlanEntry = undefined
  loader.lastCheck = 0
}

/** `onBoard` is the version text of the module's document, empty when it has none that can be used. */
function compareVersions(loader: ConfigLoaderSvc, onBoard: string): void {
  const { SocketSvc, sideBarCtrl } = loader.services
  const [moduleDate, ownDate] = [onBoard, ownVersion(loader)].map(versionToDateInt)
  if (moduleDate === 0 || loader.isModuleUnreadable) {
    console.log('No config on board')
    replaceOnBoard(loader)
  } else if (isOtherModel(loader, onBoard) && moduleDate <= ownDate) {
    console.log('Wrong config on board')
    replaceOnBoard(loader)
  } else if (moduleDate > ownDate || !loader.isOnBoardOurs) {
    if (ownDate === 0) console.log('No local config, read from board')
    else if (moduleDate > ownDate) console.log('Newer config on board, read from board')
    loader.downloadingFailure = false
    loader.remoteConfig = true
    loader.requestConfigFromModule()
  } else if (isIncomplete(loader)) {
    replaceOnBoard(loader)
  } else if (moduleDate === ownDate) {
    console.log('Local config matches board config')
    loader.remoteConfig = true
    SocketSvc.requestCurrentState()
    sideBarCtrl.requestConfigStatus()
  } else {
    loader.remoteConfig = true
    offerUpdate(loader)
  }
}

/** Whether the version of the module's document begins as no version of this coach's does. */
function isOtherModel(loader: ConfigLoaderSvc, onBoard: string): boolean {
  const model = versionToModel(onBoard)
  const { selectedFloorPlan } = loader.services.RootState
  return model !== versionToModel(ownVersion(loader)) && model.toLowerCase() !== selectedFloorPlan?.toLowerCase()
}

/** Whether the module needs document and filter again, although their versions match. */
function isIncomplete({ isWriteDue, services }: ConfigLoaderSvc): boolean {
  return isWriteDue || services.bleSocketSvc.isFilterDamaged
}

/** Asks the owner whether the phone's newer document shall take the place of the module's. */
async function offerUpdate(loader: ConfigLoaderSvc): Promise<void> {
  const { Settings, SocketSvc, platform } = loader.services
  if (!loader.updateOffered) {
    if (!loader.comparison.isCoachKnown) {
      loader.confirmIdentity()
      return
    }
    loader.updateOffered = true
    if (await platform.dialogs.confirm('Update available')) {
      loader.updateModule(Settings.cachedFloorPlan)
      return
    }
    platform.storage.set('lastCheck', '0')
  }
  // The phone's new document knows nothing yet of what is on and off.
  SocketSvc.requestCurrentState()
}

/**
 * Gives the module the phone's document in place of a missing or wrong one.
 *
 * Every write ends in another comparison, so a module that never shows what it was given would be written for ever.
 */
function replaceOnBoard(loader: ConfigLoaderSvc): void {
  const { Settings } = loader.services
  // As soon as the other phone is done, the documents are compared again.
  if (loader.writeLocked) return
  loader.remoteConfig = false
  if (!ownVersion(loader)) {
    // Its arrival brings another comparison.
    loader.lastCheck = 0
    loader.updateCheck()
    loader.remoteConfig = loader.isFailureKnown || !loader.downloading
    return
  }
  if (!loader.comparison.isCoachKnown) {
    loader.confirmIdentity()
    return
  }
  loader.updateCheck()
  if (loader.writes < MAX_WRITES) {
    loader.writes++
    loader.updateModule(Settings.cachedFloorPlan)
  } else {
    console.error(`The module still shows another config after ${MAX_WRITES} writes`)
    loader.remoteConfig = true
  }
}

/** Reading it again would change nothing. */
function replaceUnreadable(loader: ConfigLoaderSvc): void {
  loader.isModuleUnreadable = true
  replaceOnBoard(loader)
}

function retryVersion(loader: ConfigLoaderSvc, error: unknown): void {
  console.log(`Request config version failed: ${messageOf(error)}`)
  loader.waits.moduleRead.stop()
  if (messageOf(error) !== 'WriteLocked' && loader.versionRetries < MAX_VERSION_RETRIES) {
    loader.versionRetries++
    loader.waits.moduleVersion.after(randomDelay(10, 50), () => loader.checkModuleConfigVersion())
  } else {
    console.log('Unable to confirm board config version')
    giveUpOnModule(loader)
  }
}

/** Lets the owner go on with the document that the phone has, unless another phone is writing one. */
function giveUpOnModule(loader: ConfigLoaderSvc): void {
  if (!loader.writeLocked) loader.remoteConfig = true
}

/** The version of the document that a write would take to the module. */
function ownVersion({ services }: ConfigLoaderSvc): string | undefined {
  const own = ownDocument(services)
  return own && versionOf(own)
}

function takeModuleDocument(loader: ConfigLoaderSvc, data: unknown): void {
  loader.remoteConfig = true
  try {
    followModule(loader, usableDocument(data))
  } catch (error) {
    loader.reportUnusable('Module', error)
    replaceUnreadable(loader)
  }
}

/** Goes by a document of the module, which may have been read only to see whose it is. */
function followModule(loader: ConfigLoaderSvc, document: CoachConfig): void {
  const { RootState, SocketSvc, platform } = loader.services
  const [moduleDate, ownDate] = [versionOf(document), ownVersion(loader)].map(versionToDateInt)
  const wasOurs = loader.isOnBoardOurs
  // One that names no coach is known by its version alone.
  const isForAnother = !document.coach && ownDate > 0 && isOtherModel(loader, versionOf(document))
  loader.isOnBoardOurs = !isForAnother && isForCoach(loader.services, document)
  if (!loader.isOnBoardOurs) {
    replaceOnBoard(loader)
    return
  }
  // One of the same date is whole if another phone has written it. This phone's own may lack its filter.
  const wasRefused = platform.storage.get(UNFINISHED) === REFUSED
  if (moduleDate > ownDate || (moduleDate === ownDate && wasRefused)) {
    platform.storage.remove(UNFINISHED)
    loader.isWriteDue = false
  }
  if (!wasOurs && moduleDate <= ownDate) {
    loader.checkModuleConfigVersion(loader.comparison.isCoachKnown)
    return
  }
  const floorPlan = toldFloorPlan(loader.services) ?? document.coach?.model ?? RootState.selectedFloorPlan
  loader.adopt(floorPlan, { data: document })
  SocketSvc.requestCurrentState()
  if (isIncomplete(loader)) replaceOnBoard(loader)
}
