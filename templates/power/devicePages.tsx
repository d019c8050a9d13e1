/*
 * Decides which device pages a coach can reach and draws an entry row for each. Every entry in the
 * tables pairs a label and a screen with a test, isThere, that looks mostly at the power
 * configuration and the device lists of powerSvc. DeviceRows runs the tests on each render, works
 * out the labels and screens that depend on the coach, and changes the screen on a touch. The
 * solar entries stand in a table of their own, so that a caller must ask for them.
 */
import { touch } from '../../app/core/gestures'
import type { Services } from '../../app/services'
import { EntryRow } from '../parts/entryRow'
import { useServices } from '../useServices'

interface DevicePage {
  /** What leads there is called so. */
  label: string | ((services: Services) => string)
  /**
   * A function where the page depends on the coach, as with goPowerScreen; it is called only after
   * isThere has passed.
   */
  screen: string | ((services: Services) => string)
  /**
   * Only its truthiness counts, so a test may return an object or undefined as well as a boolean.
   */
  isThere(services: Services): unknown
}

const isDalwyn = ({ RootState }: Services) => RootState.coach.manufacturer === 'Dalwyn'

/**
 * Makes the test for one battery system. As batterySystem holds a single value, "relion" lets
 * through the Relion entry and no other of this kind, and hideBatterySystem takes that away too.
 * Without dcPower nothing matches.
 */
const hasSystem =
  (system: string) =>
  ({ powerSvc }: Services) => {
    const { batterySystem, hideBatterySystem } = powerSvc.power.dcPower ?? {}
    return batterySystem === system && !hideBatterySystem
  }

/**
 * The same for the regulator, with a hide flag of its own.
 */
const hasRegulator =
  (regulator: string) =>
  ({ powerSvc }: Services) => {
    const { batteryRegulator, hideBatteryRegulator } = powerSvc.power.dcPower ?? {}
    return batteryRegulator === regulator && !hideBatteryRegulator
  }

export const solarName = ({ powerSvc }: Services) =>
  powerSvc.power.dcPower?.solar?.genericSolar ? 'Solar' : 'Go Power!'

export const hasGoPower = ({ powerSvc }: Services) =>
  powerSvc.hasSolarChargers && powerSvc.goPower && !powerSvc.hideGoPower

/**
 * Dalwyn is asked first, so such a coach gets its own page even if cumulativeCharger is set.
 */
export function goPowerScreen(services: Services): string {
  if (isDalwyn(services)) return 'goSolarChargerDalwyn'
  return services.powerSvc.power.dcPower?.solar?.cumulativeCharger ? 'cumulativeCharger' : 'goSolarCharger'
}

/** Which device has which page, and which coach that device. */
const devicePages: DevicePage[] = [
  {
    label: 'Calmetra Status',
    screen: 'calmetraStatus',
    // This test and the next split on the manufacturer, so a coach with Calmetra gets one of the
    // two pages, not both.
    isThere: services => hasSystem('calmetra')(services) && !isDalwyn(services),
  },
  {
    label: 'Calmetra Status',
    screen: 'dalwynCalmetraStatus',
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
    // Both are needed: the flag alone, with an empty list of chargers, gives no row.
    isThere: ({ powerSvc }) => powerSvc.hasFSIChargers && powerSvc.fsiChargers.length > 0,
  },
  {
    label: ({ powerCtrl }) => powerCtrl.getChassisBridgeName(),
    screen: 'chassisBridge',
    isThere({ powerSvc }) {
      const bridge = powerSvc.power.dcPower?.chassis?.chassisBridge
      // Without a chassisBridge in the configuration this is undefined, which filters the entry
      // out.
      return bridge && !bridge.hideBridge
    },
  },
]

/** On the home screen these have widgets of their own. */
const solarPages: DevicePage[] = [
  {
    label: 'Solar Charger',
    screen: 'solarCharger',
    // Where there is a Go Power charger this entry gives way to the next one, unless there are
    // Jaboni chargers too; then both can show.
    isThere: ({ powerSvc }) => powerSvc.hasSolarChargers && (!powerSvc.goPower || powerSvc.hasJaboniChargers),
  },
  { label: solarName, screen: goPowerScreen, isThere: hasGoPower },
]

/** The way to the page of every device that the coach has. */
export function DeviceRows({ withSolar = false }) {
  // Filtering comes first, so labels and screens are worked out only for devices that are there.
  // The order of the tables is the order on the page, with solar last. The screen is also the key
  // of its row, so no two entries that show together may lead to the same one.
  const services = useServices()
  const pages = withSolar ? [...devicePages, ...solarPages] : devicePages
  return pages
    .filter(({ isThere }) => isThere(services))
    .map(({ label, screen }) => [label, screen].map(text => (typeof text === 'string' ? text : text(services))))
    .map(([label, screen]) => (
      <EntryRow key={screen} label={label} {...touch(() => services.RootState.changeScreen(screen, 'footer'))} />
    ))
}
