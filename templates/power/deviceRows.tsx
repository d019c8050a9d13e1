/*
 * Lists the devices of the coach that have a page and draws a row leading to each. One table holds
 * label, screen and test; devicePages filters it and works out whatever depends on the coach, and
 * DeviceRows only turns the result into entry rows. As devicePages returns plain data, a caller
 * can also use the list without these rows. On the home screen the entries marked hasWidget are
 * left out.
 */
import type { ScreenName } from '../../app/core/navSvc'
import type { Services } from '../../app/services'
import { EntryRow } from '../parts/entryRow'
import { useServices } from '../useServices'

interface Row {
  /**
   * A function where the name depends on the configuration, such as solarName.
   */
  label: string | ((services: Services) => string)
  /** The page of the device. */
  screen: ScreenName | ((services: Services) => ScreenName)
  /** Whether the coach has the device. */
  isThere(services: Services): unknown
  /** The home screen shows it in a widget of its own. */
  hasWidget?: true
}

/**
 * Chooses between the two Calmetra pages below and comes first in the choice of the Go Power page.
 */
const isDalwyn = ({ RootState }: Services) => RootState.coach.manufacturer === 'Dalwyn'

/**
 * The configuration must name the system and not hide it, and powerSvc.batterySystem() must give
 * something as well. A coach set to "renogy" for which that call gives undefined gets no row.
 */
const hasSystem =
  (system: string) =>
  ({ powerSvc }: Services) => {
    const { batterySystem, hideBatterySystem } = powerSvc.power.dcPower ?? {}
    return batterySystem === system && !hideBatterySystem && powerSvc.batterySystem()
  }

/**
 * The same three conditions for a regulator: named, not hidden, and given by powerSvc.regulator().
 */
const hasRegulator =
  (regulator: string) =>
  ({ powerSvc }: Services) => {
    const { batteryRegulator, hideBatteryRegulator } = powerSvc.power.dcPower ?? {}
    return batteryRegulator === regulator && !hideBatteryRegulator && powerSvc.regulator()
  }

export const solarName = ({ powerSvc }: Services) =>
  powerSvc.power.dcPower?.solar?.genericSolar ? 'Solar' : 'Go Power!'

/**
 * Also the test of the Go Power row below, so that hideGoPower takes the row away too.
 */
export const hasGoPower = ({ powerSvc }: Services) => powerSvc.goPower && !powerSvc.hideGoPower

/**
 * The manufacturer outranks cumulativeCharger: a Dalwyn coach with that flag still gets
 * goSolarChargerDalwyn.
 */
export function goPowerScreen(services: Services): ScreenName {
  if (isDalwyn(services)) return 'goSolarChargerDalwyn'
  return services.powerSvc.power.dcPower?.solar?.cumulativeCharger ? 'cumulativeCharger' : 'goSolarCharger'
}

/**
 * The rows appear in this order. Screens serve as keys in DeviceRows, so entries that can show
 * together need different ones; several may share the label "Battery Status".
 */
const rows: Row[] = [
  {
    label: 'Calmetra Status',
    screen: 'calmetraStatus',
    isThere: services => hasSystem('calmetra')(services) && !isDalwyn(services),
  },
  {
    label: 'Calmetra Status',
    screen: 'dalwynCalmetraStatus',
    // The opposite of the test above on the manufacturer, so just one Calmetra entry can pass.
    isThere: services => hasSystem('calmetra')(services) && isDalwyn(services),
  },
  { label: 'Battery Status', screen: 'quenzabarStatus', isThere: hasSystem('quenzabar') },
  { label: 'Battery Status', screen: 'renogyStatus', isThere: hasSystem('renogy') },
  { label: 'Battery Status', screen: 'relionStatus', isThere: hasSystem('relion') },
  { label: 'Go Power! Shunt', screen: 'goPowerShuntStatus', isThere: hasSystem('goPowerShunt') },
  { label: 'Battery Status', screen: 'xantrexBatteryStatus', isThere: hasSystem('xantrexBattery') },
  { label: 'Battery & I/C', screen: 'voltaStatus', isThere: hasSystem('volta') },
  { label: 'Victron Cerbo', screen: 'victronCerbo', isThere: ({ powerSvc }) => powerSvc.cerboDevices.length > 0 },
  {
    label: 'Battery Status',
    screen: 'lithionicsStatus',
    isThere: ({ powerSvc }) => powerSvc.lithionicsDevices.length > 0,
  },
  {
    label: 'Gen. Status',
    screen: 'orvathGenStatus',
    isThere: ({ powerSvc }) => powerSvc.power.acPower?.hasOrvathGenerator,
  },
  { label: 'WS500 Status', screen: 'wakespeedStatus', isThere: hasRegulator('wakespeed500') },
  { label: 'Arco Raza', screen: 'razaRegulatorStatus', isThere: hasRegulator('raza') },
  {
    label: 'FSi Solar',
    screen: 'fsiSolarCharger',
    isThere: ({ powerSvc }) => powerSvc.fsiChargers.length > 0,
  },
  {
    // Asked for only once isThere has found a bridge.
    label: ({ powerCtrl }) => powerCtrl.getChassisBridgeName(),
    screen: 'chassisBridge',
    isThere({ powerSvc }) {
      const bridge = powerSvc.power.dcPower?.chassis?.chassisBridge
      // The configuration must have a bridge that isn't hidden, and powerSvc must have one too:
      // the page draws nothing without powerSvc.chassisBridge, so the row would lead to an empty
      // screen.
      return bridge && !bridge.hideBridge && powerSvc.chassisBridge
    },
  },
  {
    label: 'Solar Charger',
    screen: 'solarCharger',
    // Plain chargers are enough by themselves. FSi chargers bring this row only without Go Power,
    // and it can then stand beside the "FSi Solar" row.
    isThere: ({ powerSvc }) => powerSvc.plainSolarChargers.length > 0 || (powerSvc.hasFSIChargers && !powerSvc.goPower),
    hasWidget: true,
  },
  { label: solarName, screen: goPowerScreen, isThere: hasGoPower, hasWidget: true },
  { label: 'Gen. Settings', screen: 'onanGenerator', isThere: ({ backendSvc }) => backendSvc.views.onanGenerator },
]

/** The pages of the devices that the coach has; for the home screen, only of those without a widget there. */
export function devicePages(services: Services, isAtHome = false): { label: string; screen: ScreenName }[] {
  // The type parameter keeps a screen a ScreenName; with plain string the result wouldn't fit the
  // return type.
  const given = <Text extends string>(text: Text | ((services: Services) => Text)) =>
    typeof text === 'string' ? text : text(services)
  // An entry with a widget drops out only at home, so solar shows on the other pages that use this
  // list.
  return rows
    .filter(({ isThere, hasWidget }) => isThere(services) && !(isAtHome && hasWidget))
    .map(({ label, screen }) => ({ label: given(label), screen: given(screen) }))
}

/** The way to each of them. */
export function DeviceRows({ isAtHome = false }) {
  // EntryRow changes the page by itself through its "to", so no touch handler is needed here.
  return devicePages(useServices(), isAtHome).map(({ label, screen }) => (
    <EntryRow key={screen} label={label} to={screen} />
  ))
}
