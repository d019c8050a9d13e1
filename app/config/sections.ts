import { TovrikDevice } from '../../classes/Devices/TovrikDevice'
import { P8RGBV1 } from '../../classes/Lighting/P8RGBV1'
import { P8RGBV2 } from '../../classes/Lighting/P8RGBV2'
import { FusionRadio } from '../../classes/Radios/FusionRadio'
import { ReroRadio } from '../../classes/Radios/ReroRadio'
import type { Circuit, CvCircuit } from '../../common/circuit'
import { isRecord } from '../../common/records'
import { expandRoomArray } from '../core/filters'
import { isPicture } from '../core/markup'
import type { CoachConfig } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'

const DEFAULT_QMD_INSTANCE = 0x96

/** Each has a record `slideObj`, `machineObj` ... of what must hold before it may move. */
const machineryKinds = ['slide', 'machine', 'awning', 'lift', 'shade']

/** Hands each section of a document to the service that owns it. */
export const sections = {
  populateAppOptions(this: ConfigLoaderSvc, { appOptions }: CoachConfig): void {
    if (appOptions) this.services.lightSvc.lightPageOptions(appOptions.lightpage)
  },

  populateCoachBasics(this: ConfigLoaderSvc, { systemInfo }: CoachConfig): void {
    const { backendSvc, dgnSvc } = this.services
    this.setQmdInstance()
    backendSvc.systemInfo = systemInfo ?? {}
    dgnSvc.initializeDeviceList(systemInfo)
  },

  /** The value in the floor-plan table counts before that of the document. Both are in hex digits: 81 is 0x81. */
  setQmdInstance(this: ConfigLoaderSvc): void {
    const given = this.floorPlanEntry?.QMDInstance ?? this.inForce?.data.QMDInstance
    this.services.RootState.QMDInstance = Number.parseInt(String(given), 16) || DEFAULT_QMD_INSTANCE
  },

  populateCanVariables(this: ConfigLoaderSvc, { canVariables }: CoachConfig): void {
    if (canVariables) this.services.backendSvc.canVariables = canVariables
  },

  populateViews(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { RootState, backendSvc } = this.services
    backendSvc.views = this.ofFloorPlan(config, 'views')
    if (!('emsPage' in config.views)) backendSvc.views.emsPage = true
    RootState.recalculateNav()
  },

  populateIcons(this: ConfigLoaderSvc, { iconOverride = {} }: CoachConfig): void {
    const { icons } = this.services.backendSvc
    for (const [screen, path] of Object.entries(iconOverride)) {
      if (isPicture(path)) icons[screen] = path
      else this.reportUnusable('iconOverride', `${path} is no picture of the panel`)
    }
  },

  populateTanks(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { RootState, backendSvc, tankSvc } = this.services
    RootState.hasTankHeater = config.tankHeater ?? false
    tankSvc.processTanks(this.ofFloorPlan(config, 'tanks'))
    backendSvc.lastTankVal = ''
    tankSvc.aquaGo = Boolean(config.aquaGo)
    tankSvc.aquaGoNoAntiFreeze = config.aquaGoNoAntiFreeze ?? false
    if (tankSvc.aquaGo) tankSvc.populateAquaGo()
  },

  populateAquaHot(this: ConfigLoaderSvc, { aquaHot }: CoachConfig): void {
    const { aquaHotSvc } = this.services
    const commands = aquaHot?.commands ?? {}
    if (aquaHot?.commands && !commands.testBoostPump1) {
      commands.testBoostPump1 = { hide: true }
      commands.testBoostPump2 = { hide: true }
    }
    const { aquaHotReporter } = aquaHotSvc
    const isOld = aquaHotReporter instanceof TovrikDevice && aquaHotReporter.majorFirmwareRev < 2
    for (const [name, command] of Object.entries(commands)) {
      command.hide ??= false
      // Heaters learned the test of their boost pumps with firmware 2.
      if (isOld && name.startsWith('testBoostPump')) command.hide = true
    }
    aquaHotSvc.getAqhCommands = commands
  },

  populateLights(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { SocketSvc, lightSvc } = this.services
    const send = SocketSvc.sendCAN.bind(SocketSvc)
    if (config.rgb) {
      lightSvc.rgbLights = config.rgb
      lightSvc.checkForRGBPower(config.rgb)
      lightSvc.checkForRGBShow(config.rgb)
    } else if (config.p8rgbv1) {
      const zones = mapValues(config.p8rgbv1, zone => new P8RGBV1(zone, send))
      lightSvc.rgbLights = { zones, isP8RGB: true }
      lightSvc.currentRgbZone = shownZone(zones, lightSvc.currentRgbZone)
    } else if (config.p8rgbv2) {
      const zones = mapValues(config.p8rgbv2, zone => new P8RGBV2(zone, send))
      lightSvc.rgbLightsV2 = { zones, isP8RGB: true }
      lightSvc.currentRgbZone = shownZone(zones, lightSvc.currentRgbZone)
    }
    lightSvc.lightButtons = expandRoomArray(this.ofFloorPlan(config, 'lightButtons'))
    lightSvc.lightMasterAdditions = config.lightMasterAdditions
    lightSvc.roomMasterAdditions = config.roomMasterAdditions
    lightSvc.roomMasterExclusions = config.roomMasterExclusions
    lightSvc.customLightMaster = config.customLightMaster
    lightSvc.setDynamicLights()
  },

  populateMachinery(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { RootState, exteriorSvc } = this.services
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
    this.populateInterlocks(warningMessages)
  },

  /** What must hold before each kind of machinery may move. */
  populateInterlocks(this: ConfigLoaderSvc, warningMessages: CoachConfig['warningMessages'] = {}): void {
    const { dgnSvc, exteriorSvc, shadeSvc } = this.services
    for (const entry of Object.values(warningMessages)) {
      if (!isRecord(entry)) continue
      const type = String(entry.type)
      if (machineryKinds.includes(type)) {
        const owner = type === 'shade' ? shadeSvc : exteriorSvc
        const lock = (chosen: unknown) => Object.assign(owner, { [`${type}Obj`]: chosen || undefined })
        // Where the choice cannot be made, the first one holds: better a wrong lock than none.
        lock(Object.values(entry).find(isRecord))
        this.attempt(`warningMessages ${type}`, () =>
          lock(entry.conditional ? dgnSvc.processLocationConditional(entry) : warningMessages[type]),
        )
      } else if (entry.conditional) {
        console.error('Conditional defined but type not recognized')
      }
    }
  },

  populateMessageCenter(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { RootState, messageCenterSvc } = this.services
    const ofFloorPlan = config[`${RootState.selectedFloorPlan}messageCenter`] as CoachConfig['messageCenter']
    if (ofFloorPlan) {
      messageCenterSvc.processConfigMessages(ofFloorPlan)
    } else if (config.messageCenter) {
      messageCenterSvc.processConfigMessages(config.messageCenter)
      messageCenterSvc.processMessageCenterDeletions(config.messageCenter.removeMessages ?? [])
    }
  },

  populateShades(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { shadeSvc } = this.services
    const shades = Object.entries(config.shades ?? {})
    shadeSvc.shades = Object.fromEntries(shades.filter(([, shade]) => this.coachHas(shade as Circuit, 'shades')))
    shadeSvc.shadeButtons = this.ofFloorPlan(config, 'shadeButtons')
    shadeSvc.roomButtons = shadeSvc.shadeButtons
  },

  populateRero(this: ConfigLoaderSvc, { rero, circuits }: CoachConfig): void {
    const { backendSvc, reroSvc } = this.services
    if (!backendSvc.views.rero) return
    reroSvc.reroCommands = rero
    reroSvc.populateReroData()
    reroSvc.reroStatuses = circuits.reroStatus
  },

  /** A coach that has both radios gets the Rero. */
  populateRadio(this: ConfigLoaderSvc, { rero, fusionRadio, circuits }: CoachConfig): void {
    const { backendSvc, radioSvc } = this.services
    const { views } = backendSvc
    if (!views.reroRadio && !views.fusionRadio) return
    const commands = views.reroRadio ? rero : fusionRadio
    if (!commands) throw new Error('Failed to load a radio')
    radioSvc.radio = views.reroRadio
      ? new ReroRadio(commands, circuits.reroStatus)
      : new FusionRadio(commands, circuits.fusionRadioStatus, commands.volumeZones)
    if (commands.volumeDgn) radioSvc.volumeDgn = commands.volumeDgn
  },

  populateAv(this: ConfigLoaderSvc, { avZones }: CoachConfig): void {
    const { RootState, Settings, av_qv_Svc, backendSvc, platform } = this.services
    if (!backendSvc.views.avZone || RootState.moduleType !== 'vardane') return
    if (platform.storage.get('customAV') === 'true') {
      const record = this.saveAV(Settings.avData)
      this.populateAVData(record)
      this.updateCachedObj(record)
    } else {
      this.requestAvData()
    }
    if (!avZones) return
    av_qv_Svc.zones = avZones
    av_qv_Svc.currentZone = avZones[0] ?? ''
  },

  /** Gets the coach's audio-video devices as soon as the coach is known. */
  requestAvData(this: ConfigLoaderSvc): void {
    const { manufacturer, make, ver } = this.services.RootState.coach
    const address = this.setUrl('avdata.json')
    if (!manufacturer || !make || !ver) this.waits.avData.after(3000, () => this.requestAvData())
    else if (address) this.getAVData(address)
  },

  populateFlags(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { RootState } = this.services
    RootState.goPowerOneBattery = config.goPowerOneBattery === true
    RootState.forceBrekHeatPump = config.forceBrekHeatPump === true
    RootState.hasWifiRanger = config.wifiRanger === true
    this.ignoreSecondaryCoachID = config.ignoreSecondaryCoachID === true
  },

  populateState(this: ConfigLoaderSvc, config: CoachConfig): void {
    const { backendSvc, dgnSvc } = this.services
    backendSvc.messageCenter = config.messageCenter ?? {}
    backendSvc.actionItems = config.actionItems
    dgnSvc.action = config.action ?? {}
    backendSvc.options = config.options ?? []
    backendSvc.nameArray = config.nameArray ?? {}
    backendSvc.acLoadCircuits = config.circuits.acLoad?.circuits ?? {}
    backendSvc.circuits = config.circuits
    backendSvc.genStatusBar = config.power.acPower.generator.genStatusBar
    backendSvc.requestSolarConfigStatus = config.requestSolarConfigStatus ?? false
  },

  populateVariables(this: ConfigLoaderSvc, { circuits }: CoachConfig): void {
    const variables: Record<string, CvCircuit> = (circuits.agsStatus ?? circuits.cvCircuits)?.circuits ?? {}
    const awaited = Object.entries(variables).filter(([, { waitForInitCvStatus }]) => waitForInitCvStatus === true)
    this.variables = variables
    this.cvCircuitsToWaitFor = Object.fromEntries(awaited)
  },

  /** Chooses the warnings of the machinery once their texts have been read. */
  scheduleMessages(this: ConfigLoaderSvc): void {
    this.waits.exteriorMessages.after(3000, () => {
      if (this.services.RootState.coach.manufacturer) this.messageManager()
    })
  },

  messageManager(this: ConfigLoaderSvc): void {
    const { backendSvc, exteriorSvc } = this.services
    exteriorSvc.messageManager()
    backendSvc.exteriorConfirmDisable = exteriorSvc.userMessageSelection === 'disable'
  },

  /** A section in the form for the current floor plan, where the document has one: `Lviews` before `views`. */
  ofFloorPlan<Key extends keyof CoachConfig & string>(this: ConfigLoaderSvc, config: CoachConfig, section: Key) {
    const { selectedFloorPlan } = this.services.RootState
    return (config[`${selectedFloorPlan}${section}`] ?? config[section]) as CoachConfig[Key]
  },
}

function mapValues<In, Out>(record: Record<string, In>, change: (value: In) => Out): Record<string, Out> {
  return Object.fromEntries(Object.entries(record).map(([key, value]) => [key, change(value)]))
}

/** The zone on view, or the first one that is shown in its place. */
function shownZone(zones: Record<string, { hide: boolean }>, current: string): string {
  if (Object.hasOwn(zones, current)) return current
  return Object.keys(zones).find(zone => !zones[zone].hide) ?? current
}
