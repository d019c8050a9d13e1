import type { Circuit, Coach, OptionByte } from './config/CoachConfig'
import { Service } from './core/Service'

/**
 * What every screen and service reads, and the operations that they all call.
 *
 * Grouped by the folder that owns each member. Configuration expressions see all of it as `$rootScope`.
 */
export class RootState extends Service {
  // app/core
  readonly configBuildMode: boolean
  readonly moduleType: string
  /** The name of the module in texts: "Vardane". */
  readonly moduleName: string
  /** Known only once the platform is ready. */
  production: boolean | undefined
  /** Draws the page on view; installed by the view. */
  draw: (() => void) | undefined
  #drawRequested = false

  // app/rvc
  /** The app is in the foreground. */
  appState = true
  /** Nothing is sent and nothing received is routed, as while a configuration is replaced. */
  blockCan = false
  /** The phone has an identity at the relay server. */
  alreadyPaired = false
  /** The relay server is connected. */
  vardaneServerConnection = false
  quietTimeEnabled = false

  // app/config
  /** Every configured circuit by its refName. */
  circuits: Record<string, Circuit> = {}
  options: Record<string, OptionByte> | undefined
  coach: Coach = {}
  selectedFloorPlan: string | null = null
  hasAwningControls = false
  hasMachine = false

  // app/state
  /** Values that a configuration names itself, such as the status of an indicator under its refName. */
  readonly named: Record<string, unknown> = Object.create(null)

  // app/link
  bleVersion: string | null = null
  stmVersion: string | null = null
  wifiVersion: string | null = null

  // app/devices/heaters
  /** "home", "faults", "diag", "test" or "testWarning": the sub-page of the hydronic heater's diagnostics. */
  currentAqhPage = 'home'

  // app/devices/av
  showAVzones = false
  showAVremote = false

  constructor(services: Service['services']) {
    super(services)
    const { configBuildMode, moduleType } = services.build
    this.configBuildMode = configBuildMode
    this.moduleType = moduleType
    this.moduleName = moduleType.charAt(0).toUpperCase() + moduleType.slice(1)
  }

  /** Shows what has changed: draws the page once at the next display frame, however many callers ask until then. */
  apply(): void {
    if (this.#drawRequested || !this.draw) return
    this.#drawRequested = true
    this.services.platform.page.nextFrame(() => {
      this.#drawRequested = false
      try {
        this.draw?.()
      } catch (error) {
        console.error(error)
      }
    })
  }
}
