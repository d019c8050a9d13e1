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
/** Seconds that the owner is told to wait for another phone. */
const WRITE_TIME = 120

/** The relay server may send one without anything in it. */
type WriteLockEvent = { lockType?: { name: string } | null } | undefined

/** Whether a lock is that of the configuration: other files of the module have locks of their own. */
const concernsConfig = (event: WriteLockEvent) => event?.lockType?.name === 'conf'

/** A random delay in ms, so that not all phones ask at once. `min` and `max` are in tenths of a second. */
const randomDelay = (min: number, max: number) => 100 * Utilities.getRandomIntInclusive(min, max)

/**
 * Keeps the phone's document and the module's the same. They are compared on every connection, after every download, when
 * another phone has written, and when the coach says that it is another one.
 *
 * `compareVersions` decides what follows. Three facts that it goes by outlast the link and the app:
 *
 * - `isReadDue`: another phone may have written, or the coach is another one. The version doesn't tell whose document it is.
 * - `isWriteDue`: the module is to have the phone's document, and has not got all of it.
 * - `isReset`: the coach has yet to say again which one it is. Until then nothing is written by itself.
 *
 * The coach is asked which one it is before anything is written by itself.
 */
export const moduleExchange = {
  moduleReady(this: ConfigLoaderSvc): void {
    const { SocketSvc, bleSocketSvc, webSocketSvc } = this.services
    this.writes = 0
    this.versionRetries = 0
    this.isModuleUnreadable = false
    // What the coach said before it was left may be out of date.
    this.identityParts.clear()
    this.identityAnswers.clear()
    this.askCoachLater()
    endWriteLock(this)
    const link = SocketSvc.activeSocket() === 'local' ? bleSocketSvc.connection : webSocketSvc.messageIoApi
    if (link?.writeLocked) this.moduleWriteLocked({ lockType: link.writeLockType })
    this.goOnTelling()
    this.checkModuleConfigVersion()
  },

  /** Compares the two documents, and does what follows from it. The coach may have said just now which one it is. */
  checkModuleConfigVersion(this: ConfigLoaderSvc, isCoachKnown = false): void {
    const { SocketSvc } = this.services
    this.waits.moduleVersion.stop()
    // Another phone may have heard already which coach this is. What this one has is still the document of the coach before.
    if (!canExchange(this) || this.isTelling()) return
    // The end of a write brings another comparison.
    if (this.writingConfig) return
    const comparison = { isCoachKnown, hasFilter: true }
    this.comparison = comparison
    SocketSvc.requestConfigVersion(
      ({ version, hasFilter }) => {
        comparison.hasFilter = hasFilter
        if (comparison === this.comparison) compareVersions(this, version)
      },
      error => comparison === this.comparison && retryVersion(this, error),
    )
  },

  /** Asks the coach which one it is, and then compares the documents again. */
  async confirmIdentity(this: ConfigLoaderSvc): Promise<void> {
    // Without an answer, the next connection compares again.
    const isCoachKnown = await this.askCoach().catch(() => false)
    if (isCoachKnown) this.checkModuleConfigVersion(true)
    else this.remoteConfig = true
  },

  /** Takes over the module's document, if it is this coach's. */
  requestConfigFromModule(this: ConfigLoaderSvc): void {
    this.waits.moduleRead.stop()
    if (!canExchange(this) || this.isModuleUnreadable) return
    const { comparison } = this
    this.services.SocketSvc.requestConfig(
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
    this.isWriteDue = true
    // Away from the coach it waits for the next connection beside it.
    if (SocketSvc.activeSocket() !== 'local') return
    console.log('WRITING')
    this.writingConfig = true
    this.remoteConfig = false
    SocketSvc.writeConfig(
      envelope,
      () => {
        console.log('Config updated!')
        this.isWriteDue = false
        this.writingConfig = false
        this.remoteConfig = true
      },
      error => {
        console.error(error)
        this.writingConfig = false
        this.remoteConfig = true
        // It waits for the next connection, or for the phone that has refused it.
        if (messageOf(error) !== 'WriteLocked') this.writes = MAX_WRITES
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

  // The lock of those who write

  /** Another phone writes its document. */
  moduleWriteLocked(this: ConfigLoaderSvc, event: WriteLockEvent): void {
    if (!concernsConfig(event)) return
    this.writeLocked = true
    this.isReadDue = true
    this.waits.moduleRead.stop()
    // What the module has answered before no longer counts.
    this.comparison = { isCoachKnown: false, hasFilter: true }
    this.waits.writeLockCountdown.every(1000, () => this.secondUserTimer--)
  },

  /** This phone has been given the lock. */
  moduleWriteLockGranted(this: ConfigLoaderSvc, event: WriteLockEvent): void {
    if (!concernsConfig(event)) return
    this.isReadDue = false
    this.remoteConfig = false
  },

  moduleWriteUnlocked(this: ConfigLoaderSvc, event: WriteLockEvent): void {
    if (!concernsConfig(event)) return
    if (!this.writingConfig) this.isReadDue = true
    this.isModuleUnreadable = false
    endWriteLock(this)
    this.waits.moduleVersion.after(randomDelay(0, 50), () => this.checkModuleConfigVersion())
  },
}

function endWriteLock(loader: ConfigLoaderSvc): void {
  loader.waits.writeLockCountdown.stop()
  loader.writeLocked = false
  loader.secondUserTimer = WRITE_TIME
}

/** Whether the module can be asked for its document. While another phone writes it, only a part is there. */
function canExchange({ services, writeLocked }: ConfigLoaderSvc): boolean {
  const { RootState, SocketSvc } = services
  return SocketSvc.isReady() && SocketSvc.activeSocket() === 'local' && !RootState.configBuildMode && !writeLocked
}

/** `onBoard` is the version text of the module's document, empty when it has none. */
function compareVersions(loader: ConfigLoaderSvc, onBoard: string): void {
  const { SocketSvc, sideBarCtrl } = loader.services
  const own = ownVersion(loader)
  const [moduleDate, ownDate] = [onBoard, own].map(versionToDateInt)
  const isMissing = onBoard === '' || loader.isModuleUnreadable
  loader.remoteConfig = true
  if (isMissing || (isOtherModel(loader, onBoard) && moduleDate <= ownDate)) {
    console.log(isMissing ? 'No config on board' : 'Wrong config on board')
    replaceOnBoard(loader)
  } else if (!own || moduleDate > ownDate || loader.isReadDue) {
    console.log(own ? 'Another config may be on board, read from board' : 'No local config, read from board')
    loader.downloadingFailure = false
    loader.requestConfigFromModule()
  } else if (loader.isWriteDue || !loader.comparison.hasFilter) {
    replaceOnBoard(loader)
  } else if (moduleDate === ownDate) {
    console.log('Local config matches board config')
    SocketSvc.requestCurrentState()
    sideBarCtrl.requestConfigStatus()
  } else {
    offerUpdate(loader)
  }
}

/** Whether the version of the module's document begins as no version of this coach's does. */
function isOtherModel(loader: ConfigLoaderSvc, onBoard: string): boolean {
  const model = versionToModel(onBoard)
  const { selectedFloorPlan } = loader.services.RootState
  return model !== versionToModel(ownVersion(loader)) && model.toLowerCase() !== selectedFloorPlan?.toLowerCase()
}

/** Asks the owner whether the phone's newer document shall take the place of the module's. */
async function offerUpdate(loader: ConfigLoaderSvc): Promise<void> {
  const { SocketSvc, platform } = loader.services
  if (!loader.updateOffered) {
    if (!loader.comparison.isCoachKnown) {
      loader.confirmIdentity()
      return
    }
    loader.updateOffered = true
    if (await platform.dialogs.confirm('Update available')) {
      // By now another phone may have done it.
      loader.isReadDue = true
      loader.isWriteDue = true
      loader.checkModuleConfigVersion(true)
      return
    }
    platform.storage.set('lastCheck', '0')
  }
  // The phone's new document knows nothing yet of what is on and off.
  SocketSvc.requestCurrentState()
}

/**
 * Gives the module the phone's document in place of a missing, wrong or incomplete one.
 *
 * Every write ends in another comparison, so a module that never shows what it was given would be written for ever.
 */
function replaceOnBoard(loader: ConfigLoaderSvc): void {
  const { Settings, SocketSvc } = loader.services
  if (!ownVersion(loader)) {
    // Its arrival brings another comparison.
    loader.lastCheck = 0
    loader.updateCheck()
    loader.remoteConfig = loader.isFailureKnown || !loader.downloading
  } else if (loader.writes === MAX_WRITES) {
    console.error('The module gets no more configs over this connection')
    SocketSvc.requestCurrentState()
  } else if (!loader.comparison.isCoachKnown) {
    loader.remoteConfig = false
    loader.confirmIdentity()
  } else {
    loader.updateCheck()
    loader.writes++
    loader.updateModule(Settings.cachedFloorPlan)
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
    loader.remoteConfig = true
  }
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
  const { RootState, SocketSvc } = loader.services
  const [onBoard, own] = [versionOf(document), ownVersion(loader)]
  const [moduleDate, ownDate] = [onBoard, own].map(versionToDateInt)
  // One that names no coach is known by its version alone.
  const isForAnother = !document.coach && own !== undefined && isOtherModel(loader, onBoard)
  if (isForAnother || !isForCoach(loader.services, document)) {
    replaceOnBoard(loader)
    return
  }
  loader.isReadDue = false
  if (moduleDate >= ownDate) loader.isWriteDue = false
  if (own !== undefined && moduleDate <= ownDate) {
    compareVersions(loader, onBoard)
    return
  }
  const floorPlan = toldFloorPlan(loader.services) ?? document.coach?.model ?? RootState.selectedFloorPlan
  loader.adopt(floorPlan, { data: document })
  SocketSvc.requestCurrentState()
  if (!loader.comparison.hasFilter) replaceOnBoard(loader)
}
