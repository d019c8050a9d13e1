import { messageOf } from '../../common/errors'
import { Utilities } from '../../common/Utilities'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { usableDocument, versionOf, versionToDateInt, versionToModel } from './document'

/** How many documents a connection gets unasked. */
const MAX_WRITES = 3
const MAX_VERSION_RETRIES = 4
/** Seconds that another phone gets to write its document. */
const WRITE_TIME = 120

/** Stands in the store from the beginning of a write to its end: without it the module may have only half of it. */
const UNFINISHED = 'unfinishedWrite'

/** The relay server may send one without anything in it. */
type WriteLockEvent = { lockType?: { name: string } } | undefined

/** Whether a lock is that of the configuration: other files of the module have locks of their own. */
const concernsConfig = (event: WriteLockEvent) => event?.lockType?.name === 'conf'

/** A random delay in ms, so that not all phones ask at once. `min` and `max` are in tenths of a second. */
const randomDelay = (min: number, max: number) => 100 * Utilities.getRandomIntInclusive(min, max)

/** Keeps the phone's document and the module's the same. */
export const moduleExchange = {
  moduleReady(this: ConfigLoaderSvc): void {
    this.writes = 0
    this.isModuleUnreadable = false
    this.isWriteDue = this.services.platform.storage.get(UNFINISHED) !== null
    // What the coach said before it was left may be out of date.
    this.identityParts.clear()
    this.endWriteLock()
    forgetUnpairedCoach(this)
    this.goOnTelling()
    this.checkModuleConfigVersion()
  },

  /** Compares the two documents and reads, writes or offers an update. The coach may have said just now which one it is. */
  checkModuleConfigVersion(this: ConfigLoaderSvc, isCoachKnown = false): void {
    const { RootState, SocketSvc } = this.services
    this.waits.moduleVersion.stop()
    if (!SocketSvc.isReady() || RootState.configBuildMode) return
    // Another phone may have heard already which coach this is. What this one has is still the document of the coach before.
    if (this.isTelling()) return
    SocketSvc.requestConfigVersion(
      version => compareVersions(this, version, isCoachKnown),
      error => retryVersion(this, error),
    )
  },

  /** Takes over the module's document. */
  requestConfigFromModule(this: ConfigLoaderSvc): void {
    const { RootState, SocketSvc } = this.services
    this.waits.moduleRead.stop()
    if (!SocketSvc.isReady() || SocketSvc.activeSocket() !== 'local' || RootState.configBuildMode) return
    if (this.isModuleUnreadable) return
    SocketSvc.requestConfig(
      ({ data }) => takeModuleDocument(this, data),
      error => {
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
    if (!envelope || SocketSvc.activeSocket() !== 'local') return
    console.log('WRITING')
    platform.storage.set(UNFINISHED, 'true')
    this.isWriteDue = false
    this.writingConfig = true
    SocketSvc.writeConfig(
      envelope,
      () => {
        console.log('Config updated!')
        platform.storage.remove(UNFINISHED)
        this.writingConfig = false
        this.remoteConfig = true
      },
      error => {
        console.error(error)
        this.writingConfig = false
        // The module gets both files from the other phone.
        if (this.writeLocked) platform.storage.remove(UNFINISHED)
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
  loader.floorPlanEntry = undefined
  loader.lastCheck = 0
}

/** `onBoard` is the version text of the module's document, empty when it has none that can be used. */
function compareVersions(loader: ConfigLoaderSvc, onBoard: string, isCoachKnown: boolean): void {
  const { RootState, SocketSvc, sideBarCtrl } = loader.services
  const cached = cachedVersion(loader)
  const [moduleDate, cachedDate] = [onBoard, cached].map(versionToDateInt)
  const moduleModel = versionToModel(onBoard)
  if (moduleDate === 0 || loader.isModuleUnreadable) {
    console.log('No config on board')
    replaceOnBoard(loader)
  } else if (cachedDate === 0) {
    console.log('No local config, read from board')
    loader.downloadingFailure = false
    loader.remoteConfig = true
    loader.requestConfigFromModule()
  } else if (
    moduleModel === versionToModel(cached) ||
    moduleModel.toLowerCase() === RootState.selectedFloorPlan?.toLowerCase()
  ) {
    loader.remoteConfig = true
    const wereCompared = loader.versionsCompared
    loader.versionsCompared = true
    if (isIncomplete(loader)) {
      // A newer document must not be lost: it is read first.
      if (moduleDate > cachedDate) loader.requestConfigFromModule()
      else replaceOnBoard(loader)
    } else if (moduleDate === cachedDate) {
      console.log('Local config matches board config')
      SocketSvc.requestCurrentState()
      sideBarCtrl.requestConfigStatus()
    } else if (wereCompared) {
      SocketSvc.requestCurrentState()
    } else {
      followNewerDocument(loader, moduleDate, cachedDate)
    }
  } else if (isCoachKnown) {
    console.log('Wrong config on board')
    replaceOnBoard(loader)
  } else {
    confirmIdentity(loader)
  }
}

/** One of the two has another coach's document. Which one, only the coach can say. */
async function confirmIdentity(loader: ConfigLoaderSvc): Promise<void> {
  loader.remoteConfig = false
  // Without an answer, the next connection compares again.
  const isCoachKnown = await loader.askCoach().catch(() => false)
  if (isCoachKnown) loader.checkModuleConfigVersion(true)
  else giveUpOnModule(loader)
}

/** Whether the module needs document and filter again, although their versions match. */
function isIncomplete({ isWriteDue, services }: ConfigLoaderSvc): boolean {
  return isWriteDue || services.bleSocketSvc.isFilterDamaged
}

/** Reads the module's document if that is newer; if the phone's is, asks the owner whether to write it. */
function followNewerDocument(loader: ConfigLoaderSvc, moduleDate: number, cachedDate: number): void {
  if (cachedDate > moduleDate) {
    console.log('Newer local config, updating board')
    offerUpdate(loader)
  } else if (moduleDate > cachedDate) {
    console.log('Newer config on board, read from board')
    loader.downloadingFailure = false
    loader.requestConfigFromModule()
  }
}

async function offerUpdate(loader: ConfigLoaderSvc): Promise<void> {
  const { Settings, SocketSvc, platform } = loader.services
  if (await platform.dialogs.confirm('Update available')) {
    loader.updateModule(Settings.cachedFloorPlan)
  } else {
    platform.storage.set('lastCheck', '0')
    // The phone's new document knows nothing yet of what is on and off.
    SocketSvc.requestCurrentState()
  }
}

/**
 * Gives the module the phone's document in place of a missing or wrong one.
 *
 * Every write ends in another comparison, so a module that never shows what it was given would be written for ever.
 */
function replaceOnBoard(loader: ConfigLoaderSvc): void {
  const { cachedFloorPlan } = loader.services.Settings
  // As soon as the other phone is done, the documents are compared again.
  if (loader.writeLocked) return
  loader.remoteConfig = false
  loader.updateCheck()
  if (!cachedFloorPlan) {
    loader.remoteConfig = !loader.downloading
  } else if (loader.writes < MAX_WRITES) {
    loader.writes++
    loader.updateModule(cachedFloorPlan)
  } else {
    console.error(`The module still shows another config after ${MAX_WRITES} writes`)
    loader.remoteConfig = true
  }
}

/** Reading it again would change nothing. A phone without a document needs a new one, which then goes to the module. */
function replaceUnreadable(loader: ConfigLoaderSvc): void {
  loader.isModuleUnreadable = true
  if (!loader.services.Settings.cachedFloorPlan) loader.lastCheck = 0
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
function cachedVersion({ services }: ConfigLoaderSvc): string | null {
  const { cachedFloorPlan } = services.Settings
  return cachedFloorPlan && versionOf(JSON.parse(cachedFloorPlan).data)
}

function takeModuleDocument(loader: ConfigLoaderSvc, data: unknown): void {
  const { RootState, SocketSvc } = loader.services
  loader.remoteConfig = true
  try {
    const document = usableDocument(data)
    loader.adopt(document.coach?.model ?? RootState.selectedFloorPlan, { data: document })
    SocketSvc.requestCurrentState()
    if (isIncomplete(loader)) replaceOnBoard(loader)
  } catch (error) {
    loader.reportUnusable('Module', error)
    replaceUnreadable(loader)
  }
}
