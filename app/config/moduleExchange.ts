import { messageOf } from '../../common/errors'
import { Utilities } from '../../common/Utilities'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { usableDocument, versionOf, versionToDateInt, versionToModel } from './document'

/** How many documents a connection gets unasked. */
const MAX_WRITES = 3
const MAX_VERSION_RETRIES = 4
/** Seconds that another phone gets to write its document. */
const WRITE_TIME = 120

/** The relay server may send one without anything in it. */
type WriteLockEvent = { lockType?: { name: string } } | undefined

/** There are locks for other files of the module, too. */
const concernsConfig = (event: WriteLockEvent) => event?.lockType?.name === 'conf'

/** A random delay in ms, so that not all phones ask at once. `min` and `max` are in tenths of a second. */
const randomDelay = (min: number, max: number) => 100 * Utilities.getRandomIntInclusive(min, max)

/** Keeps the phone's document and the module's the same. */
export const moduleExchange = {
  moduleReady(this: ConfigLoaderSvc): void {
    this.writes = 0
    this.endWriteLock()
    this.forgetUnpairedCoach()
    this.checkModuleConfigVersion()
  },

  /**
   * After another coach was unpaired, the panel still holds its controls. Without `localConfig` they stay covered until
   * this coach has its own.
   */
  forgetUnpairedCoach(this: ConfigLoaderSvc): void {
    const { RootState, Settings } = this.services
    this.localConfig = Boolean(Settings.cachedFloorPlan)
    if (RootState.selectedFloorPlan) return
    RootState.customCoach = undefined
    this.floorPlanEntry = undefined
    this.lastCheck = 0
  },

  /** Compares the two documents and reads, writes or offers an update. */
  checkModuleConfigVersion(this: ConfigLoaderSvc): void {
    const { RootState, SocketSvc } = this.services
    this.waits.moduleVersion.stop()
    if (!SocketSvc.isReady() || RootState.configBuildMode) return
    SocketSvc.requestConfigVersion(
      version => {
        this.compareVersions(version)
        RootState.apply()
      },
      error => {
        this.retryVersion(error)
        RootState.apply()
      },
    )
  },

  /** `onBoard` is the version text of the module's document, empty when it has none that can be used. */
  compareVersions(this: ConfigLoaderSvc, onBoard: string): void {
    const { RootState, SocketSvc } = this.services
    const cached = this.cachedVersion()
    const [moduleDate, cachedDate] = [onBoard, cached].map(versionToDateInt)
    const moduleModel = versionToModel(onBoard)
    if (moduleDate === 0) {
      console.log('No config on board')
      this.replaceOnBoard()
    } else if (cachedDate === 0) {
      console.log('No local config, read from board')
      this.downloadingFailure = false
      this.remoteConfig = true
      this.requestConfigFromModule()
    } else if (
      moduleModel === versionToModel(cached) ||
      moduleModel.toLowerCase() === RootState.selectedFloorPlan?.toLowerCase()
    ) {
      this.remoteConfig = true
      const wereCompared = this.versionsCompared
      this.versionsCompared = true
      if (moduleDate === cachedDate) {
        console.log('Local config matches board config')
        SocketSvc.requestCurrentState()
        RootState.requestConfigStatus()
      } else if (wereCompared) {
        SocketSvc.requestCurrentState()
      } else {
        this.followNewerDocument(moduleDate, cachedDate)
      }
    } else {
      console.log('Wrong config on board')
      this.replaceOnBoard()
    }
  },

  /** Reads the module's document if that is newer; if the phone's is, asks the owner whether to write it. */
  followNewerDocument(this: ConfigLoaderSvc, moduleDate: number, cachedDate: number): void {
    if (cachedDate > moduleDate) {
      console.log('Newer local config, updating board')
      this.offerUpdate()
    } else if (moduleDate > cachedDate) {
      console.log('Newer config on board, read from board')
      this.downloadingFailure = false
      this.requestConfigFromModule()
    }
  },

  async offerUpdate(this: ConfigLoaderSvc): Promise<void> {
    const { Settings, SocketSvc, platform } = this.services
    if (await platform.dialogs.confirm('Update available')) {
      this.updateModule(Settings.cachedFloorPlan)
    } else {
      platform.storage.set('lastCheck', '0')
      // The phone's new document knows nothing yet of what is on and off.
      SocketSvc.requestCurrentState()
    }
  },

  /**
   * Gives the module the phone's document in place of a missing or wrong one.
   *
   * Every write ends in another comparison, so a module that never shows what it was given would be written for ever.
   */
  replaceOnBoard(this: ConfigLoaderSvc): void {
    const { cachedFloorPlan } = this.services.Settings
    // As soon as the other phone is done, the documents are compared again.
    if (this.writeLocked) return
    this.remoteConfig = false
    this.updateCheck()
    if (!cachedFloorPlan) {
      this.remoteConfig = !this.downloading
    } else if (this.writes < MAX_WRITES) {
      this.writes++
      this.updateModule(cachedFloorPlan)
    } else {
      console.error(`The module still shows another config after ${MAX_WRITES} writes`)
      this.remoteConfig = true
    }
  },

  retryVersion(this: ConfigLoaderSvc, error: unknown): void {
    console.log(`Request config version failed: ${messageOf(error)}`)
    this.waits.moduleRead.stop()
    if (messageOf(error) !== 'WriteLocked' && this.versionRetries < MAX_VERSION_RETRIES) {
      this.versionRetries++
      this.waits.moduleVersion.after(randomDelay(10, 50), () => this.checkModuleConfigVersion())
    } else {
      console.log('Unable to confirm board config version')
      this.giveUpOnModule()
    }
  },

  /** Lets the owner go on with the document that the phone has, unless another phone is writing one. */
  giveUpOnModule(this: ConfigLoaderSvc): void {
    if (!this.writeLocked) this.remoteConfig = true
  },

  /** The version of the document that a write would take to the module. */
  cachedVersion(this: ConfigLoaderSvc): string | null {
    const { cachedFloorPlan } = this.services.Settings
    return cachedFloorPlan && versionOf(JSON.parse(cachedFloorPlan).data)
  },

  /** Takes over the module's document. */
  requestConfigFromModule(this: ConfigLoaderSvc): void {
    const { RootState, SocketSvc } = this.services
    this.waits.moduleRead.stop()
    if (!SocketSvc.isReady() || SocketSvc.activeSocket() !== 'local' || RootState.configBuildMode) return
    SocketSvc.requestConfig(
      ({ data }) => {
        this.takeModuleDocument(data)
        RootState.apply()
      },
      error => {
        console.error(error)
        if (messageOf(error) === 'WriteLocked') return
        this.waits.moduleRead.after(randomDelay(20, 80), () => this.requestConfigFromModule())
      },
    )
  },

  takeModuleDocument(this: ConfigLoaderSvc, data: unknown): void {
    const { RootState, SocketSvc } = this.services
    this.remoteConfig = true
    try {
      const document = usableDocument(data)
      this.adopt(document.coach?.model ?? RootState.selectedFloorPlan, { data: document })
      SocketSvc.requestCurrentState()
    } catch (error) {
      this.reportUnusable('Module', error)
    }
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
    this.writingConfig = true
    SocketSvc.writeConfig(
      envelope,
      () => {
        console.log('Config updated!')
        this.writingConfig = false
        this.remoteConfig = true
        RootState.apply()
      },
      error => {
        console.error(error)
        this.writingConfig = false
        this.giveUpOnModule()
        if (messageOf(error) === 'Timeout') {
          this.waits.writeAlert.after(1000, () => {
            platform.dialogs.alert(
              'There was an error writing the config to the module, the previous config has been loaded.  Please try again.',
            )
          })
        }
        RootState.apply()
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

  /** The lock is this phone's own. */
  moduleWriteLockGranted(this: ConfigLoaderSvc, event: WriteLockEvent): void {
    if (concernsConfig(event)) this.remoteConfig = false
  },

  moduleWriteUnlocked(this: ConfigLoaderSvc, event: WriteLockEvent): void {
    if (!concernsConfig(event)) return
    this.remoteConfig = true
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
