import type { SettingsCtrl } from './settingsCtrl'

/** In ms, as the relay server takes it. 0 would mean an endless pulse. */
const PULSE = '5000'

/** A notification rule that a module can keep: the value of one byte of one message. */
const testRules = {
  FaultConditions: [
    {
      ID: 1000020002,
      Severity: 'Caution',
      DGN: '0x1FEDA',
      NotificationIntervalMinutes: 1,
      Conditions: [{ DataType: 'uint8', ByteOffset: 0, ComparisonType: 'EqualTo', ComparisonValue: 21 }],
    },
  ],
}

/** Requests to try a module with. No page makes them; what comes of them stands in the log. */
export const moduleTests = {
  testGps(this: SettingsCtrl): void {
    const { SocketSvc, build } = this.services
    SocketSvc.emit('getGpsLocation', { username: build.gpsTestUser, password: build.gpsTestPassword })
  },

  /** The same with a wrong password. */
  testGpsBad(this: SettingsCtrl): void {
    const { SocketSvc, build } = this.services
    SocketSvc.emit('getGpsLocation', { username: build.gpsTestUser, password: build.gpsTestPassword.slice(0, -1) })
  },

  testBleBroadcast(this: SettingsCtrl, message: string): void {
    this.services.SocketSvc.emit('bleBroadcastOut', message)
  },

  testGetAuthenticationLog(this: SettingsCtrl): void {
    this.services.SocketSvc.getAuthenticationLog()
  },

  testClearAuthenticationLog(this: SettingsCtrl): void {
    this.services.SocketSvc.clearAuthenticationLog()
  },

  testRemoteStart(this: SettingsCtrl): void {
    this.services.SocketSvc.emit('remoteSwitching', { pulseWidth: PULSE })
  },

  testGetCurrentStateByDgn(this: SettingsCtrl): void {
    this.services.SocketSvc.requestCurrentStateByDgn('0x1FFB7')
  },

  writePushNotificationConfig(this: SettingsCtrl): void {
    this.services.SocketSvc.emit('savePushNotificationConfig', testRules)
  },
}
