/*
 * Lets the owner choose the page that the panel opens on and, for some pages, a zone of it.
 * LandingPage offers what the views of the coach allow, stores the choice through settingsCtrl and
 * goes on to the zone screen if zonesOf has an entry for the page. LandingZone reads the page back
 * from settingsCtrl, so the page has to be stored before that screen opens. Once a zone is stored,
 * it returns to the list of pages.
 */
import { capitalize, hide } from '../../app/core/filters'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { Services } from '../../app/services'
import { HelpOverlay, HelpTopic } from '../parts/helpOverlay'
import { SettingsPage } from '../parts/settingsPage'
import { useServices } from '../useServices'

interface Landing {
  label: string
  page: string
  /** The view that the coach must have; that of the page unless given. */
  view?: string
  /** One of several pages that the power page takes the place of. */
  isPartOfPower?: true
}

/**
 * The buttons appear in this order. The label serves as their key and must be unique; the page
 * need not be, as Power and AC Power both open 'acSettings'.
 */
const landings: Landing[] = [
  { label: 'Lights', page: 'lights' },
  { label: 'HVAC', page: 'hvac' },
  { label: 'Fans', page: 'fans' },
  { label: 'Seating', page: 'seating' },
  { label: 'Shades', page: 'shades' },
  { label: 'Door Locks', page: 'doorLocks' },
  { label: 'Power', page: 'acSettings', view: 'powerPage' },
  { label: 'AC Power', page: 'acSettings', isPartOfPower: true },
  { label: 'DC Power', page: 'dcSettings', isPartOfPower: true },
  { label: 'Audio/Video', page: 'vdAVZone', view: 'avZone' },
  { label: 'Rero Radio', page: 'rero' },
  { label: 'Settings', page: 'settings' },
]

/** The pages that can open on a zone, with their zones: what is stored, and what the owner reads. */
const zonesOf: Record<string, (services: Services) => [zone: string, label: string][]> = {
  // A light zone is stored by its name and read by its displayName; the other two use one string
  // for both.
  lights: ({ lightSvc }) => hide(lightSvc.getLightButtons()).map(({ name, displayName }) => [name, displayName]),
  // A list that is null or undefined counts as having no zones.
  hvac: ({ hvacSvc }) => (hvacSvc.hvacButtons ?? []).map(zone => [zone, zone]),
  shades: ({ shadeSvc }) => (shadeSvc.shadeButtons ?? []).map(zone => [zone, zone]),
}

/** The page that the panel opens on. */
export function LandingPage() {
  const { RootState, backendSvc, settingsCtrl } = useServices()
  const { views } = backendSvc
  // With views.powerPage on, Power is offered and AC Power and DC Power are not; with it off,
  // those two each depend on their own view. The two entries for 'acSettings' therefore never show
  // together, where both would be lit.
  const isOffered = ({ page, view = page, isPartOfPower }: Landing) =>
    views[view] && !(isPartOfPower && views.powerPage)
  // Stores the page before changing the screen, because the zone screen reads it. 'lights' goes on
  // to pickSubPage; 'fans' has no entry in zonesOf and stays on the list.
  const choose = (page: string) => {
    settingsCtrl.setCustomHomePage(page)
    if (page in zonesOf) RootState.changeScreen('pickSubPage', 'footer')
  }
  return (
    <SettingsPage
      icon="img/vardane/home.svg"
      title="Default Landing Page Selection"
      end={<Saved />}
      back="personalizePage"
    >
      <div class="buttonArea">
        {landings.filter(isOffered).map(({ label, page }) => (
          <Option
            key={label}
            isChosen={page === settingsCtrl.customPage}
            choose={() => choose(page)}
            label={label}
            name={`Open on ${label}`}
          />
        ))}
      </div>
      <button class="bttn" {...touch(() => settingsCtrl.setCustomHomePage('remove'))}>
        Reset
      </button>
    </SettingsPage>
  )
}

/** The zone of that page. */
export function LandingZone() {
  const services = useServices()
  const { RootState, backendSvc, settingsCtrl } = services
  // The fallback keeps this a string for the lookups and for capitalize. A page without an entry
  // in zonesOf draws no zone buttons, thanks to the optional call below.
  const page = settingsCtrl.customPage ?? ''
  const choose = (zone: string) => {
    settingsCtrl.setCustomSubPage(zone)
    RootState.changeScreen('homePageSelector', 'footer')
  }
  return (
    <SettingsPage
      icon={`img/${backendSvc.icons[page]}`}
      title={`Pick ${capitalize(page)} Page`}
      end={<Saved />}
      back="homePageSelector"
    >
      <div class="buttonArea">
        {zonesOf[page]?.(services).map(([zone, label]) => (
          <Option
            key={zone}
            isChosen={zone === settingsCtrl.customSubPage}
            choose={() => choose(zone)}
            label={capitalize(label)}
          />
        ))}
      </div>
    </SettingsPage>
  )
}

/** Confirms a choice for a moment. */
function Saved() {
  // The text lives in settingsCtrl and not in this component, so the confirmation can still be
  // read after LandingZone has gone back to the list. The span stays in place without a text, and
  // its status role lets a screen reader announce a change.
  const { savedText } = useServices().settingsCtrl
  return (
    <span class="jumpToPage" role="status">
      {savedText}
    </span>
  )
}

interface OnePage {
  isChosen: boolean
  choose: () => void
  label: string
  /** Tells it from the icon in the footer that leads there. */
  name?: string
}

/**
 * For a screen reader the name replaces the label, as in 'Open on Lights'. Zones pass no name, so
 * their visible label is read.
 */
function Option({ isChosen, choose, label, name }: OnePage) {
  return (
    <button class={isChosen ? 'bttn activeBttn' : 'bttn'} aria-label={name} aria-pressed={isChosen} {...touch(choose)}>
      <span>{markup(label)}</span>
    </button>
  )
}

/**
 * Going back from here leads to personalizePage, the same place that the back of LandingPage
 * names, and not to the list of pages.
 */
export function LandingPageHelp() {
  const { RootState } = useServices()
  return (
    <HelpOverlay title="Landing Page" onBack={() => RootState.changeScreen('personalizePage', 'footer')}>
      <HelpTopic title="Choose a Page">
        The panel opens on the page that you choose here. For lights, climate and shades you choose a room as well.
      </HelpTopic>
      <HelpTopic title="Reset">Has the panel open on the home screen again.</HelpTopic>
    </HelpOverlay>
  )
}
