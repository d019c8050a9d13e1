import type { SettingsCtrl } from './settingsCtrl'

/** A longer title gets two lines. */
const LONGEST_LINE = 20

/** What the settings page tells of the panel and the coach. */
export const coachInformation = {
  appVersion(this: SettingsCtrl): string {
    const { RootState, platform } = this.services
    const { appVersion } = platform.device
    return (RootState.production && appVersion.match(/\d*\.\d*\.\d*/)?.[0]) || appVersion
  },

  /** Make, model and version of the coach, which may hold a line break. */
  floorplanDisplay(this: SettingsCtrl): string | undefined {
    const { coach, customCoach, displayMake } = this.services.RootState
    const { make, model } = coach
    const ver = String(coach.ver ?? '')
    if (!make || !model) return undefined
    if (customCoach) return [displayMake && make, model, customCoach].filter(Boolean).join(' ')
    if (!displayMake) return model
    const isLong = make.length + model.length + ver.length > LONGEST_LINE
    return `${make} ${ver}:${isLong ? '<br>' : ' '}${model}`
  },

  /** The module's way to the internet: its name, or at least that there is one, since the panel has come over it. */
  moduleNetwork(this: SettingsCtrl): string {
    const { SocketSvc, bleSocketSvc } = this.services
    const { networkConnection } = bleSocketSvc
    return networkConnection === 'None' && SocketSvc.activeSocket() === 'remote' ? 'Connected' : networkConnection
  },

  /** Fetches the configuration of the coach again. */
  downloadUpdate(this: SettingsCtrl): void {
    const { bleSocketSvc, configLoaderSvc } = this.services
    bleSocketSvc.amountDownloaded = 0
    configLoaderSvc.downloadRemoteConfig()
  },

  /** Sends the panel and the module to the servers for development, or back to those of production. */
  serverSelectorChange(this: SettingsCtrl): void {
    const { RootState, SocketSvc, bleSocketSvc, sideBarCtrl } = this.services
    if (SocketSvc.activeSocket() === 'remote') {
      sideBarCtrl.setWarnings('notConnected')
      return
    }
    // Nobody knows which servers the module uses at first: the first change leads to those of production.
    const isProduction = RootState.serverSelection === 'prod'
    RootState.serverSelection = isProduction ? 'dev' : 'prod'
    if (isProduction) bleSocketSvc.sendDevMode()
    else bleSocketSvc.sendProdMode()
    console.warn('Changed server to', RootState.serverSelection)
  },

  /** Opens the page on which a Wi-Fi router in the coach is set up. */
  async openWifiRangerSettings(this: SettingsCtrl): Promise<void> {
    const { build, platform } = this.services
    await platform.dialogs.alert('Verify that you are connected to your Wifi Ranger Router before continuing')
    platform.openSite(build.wifiRangerPage)
  },
}
