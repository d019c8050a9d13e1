/*
 * Checks which icons the footer shows, which of them it highlights and which topics the help index
 * lists, as views, services and the link change. The template functions take the whole coach, so a
 * test sets up its services first and asks afterwards. Lists are compared in full, so order counts
 * as much as presence.
 */
import { expect, test } from 'vitest'
import type { ScreenName } from '../../../app/core/navSvc'
import type { Services } from '../../../app/services'
import { isHighlighted, shownIcons } from '../../../templates/frame/footerIcons'
import { shownTopics } from '../../../templates/frame/helpIndex'
import { aPanel } from '../../panel'

/** A coach with these views only. */
function aCoachWith(...views: string[]) {
  const coach = aPanel()
  // Replaces the views as a whole, so a view that is not named is undefined rather than false.
  coach.backendSvc.views = Object.fromEntries(views.map(view => [view, true]))
  return coach
}

const targets = (coach: Services) => shownIcons(coach).map(({ screen }) => screen)

test('without a configuration the footer leads to the screens that every coach has', () => {
  expect(targets(aPanel())).toEqual(['home', 'lights', 'hvac', 'exteriorConfirm', 'messageCenter', 'settings'])
})

// Over the remote link seating and avZone have no icon, and doorLocks leads to doorLockConfirm.
// Locally avZone leads to vdAVZone.
test.each([
  ['local', ['doorLocks', 'vdAVZone'], ['seating']],
  ['remote', ['doorLockConfirm'], []],
] as const)('over the %s link some icons lead elsewhere or nowhere', (link, ownTargets, more) => {
  const coach = aCoachWith('seating', 'doorLocks', 'avZone')
  coach.SocketSvc.setActiveSocket(link)
  expect(targets(coach)).toEqual([...more, ...ownTargets, 'messageCenter', 'settings'])
})

// The rows leave out messageCenter and settings, which appear without being among the views. With
// powerPage, acSettings stands for dcSettings too.
test.each<[string, string[], (coach: Services) => void, string[]]>([
  ['one power page', ['powerPage', 'acSettings', 'dcSettings'], () => {}, ['acSettings']],
  ['two power pages', ['acSettings', 'dcSettings'], () => {}, ['acSettings', 'dcSettings']],
  ['fans beside the climate', ['hvac'], ({ dgnSvc }) => Object.assign(dgnSvc, { hasFans: true }), ['hvac']],
  ['fans without climate', [], ({ dgnSvc }) => Object.assign(dgnSvc, { hasFans: true }), ['fans']],
  [
    'an exterior that needs no confirmation',
    ['exterior', 'lifts'],
    ({ backendSvc, exteriorSvc }) => {
      backendSvc.exteriorConfirmDisable = true
      exteriorSvc.hasLifts = true
    },
    ['exterior', 'exteriorConfirm'],
  ],
])('a coach with %s has an icon for each', (_, views, change, expected) => {
  const coach = aCoachWith(...views)
  change(coach)
  expect(targets(coach)).toEqual([...expected, 'messageCenter', 'settings'])
})

// A screen without an icon of its own can light up a related one: fans highlights hvac until the
// coach has the fans view as well. With powerPage alone, emsSettings highlights acSettings, but
// agsSettings nothing.
test.each<[ScreenName, string[], ScreenName[]]>([
  ['floorHeat', ['hvac'], ['hvac']],
  ['fans', ['hvac'], ['hvac']],
  ['fans', ['hvac', 'fans'], ['fans']],
  ['emsSettings', ['powerPage'], ['acSettings']],
  ['agsSettings', ['powerPage'], []],
  ['wifiSettings', [], ['settings']],
])('on the screen %s with the views %j the footer highlights %j', (screen, views, expected) => {
  const coach = aCoachWith(...views)
  coach.navSvc.changeScreen(screen)
  const highlighted = shownIcons(coach).filter(icon => isHighlighted(icon, coach))
  expect(highlighted.map(icon => icon.screen)).toEqual(expected)
})

test('the help topics are those of the screens that the coach has', () => {
  const coach = aCoachWith('home', 'exterior', 'powerPage')
  coach.hvacSvc.hvacButtons = ['front', 'floorHeat']
  coach.powerSvc.power = { dcPower: { batterySystem: 'goPowerShunt' } }
  coach.powerSvc.initializeSolar({ chargers: ['', 'goPower', 'jaboni'] })
  coach.backendSvc.contentAreaObj.solarChargerDiv.present = true
  const topics = () => shownTopics(coach).map(({ label }) => label)
  const always = ['Advanced Settings', 'Diagnostic Tools', 'Custom Settings', 'Network Settings']
  expect(topics()).toEqual([
    'Home',
    'Floor Heat',
    'Coach Controls',
    'AC Power',
    'Go Power! Shunt',
    'DC Power',
    'Solar Power',
    ...always,
  ])

  const [controls] = shownTopics(coach).filter(({ label }) => label === 'Coach Controls')
  coach.backendSvc.exteriorConfirmDisable = true
  const [unconfirmed] = shownTopics(coach).filter(({ label }) => label === 'Coach Controls')
  // Both screens are read after the flag was set, so the first list has to keep the screen it was
  // given.
  expect([controls.screen, unconfirmed.screen]).toEqual(['exteriorConfirm', 'exterior'])

  // Each change takes away one topic: the link Coach Controls, the hidden zone Floor Heat although
  // its button remains, and the lost charger Solar Power although solarChargerDiv is still
  // present.
  coach.SocketSvc.setActiveSocket('remote')
  coach.hvacSvc.Hvac.floorHeat = { hidden: true, zones: {} }
  coach.powerSvc.solarChargers.pop()
  expect(topics()).toEqual(['Home', 'AC Power', 'Go Power! Shunt', 'DC Power', ...always])
})
