import type { Services } from '../services'
import type { SideBarCtrl } from './sideBarCtrl'

/** Decides which covers lie over the panel while it is being paired, connected and brought up to date. */
export const covers = {
  /** The covers that show now, the lowest first. */
  covers(this: SideBarCtrl) {
    const { RootState, SocketSvc, backendSvc, bleSocketSvc, configLoaderSvc, navSvc, powerSvc, webSocketSvc } =
      this.services
    const { removingDevices } = backendSvc
    const { tooManyDevices } = bleSocketSvc
    const { configTestMode, downloadingFailure, isFailureKnown, localConfig, remoteConfig, writeLocked } =
      configLoaderSvc

    const isLocal = SocketSvc.activeSocket() === 'local'
    const isPaired = isLocal && Boolean(SocketSvc.isPaired())
    const isConnected = SocketSvc.isConnected()
    const isAuthenticated = isConnected && SocketSvc.isAuthenticated()
    const isChangingPin = this.isChangingPin()
    const isWaiting = isWaitingForVariables(this.services)
    // A module that is back takes no touch until it has let the phone in and told what it is.
    const isReturning = isConnected && SocketSvc.configDataReady && !SocketSvc.isReady() && !isChangingPin
    // The way to a configuration for a coach that nobody knows.
    const isChoosingFloorPlan = navSvc.currentScreen.startsWith('manualFloorplanSelection')
    const isInUse = isAuthenticated && !isChangingPin
    // From afar the module's configuration is left alone. What the owner asks for takes its time all the same.
    const isUpdating = writeLocked || (isLocal ? !remoteConfig : RootState.blockCan || downloadingFailure)
    const isTelling = configLoaderSvc.isTelling()
    const hasItsReason = configTestMode || isFailureKnown || isChoosingFloorPlan || isTelling || tooManyDevices
    const isAway = isPaired && (!isConnected || isReturning)

    const shown = {
      onanTemperature: powerSvc.onan?.inverterTempWarning === true,
      onanFault: powerSvc.onan?.showWarning === true,
      busy: RootState.fullScreenLoadingPage && !isWaiting,
      statuses: isWaiting,
      pairing: (isLocal && !isPaired) || isChangingPin,
      reconnecting: isAway && !this.warning && !tooManyDevices && !removingDevices,
      // Once the module has let the phone in, the two below tell more.
      floorPlan: isPaired && isConnected && !isAuthenticated && !SocketSvc.configDataReady && !tooManyDevices,
      configuration: isInUse && isUpdating,
      syncing: isLocal && isInUse && !isUpdating && !localConfig && !hasItsReason,
      telling: isTelling && isAuthenticated && !isAway,
      remotePairing: !isLocal && isConnected && !isAuthenticated,
      remoteConnecting: !isLocal && !isConnected,
      removingDevices,
      tooManyDevices: tooManyDevices && !removingDevices,
      avProgress: RootState.displayProgressBar && navSvc.currentScreen === 'vdAVZone',
      firmwareOutdated: bleSocketSvc.fwOutOfDateWarning && isLocal && !isChangingPin && !configLoaderSvc.writingConfig,
      remoteHelp: this.remoteConnectionSetup,
      connectionGuide: this.connectionGuide,
      ignitionCycle: this.agsIgnition,
      agsWarning: this.agsWarning,
      aesNotice: powerSvc.aesNotice,
      hvacLoadWarning: powerSvc.hvacLoadWarning,
      startQuestion: powerSvc.genStartRequested,
      remoteCaution: powerSvc.remoteConfirm && !isLocal,
      // A question lies over the cover that it was asked from.
      warning: this.warning !== undefined,
      moduleReset: this.resettingModule,
      remoteAlert: webSocketSvc.moduleAlert,
      firmwareUpdate: bleSocketSvc.updatingFirmware,
    }
    return (Object.keys(shown) as (keyof typeof shown)[]).filter(cover => shown[cover])
  },

  /** Goes on without the variables that have yet to come: a coach may not have all that its configuration names. */
  stopWaitingForCVs(this: SideBarCtrl): void {
    this.services.configLoaderSvc.cvCircuitsToWaitFor = {}
  },

  /** How the search for the paired module goes. */
  reconnectMessage(this: SideBarCtrl): string {
    const { connectionCountDown } = this.services.SocketSvc
    if (connectionCountDown >= 15) return 'Searching....'
    if (connectionCountDown > 10) return 'Connection taking longer than expected'
    return `Switching to Remote in ${connectionCountDown}`
  },

  /** How much of the configuration was written to the module. Above 100, the module is removing old files. */
  calculateDownloadPercentage(this: SideBarCtrl): number {
    const { amountDownloaded, fileToWriteSize } = this.services.bleSocketSvc
    return fileToWriteSize ? Math.trunc((amountDownloaded / fileToWriteSize) * 100) : 0
  },

  /** Lets the owner go on without the configuration that could not be downloaded. */
  acknowledgeDownloadFailure(this: SideBarCtrl): void {
    const { configLoaderSvc } = this.services
    configLoaderSvc.downloadingFailure = false
    configLoaderSvc.downloading = false
    configLoaderSvc.remoteConfig = true
    configLoaderSvc.isFailureKnown = true
    configLoaderSvc.forcedUpdate = false
  },
}

/** The relay server has yet to tell the first status of some configuration variables. */
function isWaitingForVariables({ SocketSvc, configLoaderSvc }: Services): boolean {
  const isRemote = SocketSvc.activeSocket() === 'remote'
  return isRemote && SocketSvc.isConnected() && Object.keys(configLoaderSvc.cvCircuitsToWaitFor).length > 0
}
