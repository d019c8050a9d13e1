/*
 * Lists the help topics that fit this coach and makes a button of each. `shownTopics` filters the
 * fixed table by the services, and `HelpIndex` renders what is left; a touch changes to the
 * topic's screen. The table resembles that of the footer, but its tests differ in places, so a
 * topic can be listed where the footer has no icon. The screen serves as the key of a button, so
 * no two shown topics may share one.
 */
import { touch } from '../../app/core/gestures'
import type { ScreenName } from '../../app/core/navSvc'
import type { Services } from '../../app/services'
import { HelpOverlay } from '../parts/helpOverlay'
import { useServices } from '../useServices'

/**
 * A topic names its own screen and, where needed, a function for the sub-page that is called at
 * the touch.
 */
interface Topic {
  label: string
  screen: ScreenName
  subPage?: (services: Services) => string | undefined
  /** A view of the coach, or a test where that is not all; without either it is always there. */
  shown?: string | ((services: Services) => boolean | undefined)
}

/**
 * Shared by both Coach Controls topics, so that neither is offered over a remote connection.
 */
const hasExterior = ({ backendSvc, SocketSvc }: Services) =>
  backendSvc.views.exterior && SocketSvc.activeSocket() !== 'remote'

/** Like the footer they open machinery by the page that warns of it. */
const topics: Topic[] = [
  { label: 'Home', screen: 'home', shown: 'home' },
  { label: 'Lights', screen: 'lights', shown: 'lights' },
  { label: 'RGB', screen: 'p8rgbv2', shown: 'p8rgbv2' },
  { label: 'Climate', screen: 'hvac', subPage: ({ navCtrl }) => navCtrl.getFirstHvacZone(), shown: 'hvac' },
  {
    label: 'Vent Fans',
    screen: 'fans',
    subPage: () => 'fans',
    // Wider than the footer's test, as the `hvac` view plays no part: with `hasFans` true, `fans`
    // false and `hvac` true this topic is listed though the footer has no Fans icon.
    shown: ({ backendSvc, dgnSvc }) => backendSvc.views.fans || dgnSvc.hasFans,
  },
  {
    label: 'Floor Heat',
    screen: 'floorHeat',
    subPage: () => 'floorHeat',
    // A coach without `hvacButtons` gives `undefined`, which the filter takes as no. A missing
    // `floorHeat` object does not count as hidden, so the button list alone then decides.
    shown: ({ hvacSvc }) => hvacSvc.hvacButtons?.includes('floorHeat') && !hvacSvc.Hvac.floorHeat?.hidden,
  },
  { label: 'Seating', screen: 'seating', shown: 'seating' },
  { label: 'Shades', screen: 'shades', shown: 'shades' },
  {
    label: 'Coach Controls',
    screen: 'exteriorConfirm',
    // `exteriorConfirmDisable` splits this topic from the next one, so the label appears once at
    // most.
    shown: services => hasExterior(services) && !services.backendSvc.exteriorConfirmDisable,
  },
  {
    label: 'Coach Controls',
    screen: 'exterior',
    shown: services => hasExterior(services) && services.backendSvc.exteriorConfirmDisable,
  },
  {
    label: 'AC Power',
    screen: 'acSettings',
    // With `powerPage` as the only power view, this topic and DC Power are both listed, where the
    // footer has the single Power icon.
    shown: ({ backendSvc: { views } }) => views.acSettings || views.powerPage,
  },
  {
    label: 'Leveling',
    screen: 'levelingConfirm',
    shown: ({ backendSvc: { views } }) => views.leveling || views.lippertLeveling,
  },
  {
    label: 'Xantrex Battery',
    screen: 'xantrexBatteryStatus',
    // `batterySystem` holds one value, so this topic and the shunt's exclude each other. Without
    // `dcPower` the comparison is false and neither is listed.
    shown: ({ powerSvc }) => powerSvc.power.dcPower?.batterySystem === 'xantrexBattery',
  },
  {
    label: 'Go Power! Shunt',
    screen: 'goPowerShuntStatus',
    shown: ({ powerSvc }) => powerSvc.power.dcPower?.batterySystem === 'goPowerShunt',
  },
  {
    label: 'DC Power',
    screen: 'dcSettings',
    shown: ({ backendSvc: { views } }) => views.dcSettings || views.powerPage,
  },
  { label: 'Victron Cerbo', screen: 'victronCerbo', shown: ({ powerSvc }) => powerSvc.cerboDevices.length > 0 },
  { label: 'Fusion Radio', screen: 'fusion', shown: 'fusionRadio' },
  {
    label: 'Solar Power',
    screen: 'solarCharger',
    // All three conditions must hold, and `contentAreaObj` is read last, when there are plain
    // chargers and no FSI ones. The next topic needs `hasFSIChargers`, so Solar Power is never
    // listed twice.
    shown: ({ powerSvc, backendSvc }) =>
      powerSvc.plainSolarChargers.length > 0 &&
      !powerSvc.hasFSIChargers &&
      backendSvc.contentAreaObj.solarChargerDiv.present,
  },
  {
    label: 'Solar Power',
    screen: 'fsiSolarCharger',
    // With FSI chargers and `goPower` both set, this topic and the previous one are both left out.
    shown: ({ powerSvc }) => powerSvc.hasFSIChargers && !powerSvc.goPower,
  },
  { label: 'Advanced Settings', screen: 'advSettings' },
  { label: 'Diagnostic Tools', screen: 'diagnostics' },
  { label: 'Custom Settings', screen: 'personalizePage' },
  { label: 'Network Settings', screen: 'networkSettings' },
]

/** The help topics that this coach has. */
export function shownTopics(services: Services): Topic[] {
  // The absent test has to be caught before the call, since `undefined` cannot be called; such
  // topics are always kept.
  const { views } = services.backendSvc
  return topics.filter(({ shown }) =>
    typeof shown === 'string' ? views[shown] : shown === undefined || shown(services),
  )
}

/** The way to the help of every screen. */
export function HelpIndex() {
  const services = useServices()
  return (
    <HelpOverlay title="Help Topics" onBack={false}>
      <div class="buttonArea">
        {shownTopics(services).map(({ label, screen, subPage }) => (
          <button
            key={screen}
            class="bttn"
            {...touch(() => services.RootState.changeScreen(screen, 'footer', subPage?.(services)))}
          >
            {label}
          </button>
        ))}
      </div>
    </HelpOverlay>
  )
}
