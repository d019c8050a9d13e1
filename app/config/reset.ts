import { registry } from '../../common/records'
import { Service } from '../core/Service'
import type { Services } from '../services'
import type { ConfigLoaderSvc } from './configLoaderSvc'

/** What the services got of the configuration before, and lose when another takes its place. */
const families = [
  emptyCircuits,
  emptyHome,
  emptyLights,
  emptySeatsAndShades,
  emptyClimate,
  emptyPower,
  emptyTanks,
  emptyMachinery,
  emptyRadios,
]

export const reset = {
  /** Forgets what only the document before has said. */
  dataReset(this: ConfigLoaderSvc): void {
    const { SocketSvc, backendSvc } = this.services
    // First, since it also puts back what is not emptied.
    backendSvc.endOverrides()
    SocketSvc.compiledErrors.length = 0
    for (const empty of families) empty(this.services)
    for (const service of Object.values(this.services)) if (service instanceof Service) service.forgetCoach()
  },
}

function emptyCircuits({ RootState, dgnSvc, socketCanSvc }: Services): void {
  RootState.circuits = registry()
  RootState.options = registry()
  dgnSvc.circuits = registry()
  dgnSvc.disableOptions = registry()
  for (const system of Object.keys(dgnSvc.systems)) delete dgnSvc.systems[system]
  socketCanSvc.ignoreInstance.clear()
}

function emptyHome({ backendSvc, dgnSvc }: Services): void {
  backendSvc.actionItems = undefined
  backendSvc.tvList = registry()
  dgnSvc.homeScreenUtilities = registry()
}

function emptyLights({ dgnSvc, lightSvc }: Services): void {
  dgnSvc.lightUtilities = registry()
  lightSvc.lights = registry()
  lightSvc.lightCircuits = []
  lightSvc.activeLightButtons = []
  lightSvc.lightMasterGroups = { room: registry(), location: registry(), other: {} }
  lightSvc.lightDimmer = {}
  lightSvc.rgbLights = null
  lightSvc.rgbLightsV2 = undefined
  lightSvc.rgbModes = registry()
  lightSvc.rgbStatus = {}
}

function emptySeatsAndShades({ seatingSvc, shadeSvc }: Services): void {
  seatingSvc.seatingControls = registry()
  seatingSvc.seatingTemp = registry()
  seatingSvc.seatingStatus = registry()
  shadeSvc.shades = {}
  shadeSvc.shadeObj = undefined
}

function emptyClimate({ dgnSvc, hvacSvc, ventFanSvc }: Services): void {
  dgnSvc.hvacUtilities = registry()
  hvacSvc.indicators = registry()
  hvacSvc.fuelSource = registry()
  hvacSvc.sliderCircuit = {}
  hvacSvc.hvacOvrdeMessage = undefined
  dgnSvc.hasFans = false
  ventFanSvc.fans = registry()
  ventFanSvc.overView = { hasTimer: false, hasIntakeAndExaust: false, hasLids: false, hasFanModes: false }
}

function emptyPower({ backendSvc, powerSvc }: Services): void {
  powerSvc.emsLoads = []
  backendSvc.dynamicEmsLoadNames = false
  powerSvc.acUtils = registry()
  powerSvc.dcUtils = registry()
  powerSvc.inverterPowerButton = false
  powerSvc.powerMessage = undefined
}

function emptyTanks({ RootState, tankSvc }: Services): void {
  RootState.hasTankHeater = false
  tankSvc.tanks = {}
  tankSvc.tankManagement = registry()
  tankSvc.dumps = { tankDumps: registry() }
}

function emptyMachinery({ RootState, dgnSvc, exteriorSvc }: Services): void {
  dgnSvc.slides = []
  dgnSvc.slideLocks = registry()
  exteriorSvc.hasSlides = false
  exteriorSvc.slideObj = undefined
  exteriorSvc.exteriorSlideFaults = registry()
  exteriorSvc.validSystem = undefined

  dgnSvc.awnings = []
  dgnSvc.awningControls = registry()
  RootState.hasAwningControls = false
  exteriorSvc.hasAwnings = false
  exteriorSvc.awningObj = undefined
  exteriorSvc.exteriorAwningFaults = registry()

  dgnSvc.lifts = registry()
  dgnSvc.bedLift = registry()
  exteriorSvc.hasLifts = false
  exteriorSvc.liftObj = undefined
  exteriorSvc.exteriorLiftFaults = registry()

  dgnSvc.machines = registry()
  RootState.hasMachine = false
  exteriorSvc.machineObj = undefined

  dgnSvc.doorLocks = registry()
  RootState.doorLocks = false
}

function emptyRadios({ radioSvc, reroSvc }: Services): void {
  radioSvc.radio = undefined
  reroSvc.reroCommands = undefined
}
