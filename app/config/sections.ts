import { P8RGBV1 } from '../../classes/Lighting/P8RGBV1'
import { P8RGBV2 } from '../../classes/Lighting/P8RGBV2'
import { FusionRadio } from '../../classes/Radios/FusionRadio'
import { ReroRadio } from '../../classes/Radios/ReroRadio'
import type { Circuit, CvCircuit } from '../../common/circuit'
import { isRecord, recordsIn } from '../../common/records'
import { expandRoomArray } from '../core/filters'
import { isPicture } from '../core/markup'
import type { CoachConfig } from './CoachConfig'
import { coachHas } from './coachHas'
import type { ConfigLoaderSvc } from './configLoaderSvc'
import { ofFloorPlan, roomsIn } from './document'
import { populateInterlocks } from './interlocks'

export function populateAppOptions(loader: ConfigLoaderSvc, { appOptions }: CoachConfig): void {
  if (appOptions) loader.services.lightSvc.lightPageOptions(appOptions.lightpage)
}

export function populateCoachBasics(loader: ConfigLoaderSvc, { systemInfo }: CoachConfig): void {
  const { backendSvc, dgnSvc } = loader.services
  loader.setQmdInstance()
  backendSvc.systemInfo = systemInfo ?? {}
  dgnSvc.initializeDeviceList(systemInfo)
}

export function populateCanVariables(loader: ConfigLoaderSvc, { canVariables }: CoachConfig): void {
  loader.services.backendSvc.canVariables = canVariables
}

export function populateViews(loader: ConfigLoaderSvc, config: CoachConfig): void {
  const { RootState, backendSvc } = loader.services
  backendSvc.views = ofFloorPlan(loader.services, config, 'views')
  if (!('emsPage' in config.views)) backendSvc.views.emsPage = true
  RootState.recalculateNav()
}

export function populateIcons(loader: ConfigLoaderSvc, { iconOverride = {} }: CoachConfig): void {
  const { icons } = loader.services.backendSvc
  for (const [screen, path] of Object.entries(iconOverride)) {
    if (isPicture(path)) icons[screen] = path
    else loader.reportUnusable('iconOverride', `${path} is no picture of the panel`)
  }
}

export function populateTanks(loader: ConfigLoaderSvc, config: CoachConfig): void {
  const { RootState, backendSvc, tankSvc } = loader.services
  RootState.hasTankHeater = config.tankHeater ?? false
  tankSvc.processTanks(ofFloorPlan(loader.services, config, 'tanks'))
  backendSvc.lastTankVal = ''
  tankSvc.aquaGo = Boolean(config.aquaGo)
  tankSvc.aquaGoNoAntiFreeze = config.aquaGoNoAntiFreeze ?? false
  if (tankSvc.aquaGo) tankSvc.populateAquaGo()
}

export function populateAquaHot(loader: ConfigLoaderSvc, { aquaHot }: CoachConfig): void {
  const { aquaHotSvc } = loader.services
  const commands = recordsIn(aquaHot?.commands)
  if (aquaHot?.commands && !commands.testBoostPump1) {
    commands.testBoostPump1 = { hide: true }
    commands.testBoostPump2 = { hide: true }
  }
  for (const command of Object.values(commands)) command.hide ??= false
  aquaHotSvc.getAqhCommands = commands
}

export function populateRgb({ services }: ConfigLoaderSvc, config: CoachConfig): void {
  const { SocketSvc, choices, lightSvc } = services
  const send = SocketSvc.sendCAN.bind(SocketSvc)
  if (config.rgb) {
    lightSvc.rgbLights = config.rgb
    lightSvc.checkForRGBPower(config.rgb)
    lightSvc.checkForRGBShow(config.rgb)
    lightSvc.checkNumRGBs()
  } else if (config.p8rgbv1) {
    const zones = mapValues(recordsIn(config.p8rgbv1), zone => new P8RGBV1(zone, send, choices))
    lightSvc.rgbLights = { zones, isP8RGB: true }
    lightSvc.currentRgbZone = shownZone(zones, lightSvc.currentRgbZone)
  } else if (config.p8rgbv2) {
    const zones = mapValues(recordsIn(config.p8rgbv2), zone => new P8RGBV2(zone, send, choices))
    lightSvc.rgbLightsV2 = { zones, isP8RGB: true }
    lightSvc.currentRgbZone = shownZone(zones, lightSvc.currentRgbZone)
  }
}

export function populateLights({ services }: ConfigLoaderSvc, config: CoachConfig): void {
  const { lightSvc } = services
  const rooms = ofFloorPlan(services, config, 'lightButtons')
  lightSvc.lightButtons = expandRoomArray(rooms?.filter(room => typeof room === 'string' || isRecord(room)))
  lightSvc.lightMasterAdditions = config.lightMasterAdditions
  lightSvc.roomMasterAdditions = config.roomMasterAdditions
  lightSvc.roomMasterExclusions = config.roomMasterExclusions
  lightSvc.customLightMaster = config.customLightMaster
  lightSvc.setDynamicLights()
}

export function populateMachinery(loader: ConfigLoaderSvc, config: CoachConfig): void {
  const { RootState, exteriorSvc } = loader.services
  const { acknowledgementMessages, warningMessages } = config
  RootState.constantIgnitionWarning = config.constantIgnitionWarning ?? false
  RootState.constantParkingWarning = config.constantParkingWarning ?? false
  RootState.dependentIgnitionWarning = config.dependentIgnitionWarning ?? false
  RootState.dependentParkingWarning = config.dependentParkingWarning ?? false
  exteriorSvc.acknowledgementMessages = acknowledgementMessages
  if (acknowledgementMessages) exteriorSvc.acknowledgementPending = true
  exteriorSvc.hasConfigWarningMessages = Boolean(warningMessages)
  exteriorSvc.userMessageSelection = warningMessages?.operatorsWarning || warningMessages?.userWarning || null
  exteriorSvc.customPopupWarning = warningMessages?.customPopupWarning
  populateInterlocks(loader, warningMessages)
}

export function populateMessageCenter(loader: ConfigLoaderSvc, config: CoachConfig): void {
  const { messageCenterSvc } = loader.services
  const messages = ofFloorPlan(loader.services, config, 'messageCenter')
  if (messages) messageCenterSvc.processConfigMessages(messages)
  // Only the common section takes messages away.
  if (messages && messages === config.messageCenter) {
    messageCenterSvc.processMessageCenterDeletions(messages.removeMessages ?? [])
  }
}

export function populateShades(loader: ConfigLoaderSvc, config: CoachConfig): void {
  const { shadeSvc } = loader.services
  const shades = Object.entries(config.shades ?? {})
  const present = shades.filter(([, shade]) => shade !== null && coachHas(loader, shade as Circuit, 'shades'))
  shadeSvc.shades = Object.fromEntries(present) as typeof shadeSvc.shades
  shadeSvc.shadeButtons = roomsIn(loader.services, config, 'shadeButtons')
}

export function populateRero(loader: ConfigLoaderSvc, { rero, circuits }: CoachConfig): void {
  const { backendSvc, reroSvc } = loader.services
  if (!backendSvc.views.rero) return
  reroSvc.reroCommands = rero
  reroSvc.populateReroData()
  reroSvc.reroStatuses = circuits.reroStatus
}

/** A coach that has both radios gets the Rero. */
export function populateRadio(loader: ConfigLoaderSvc, { rero, fusionRadio, circuits }: CoachConfig): void {
  const { backendSvc, radioSvc } = loader.services
  const { views } = backendSvc
  if (!views.reroRadio && !views.fusionRadio) return
  const radio = views.reroRadio
    ? new ReroRadio(rero ?? {}, circuits.reroStatus)
    : new FusionRadio(loader.services, fusionRadio, circuits.fusionRadioStatus, fusionRadio?.volumeZones)
  radioSvc.radio = radio
  if (radio.commands.volumeDgn) radioSvc.volumeDgn = radio.commands.volumeDgn
}

export function populateAv(loader: ConfigLoaderSvc, { avZones }: CoachConfig): void {
  const { RootState, av_qv_Svc, backendSvc } = loader.services
  if (!backendSvc.views.avZone || RootState.moduleType !== 'vardane') return
  av_qv_Svc.currentZone = avZones?.[0] ?? ''
  const own = loader.ownAV()
  if (own) {
    loader.populateAVData(own)
    loader.updateCachedObj(own)
  } else {
    // The file store may take long to answer, and may know nothing new.
    requestAvData(loader)
    loader.populateAVData(loader.storedAV())
  }
}

/** Gets the coach's audio-video devices as soon as the coach is known. */
function requestAvData(loader: ConfigLoaderSvc): void {
  const { manufacturer, make, ver } = loader.services.RootState.coach
  const address = loader.setUrl('avdata.json')
  if (!manufacturer || !make || !ver) loader.waits.avData.after(3000, () => requestAvData(loader))
  else if (address) loader.getAVData(address)
}

export function populateFlags(loader: ConfigLoaderSvc, config: CoachConfig): void {
  const { RootState } = loader.services
  RootState.goPowerOneBattery = config.goPowerOneBattery === true
  RootState.forceBrekHeatPump = config.forceBrekHeatPump === true
  RootState.hasWifiRanger = config.wifiRanger === true
  loader.ignoreSecondaryCoachID = config.ignoreSecondaryCoachID === true
}

export function populateState(loader: ConfigLoaderSvc, config: CoachConfig): void {
  const { backendSvc, dgnSvc } = loader.services
  backendSvc.actionItems = config.actionItems
  dgnSvc.action = config.action ?? {}
  backendSvc.options = config.options ?? []
  backendSvc.nameArray = config.nameArray ?? {}
  backendSvc.circuits = config.circuits
  backendSvc.genStatusBar = config.power.acPower.generator.genStatusBar
  backendSvc.requestSolarConfigStatus = config.requestSolarConfigStatus ?? false
}

export function populateVariables(loader: ConfigLoaderSvc, { circuits }: CoachConfig): void {
  const variables: Record<string, CvCircuit> = (circuits.agsStatus ?? circuits.cvCircuits)?.circuits ?? {}
  const awaited = Object.values(variables).filter(({ waitForInitCvStatus }) => waitForInitCvStatus === true)
  loader.variables = variables
  // By the number under which they are told: "5a" is told as 5.
  loader.cvCircuitsToWaitFor = Object.fromEntries(awaited.map(variable => [variable.circuit, variable]))
}

function mapValues<In, Out>(record: Record<string, In>, change: (value: In) => Out): Record<string, Out> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]))
}

/** The zone on view, or the first one that is shown in its place. */
function shownZone(zones: Record<string, { hide: boolean }>, current: string): string {
  if (Object.hasOwn(zones, current)) return current
  return Object.keys(zones).find(zone => !zones[zone].hide) ?? current
}
