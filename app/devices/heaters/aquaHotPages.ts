import type { Purpose } from '../../../common/can'
import type { AquaHotSvc } from './aquaHotSvc'

/** In ms: how long the outputs can be tested at a time. */
const TEST_TIME = 5 * 60_000

/** The screen of the hydronic heater, and what it has the heater do. */
export const aquaHotPages = {
  /** Sends what the coach has configured for a test or a request: `aquaHotCommand('testPump1', 'toggle')`. */
  aquaHotCommand(this: AquaHotSvc, type: string, action: string, purpose?: Purpose): void {
    const commands = this.getAqhCommands[type]?.[action]
    if (typeof commands === 'object' || typeof commands === 'string') this.services.dgnSvc.canHandler(commands, purpose)
  },

  /** Whether the heater lacks what a command is for. The test of its boost pumps came with firmware 2. */
  hides(this: AquaHotSvc, type = ''): boolean {
    const isTooOld = type.startsWith('testBoostPump') && (this.aquaHotReporter?.majorFirmwareRev ?? 2) < 2
    return isTooOld || this.getAqhCommands[type]?.hide === true
  },

  /** What the electric elements do. Of two, it tells which one heats. */
  electricText(this: AquaHotSvc): string {
    const { electric = '--', electricHigh, electricLow } = this.waterHeaterStatus.waterHeater1
    if (electric !== 'ON' || !this.services.powerSvc.electricHighLow()) return String(electric)
    return electricHigh === 'ON' ? 'HIGH' : electricLow === 'ON' ? 'LOW' : ''
  },

  /** Shows "home", "faults", "diag", "testWarning" or "test". On the last one the heater is in its test mode. */
  setCurrentAqhPage(this: AquaHotSvc, page: string): void {
    const { RootState } = this.services
    const wasInTest = RootState.currentAqhPage === 'test'
    RootState.currentAqhPage = page
    this.aquaHotTestTmr.stop()
    if (page === 'test') {
      this.aquaHotCommand('inTest', 'on')
      this.aquaHotTestTmr.after(TEST_TIME, () => this.endTest())
    } else {
      // Another panel may have left the heater in its test mode.
      this.aquaHotCommand('inTest', 'off', wasInTest ? 'stop' : 'begin')
    }
  },

  /** In its test mode the heater ignores its safety inputs: that ends as soon as nobody can watch it any more. */
  endTest(this: AquaHotSvc): void {
    if (this.services.RootState.currentAqhPage.startsWith('test')) this.setCurrentAqhPage('home')
  },

  /** Shows "opMode", "coach" or "ah" of the diagnostics. */
  setDiagnosticsPage(this: AquaHotSvc, page: string): void {
    this.services.RootState.currentAhDiagPage = page
  },

  /** Shows the faults of now, and asks the heater for its lists. */
  requestFaults(this: AquaHotSvc): void {
    this.setCurrentFaultPage('current')
    this.aquaHotCommand('faultMessageRequest', 'requestHistoric')
    this.aquaHotCommand('faultMessageRequest', 'requestCurrent')
  },

  /** Shows the faults of now or earlier ones; unless given, those that it does not show. */
  setCurrentFaultPage(this: AquaHotSvc, page?: 'current' | 'historic'): void {
    this.currentFaultPage = page ?? (this.currentFaultPage === 'current' ? 'historic' : 'current')
    if (this.currentFaultPage === 'historic') this.aquaHotCommand('faultMessageRequest', 'requestHistoric')
  },
}
