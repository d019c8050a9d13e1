import type { AquaHotSvc } from './aquaHotSvc'

/** In ms: how long the outputs can be tested at a time. */
const TEST_TIME = 5 * 60_000

/** The screen of the hydronic heater, and what it has the heater do. */
export const aquaHotPages = {
  /** Sends what the coach has configured for a test or a request: `aquaHotCommand('testPump1', 'toggle')`. */
  aquaHotCommand(this: AquaHotSvc, type: string, action: string): void {
    const commands = this.getAqhCommands[type]?.[action]
    if (typeof commands === 'object' || typeof commands === 'string') this.services.dgnSvc.canHandler(commands)
  },

  /** Whether the heater lacks what a test is for. */
  hides(this: AquaHotSvc, type: string): boolean {
    return this.getAqhCommands[type]?.hide === true
  },

  /** Shows "home", "faults", "diag", "testWarning" or "test". On the last one the heater is in its test mode. */
  setCurrentAqhPage(this: AquaHotSvc, page: string): void {
    this.services.RootState.currentAqhPage = page
    if (page === 'test') startTest(this)
    else stopTest(this)
  },

  /** In its test mode the heater ignores its safety inputs: that ends as soon as nobody can watch it any more. */
  endTest(this: AquaHotSvc): void {
    if (this.services.RootState.currentAqhPage.startsWith('test')) this.setCurrentAqhPage('home')
  },

  /** Shows "opMode", "coach" or "ah" of the diagnostics. */
  setDiagnosticsPage(this: AquaHotSvc, page: string): void {
    this.services.RootState.currentAhDiagPage = page
  },

  /** Shows the faults of now or earlier ones; unless given, those that it does not show. */
  setCurrentFaultPage(this: AquaHotSvc, page?: 'current' | 'historic'): void {
    this.currentFaultPage = page ?? (this.currentFaultPage === 'current' ? 'historic' : 'current')
    if (this.currentFaultPage === 'historic') this.aquaHotCommand('faultMessageRequest', 'requestHistoric')
  },
}

function startTest(heater: AquaHotSvc): void {
  const { SocketSvc } = heater.services
  const end = Date.now() + TEST_TIME
  heater.aquaHotCommand('inTest', 'on')
  heater.aquaHotTestTmr.every(1000, () => {
    if (Date.now() >= end || !SocketSvc.isReady()) heater.endTest()
  })
}

/** The command goes out with every other page too, since another panel may have left the heater in its test mode. */
function stopTest(heater: AquaHotSvc): void {
  const off = () => heater.aquaHotCommand('inTest', 'off')
  if (heater.aquaHotTestTmr.running) heater.services.SocketSvc.sendStop(off)
  else off()
  heater.aquaHotTestTmr.stop()
}
