/*
 * Holds the table of footer icons and the two questions asked of it: which icons to show and which
 * to highlight. An entry carries either plain data, a view name or a list of pages, or a function
 * of the services where that is not enough. Nothing is stored, so the answers follow the services
 * at each call. The array's order is the order on screen, and where two entries share an icon name
 * their `shown` tests must exclude each other, since the footer uses that name as the key.
 */
import type { CallLocation, ScreenName } from '../../app/core/navSvc'
import type { Services } from '../../app/services'

export interface FooterIcon {
  label: string
  /** Its entry in `icons` of `backendSvc`. */
  icon: string
  /** The screen that it opens, if need be on one of its zones. */
  screen: ScreenName
  /**
   * A function, because the zone can depend on the coach and is not known when the table is built.
   * `undefined` opens the screen without naming a zone.
   */
  subPage?: (services: Services) => string | undefined
  callLocation?: CallLocation
  /** What follows once the screen is on view. */
  afterwards?: (services: Services) => void
  /** Whether the coach has it: a view, or a test where that is not all. */
  shown: string | ((services: Services) => boolean)
  /** The screens on which it is highlighted, or a test. */
  highlighted: ScreenName[] | ((services: Services) => boolean)
  /** A swipe over it leaves the footer alone. */
  noSwipe?: boolean
}

/** The icons of the footer in their order. */
const footerIcons: FooterIcon[] = [
  { label: 'Home', icon: 'home', screen: 'home', shown: 'home', highlighted: ['home'] },
  { label: 'Lights', icon: 'lights', screen: 'lights', shown: 'lights', highlighted: ['lights'] },
  {
    label: 'RGB',
    icon: 'p8rgbv2',
    screen: 'p8rgbv2',
    // Has to follow the change of screen, which is why it stands in `afterwards` and not in
    // `subPage`.
    afterwards: ({ lightSvc }) => lightSvc.updateCurrentRGBZone(),
    shown: 'p8rgbv2',
    highlighted: ['p8rgbv2'],
    noSwipe: true,
  },
  {
    label: 'Climate',
    icon: 'hvac',
    screen: 'hvac',
    subPage: ({ navCtrl }) => navCtrl.getFirstHvacZone(),
    callLocation: 'navBar',
    shown: 'hvac',
    // The fans page counts as climate when the coach has no `fans` view, as it may then have no
    // icon of its own to light up.
    highlighted: ({ navSvc, backendSvc }) =>
      ['hvac', 'floorHeat', 'externalHvacDevice'].includes(navSvc.page) ||
      (navSvc.page === 'fans' && !backendSvc.views.fans),
  },
  {
    label: 'Fans',
    icon: 'fans',
    screen: 'fans',
    subPage: () => 'fans',
    // Fans without a view of their own get this icon just where there is no `hvac` view. With
    // `hasFans` true, `fans` false and `hvac` true it stays away, and Climate is highlighted on
    // the fans page instead.
    shown: ({ backendSvc: { views }, dgnSvc }) => views.fans || (dgnSvc.hasFans && !views.hvac),
    highlighted: ['fans'],
  },
  {
    label: 'Seating',
    icon: 'seating',
    screen: 'seating',
    // Written as "not remote", so the icon also shows while no socket is active; the locks and AV
    // ask for `local` and are then absent.
    shown: ({ backendSvc, SocketSvc }) => backendSvc.views.seating && SocketSvc.activeSocket() !== 'remote',
    highlighted: ['seating'],
  },
  { label: 'Shades', icon: 'shades', screen: 'shades', shown: 'shades', highlighted: ['shades'] },
  {
    label: 'Exterior',
    icon: 'exterior',
    screen: 'exteriorConfirm',
    // This entry and the next differ by `exteriorConfirmDisable`, so at most one of them shows.
    // This one leads through the page that warns; the other goes straight to the controls.
    shown: ({ backendSvc }) => backendSvc.views.exterior && !backendSvc.exteriorConfirmDisable,
    highlighted: ['exterior', 'exteriorConfirm'],
  },
  {
    label: 'Exterior',
    icon: 'exterior',
    screen: 'exterior',
    shown: ({ backendSvc }) => backendSvc.views.exterior && backendSvc.exteriorConfirmDisable,
    // Without a `lifts` view there is no Lifts icon, so this one is highlighted on the lifts page.
    highlighted: ({ navSvc, backendSvc }) =>
      ['exterior', 'exteriorConfirm'].includes(navSvc.page) || (navSvc.page === 'lifts' && !backendSvc.views.lifts),
  },
  {
    label: 'Lifts',
    icon: 'lifts',
    screen: 'exteriorConfirm',
    // It opens the confirmation page, which is not in its own list below, so the icon lights up
    // once the page is `lifts`.
    shown: ({ backendSvc, exteriorSvc }) => backendSvc.views.lifts && exteriorSvc.hasLifts,
    highlighted: ['lifts'],
  },
  {
    label: 'Leveling',
    icon: 'leveling',
    screen: 'levelingConfirm',
    shown: 'leveling',
    highlighted: ['levelingConfirm', 'leveling', 'lippertLeveling'],
  },
  {
    label: 'Locks',
    icon: 'doorLocks',
    screen: 'doorLocks',
    // The two lock entries split by socket: `local` opens the locks directly, `remote` goes by way
    // of the caution screen. With any other socket value neither is shown.
    shown: ({ backendSvc, SocketSvc }) => backendSvc.views.doorLocks && SocketSvc.activeSocket() === 'local',
    highlighted: ['doorLocks'],
  },
  {
    label: 'Locks',
    icon: 'doorLocks',
    screen: 'doorLockConfirm',
    shown: ({ backendSvc, SocketSvc }) => backendSvc.views.doorLocks && SocketSvc.activeSocket() === 'remote',
    highlighted: ['doorLocks'],
  },
  {
    label: 'Power',
    icon: 'powerPage',
    screen: 'acSettings',
    shown: 'powerPage',
    highlighted: ({ navSvc }) => navSvc.powerPageNavStatus(),
  },
  {
    label: 'AC Power',
    icon: 'acSettings',
    screen: 'acSettings',
    // `powerPage` takes the place of both the AC and the DC icon: with all three views on, Power
    // alone is shown.
    shown: ({ backendSvc: { views } }) => views.acSettings && !views.powerPage,
    highlighted: ['acSettings', 'emsSettings'],
  },
  {
    label: 'DC Power',
    icon: 'dcSettings',
    screen: 'dcSettings',
    shown: ({ backendSvc: { views } }) => views.dcSettings && !views.powerPage,
    highlighted: ['dcSettings', 'icStatus', 'icStatus2'],
  },
  {
    label: 'AV',
    icon: 'avZone',
    screen: 'vdAVZone',
    shown: ({ backendSvc, SocketSvc }) => backendSvc.views.avZone && SocketSvc.activeSocket() === 'local',
    highlighted: ['vdAVZone'],
  },
  { label: 'Radio', icon: 'rero', screen: 'rero', shown: 'rero', highlighted: ['rero'] },
  {
    label: 'Fusion',
    icon: 'fusionRadio',
    screen: 'fusion',
    shown: 'fusionRadio',
    highlighted: ['fusion'],
    noSwipe: true,
  },
  {
    label: 'Messages',
    icon: 'messageCenter',
    screen: 'messageCenter',
    // The same flag decides whether the banner has its message key, so the two come and go
    // together.
    shown: ({ messageCenterSvc }) => messageCenterSvc.present,
    highlighted: ['messageCenter', 'notificationSettings', 'notificationGroupSettings'],
  },
  {
    label: 'Settings',
    icon: 'settings',
    screen: 'settings',
    // Needs no view, so the settings stay within reach and the list of icons is never empty.
    shown: () => true,
    highlighted: ({ navSvc }) => navSvc.onSettings,
  },
]

/** The icons that this coach has now. */
export function shownIcons(services: Services): FooterIcon[] {
  // A string is looked up in `views`, where a missing entry counts as not shown. `filter` gives a
  // new array and keeps the order, so callers may not rely on getting the same array twice.
  const { views } = services.backendSvc
  return footerIcons.filter(({ shown }) => (typeof shown === 'string' ? views[shown] : shown(services)))
}

/**
 * Both forms usually go by `navSvc.page`, not by `currentScreen`, so a question standing over a
 * page leaves the highlight where it was.
 */
export function isHighlighted({ highlighted }: FooterIcon, services: Services): boolean {
  return Array.isArray(highlighted) ? highlighted.includes(services.navSvc.page) : highlighted(services)
}
