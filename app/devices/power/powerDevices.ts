/*
 * Turns the power block of a configuration into live devices on the `PowerSvc` that the methods
 * run on. `populatePower` fills in defaults, has the devices built one after another and leaves
 * the DC side to `populateDcPower`, which comes to `initializeBatterySystem`. That method also
 * runs later, when a variable of the coach names another battery system. The block is shared, not
 * copied, so defaults and choices written here change the configuration's own objects.
 */
import type { AgsSettings, DcPower } from '../../../classes/Power/Power'
import { fieldOf } from '../../../common/records'
import type { CoachConfig } from '../../config/CoachConfig'
import { START_QUESTION } from './generator'
import { type BatterySystem, batterySystems } from './makes'
import type { PowerSvc } from './powerSvc'

/** Keys that mean no battery system, or one that is configured elsewhere. */
const noSystem = ['none', 'magnum', 'lithionics']

/** Builds what the power block of a configuration names. A variable of the coach may name another make later. */
export const powerDevices = {
  // `acPower` and its `generator` must be in the configuration, since both are read without a
  // check.
  populatePower(this: PowerSvc, config: CoachConfig): void {
    const { services } = this
    const { acPower, cerbo, dcPower, lithionics, readingsFrom } = config.power
    // Comes before the builders, as `initializeBatterySystem` and `populateOnanFaults` read
    // `this.power`.
    this.power = config.power
    this.readingsFrom = readingsFrom ?? 'both'
    this.genFaultStatus = services.RootState.circuits.genFaultStatus?.state === true
    this.genConfirmationMessage = acPower.genConfirmationMessage || START_QUESTION
    acPower.hasGenText ??= true
    acPower.expandedGenStatus ??= true
    services.RootState.hasGenerator = Boolean(config.generator)
    services.RootState.forceGenerator = Boolean(config.forceGenerator)
    services.RootState.showGenHours = acPower.generator.showGenHours ?? true
    this.atsStat1 = config.circuits.atsStat1?.circuits ?? {}
    // Exactly four lines mean the 40450; none, three or five give the 40350.
    const usualSwitch = Object.keys(this.atsStat1).length === 4 ? '40450' : '40350'
    this.initializeTransferSwitch(acPower.transferSwitch ?? usualSwitch)
    const { charger255 = false, type = 'magnum' } = acPower.inverter ?? {}
    this.initializeInverter(type)
    this.inverter.inverterName = type
    this.inverter.charger255 = charger255
    if (acPower.ags) populateAgs(this, acPower.ags)
    // Isn't awaited: the rest is built while the file of faults is still being read.
    if (config.views.onanGenerator) this.populateOnanFaults()
    if (dcPower?.solar) this.initializeSolar(dcPower.solar, config.circuits.solarDcSource?.circuits)
    if (dcPower) populateDcPower(this, dcPower)
    if (cerbo) this.initializeCerbo(cerbo.devices)
    if (lithionics) this.initializeLithionics(lithionics.devices)
  },

  initializeBatterySystem(this: PowerSvc, type: string): void {
    const { means, power } = this
    const { dcPower = {} } = power
    const System = fieldOf<BatterySystem>(batterySystems, type)
    if (System) {
      // A count told earlier is carried over: with `{ batteryCount: 3 }` kept for "renogy", the
      // new Renogy gets 3 packs. Without one, nothing is added.
      const house = Object.assign(new System(means, dcPower), this.batteryCounts[type])
      Object.assign(this, { [type]: { house } })
    } else if (!noSystem.includes(type)) console.warn(`No battery system defined: ${type}`)
    // Noted even for an unknown type: the `batterysystem` variable compares with it and doesn't
    // build or warn again for the same name.
    dcPower.batterySystem = type
  },
}

function populateAgs(powerSvc: PowerSvc, ags: AgsSettings): void {
  ags.agsExists ??= true
  ags.name = ags.agsName ?? (ags.hasAes ? 'AES' : 'AGS')
  // A button's own name wins over its key; of two with the same name, the later one stays.
  for (const [key, button] of Object.entries(ags.agsButtons ?? {})) powerSvc.agsButtons[button.name ?? key] = button
  powerSvc.addAgsNotifications()
}

function populateDcPower(powerSvc: PowerSvc, dcPower: DcPower): void {
  const { power } = powerSvc
  powerSvc.initializeBatteries(dcPower)
  // With several batteries, no single battery system, regulator or chassis bridge is built here.
  if (power.multiBattery) return
  powerSvc.initializeBatterySystem(dcPower.batterySystem ?? 'none')
  powerSvc.initializeBatteryRegulator(dcPower.batteryRegulator ?? 'none')
  const bridge = dcPower.chassis?.chassisBridge
  if (bridge) powerSvc.initializeChassisBridge(bridge.type, bridge)
}
