import type { EthernetSettingsRecord } from '../../classes/ReadAndWrite/EthernetApiMixin'
import { isIpAddress } from '../../classes/ReadAndWrite/ipAddress'
import type { SettingsCtrl } from './settingsCtrl'

/** The addresses that the port has without DHCP. */
const staticFields = ['staticIpAddress', 'staticGateway', 'staticSubnetMask'] as const
const editableFields = [...staticFields, 'preferEthernet', 'dhcp'] as const

type StaticField = (typeof staticFields)[number]
type EditableField = (typeof editableFields)[number]

/** In ms: how long the page shows what has come of saving. */
const NOTICE_TIME = 5000

/** What stands in place of a finding until the port is tested. */
export const readyToTest = 'Ready to test...'
export const noIssues = 'No issues detected'
const findings = [
  noIssues,
  'No, or faulty, cable connection detected',
  'Ethernet firmware failed to initialize',
  'No assigned IP Address detected',
]

/** The settings of the module's Ethernet port. The page is not left with edits that the owner may want to keep. */
export const ethernetSettings = {
  /** Reads them for the page, or leaves it. */
  setShowEthernetSettings(this: SettingsCtrl, show: boolean): void {
    const { SocketSvc, navSvc } = this.services
    this.savingEthernetSettings = undefined
    this.ethernetReadFailed = false
    this.ethernetStatus = readyToTest
    if (show) SocketSvc.emit('getEthernetSettings')
    else if (navSvc.staleDataExists) navSvc.staleDataWarning = true
    else this.clearWarningsAndExit(true)
  },

  /** Changes one of them on the page. */
  editEthernet(this: SettingsCtrl, edit: Partial<Pick<EthernetSettingsRecord, EditableField>>): void {
    this.savingEthernetSettings = undefined
    Object.assign(this.ethernetData ?? {}, edit)
    checkStale(this)
  },

  /** Whether the page shows another value than the module has. With DHCP, the static addresses don't count. */
  isStale(this: SettingsCtrl, field: EditableField): boolean {
    const { ethernetData: shown, savedEthernetData: saved } = this
    return shown?.[field] !== saved?.[field] && !(shown?.dhcp && isStatic(field))
  },

  saveEthernetSettings(this: SettingsCtrl): void {
    const { ethernetData: shown, savedEthernetData: saved, services } = this
    if (!shown || !saved) return
    const { dhcp, preferEthernet } = shown
    // What was typed before DHCP was chosen is out of sight.
    const { staticIpAddress: ipaddress, staticGateway: gateway, staticSubnetMask: netmask } = dhcp ? saved : shown
    if ([ipaddress, gateway, netmask].every(isIpAddress)) {
      this.savingEthernetSettings = 'saving'
      services.SocketSvc.emit('setEthernetSettings', { ipaddress, gateway, netmask, preferEthernet, dhcp })
    } else {
      this.savingEthernetSettings = 'refused'
    }
  },

  /** Has the module test its port. */
  checkEthernetStatus(this: SettingsCtrl): void {
    this.ethernetStatus = 'Testing...'
    this.services.SocketSvc.emit('getEthernetStatus')
  },

  /** Answers the question that holds the owner on the page: drops the edits and leaves, or stays. */
  clearWarningsAndExit(this: SettingsCtrl, leave: boolean): void {
    const { RootState, navSvc } = this.services
    const next = navSvc.heldPage || 'networkSettings'
    navSvc.staleDataWarning = false
    navSvc.heldPage = false
    if (!leave) return
    showSettings(this, this.savedEthernetData)
    RootState.changeScreen(next, 'footer')
  },
}

/** Follows what the module says of its port. */
export function hearEthernet(settings: SettingsCtrl): void {
  const { RootState, SocketSvc, navSvc } = settings.services
  SocketSvc.on('getEthernetSettingsSuccess', (read: EthernetSettingsRecord) => {
    // What the owner has begun to change stays.
    if (!navSvc.staleDataExists) showSettings(settings, read)
  })
  SocketSvc.on('getEthernetSettingsFailed', () => {
    settings.ethernetReadFailed = true
  })
  SocketSvc.on('setEthernetSettingsSuccess', (saved: Pick<EthernetSettingsRecord, StaticField | 'dhcp'>) => {
    const { dhcp, staticIpAddress, staticGateway, staticSubnetMask } = saved
    if (settings.ethernetData) {
      showSettings(settings, { ...settings.ethernetData, dhcp, staticIpAddress, staticGateway, staticSubnetMask })
    }
    // By then the port has got its addresses.
    showNotice(settings, 'saved', () => dhcp && SocketSvc.emit('getEthernetSettings'))
  })
  SocketSvc.on('setEthernetSettingsFailed', () => showNotice(settings, 'failed'))
  SocketSvc.on('getEthernetStatusSuccess', (message: Uint8Array) => {
    settings.ethernetStatus = isOnWifi(settings, message[4])
      ? 'Verify IP Address, Gateway, and Subnet Mask'
      : (findings[message[4]] ?? 'Unknown status')
    RootState.ethernetStatus = settings.ethernetStatus
  })
  SocketSvc.on('getEthernetStatusFailed', () => {
    settings.ethernetStatus = 'Test failed'
  })
}

const isStatic = (field: EditableField) => staticFields.some(name => name === field)

/** Shows what was read from the module, or none. */
function showSettings(settings: SettingsCtrl, saved: EthernetSettingsRecord | undefined): void {
  settings.savedEthernetData = saved
  settings.ethernetData = saved && { ...saved }
  checkStale(settings)
}

function checkStale(settings: SettingsCtrl): void {
  settings.services.navSvc.staleDataExists = editableFields.some(field => settings.isStale(field))
}

function showNotice(settings: SettingsCtrl, notice: 'saved' | 'failed', afterwards = (): unknown => undefined): void {
  settings.savingEthernetSettings = notice
  settings.ethernetNotice.after(NOTICE_TIME, () => {
    settings.savingEthernetSettings = undefined
    settings.ethernetStatus = readyToTest
    afterwards()
  })
}

/** The port is well, and yet the module goes by Wi-Fi although it should not: the addresses may be wrong. */
function isOnWifi({ ethernetData, services }: SettingsCtrl, finding: number): boolean {
  const { transport } = services.SocketSvc.getServerConnectionStatus()
  return finding === 0 && ethernetData?.dhcp === false && ethernetData.preferEthernet && transport === 'wifi'
}
