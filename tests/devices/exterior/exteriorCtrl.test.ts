/*
 * Checks what the exterior screens show for a given set of machinery: title, first page, tabs, the
 * detour for a remote user and the notice about firmware. Most tests build a coach with one
 * circuit for each type, change the screen through navSvc and read the result from exteriorCtrl.
 * The last one starts from hidden buttons and lets a reported option reveal them.
 */
import { expect, test } from 'vitest'
import { aCoach } from '../../coach'
import { withVariables } from '../../state/withVariables'

/** A coach with one circuit of each type. */
const having = (...types: string[]) =>
  aCoach({
    circuits: {
      dcDim: {
        circuits: Object.fromEntries(types.map((type, i) => [i + 1, { refName: `a${i}Extend`, type, hide: false }])),
      },
    },
    machineName: 'Bunks',
  })

// A single kind of machinery gives the page its title, for machines the configured machineName,
// and shows no tabs. With two kinds the slides come first, although the awning is listed first
// here.
test.each([
  [['awning'], 'Awnings', 'awning', []],
  [['machine'], 'Bunks', 'machine', []],
  [['awning', 'slide'], 'Coach Controls', 'slide', ['slide', 'awning']],
])('the exterior of a coach with %j is called %s and opens on %s', (types, title, page, tabs) => {
  const { exteriorCtrl, navSvc } = having(...types)
  navSvc.changeScreen('exterior')
  expect([exteriorCtrl.getPageTitle(), exteriorCtrl.page]).toEqual([title, page])
  expect(exteriorCtrl.displaySubNav() ? exteriorCtrl.pages.map(([name]) => name) : []).toEqual(tabs)
})

test('a coach without slides and awnings has its machines beside its lifts', () => {
  const { exteriorCtrl, navSvc } = having('lift', 'machine')
  navSvc.changeScreen('exterior')
  expect([navSvc.currentScreen, exteriorCtrl.page]).toEqual(['lifts', 'lifts'])
  for (const page of ['machine', 'lifts', 'machine'] as const) {
    exteriorCtrl.openPage(page)
    expect(exteriorCtrl.page).toBe(page)
  }
})

test.each(['exterior', 'lifts', 'exteriorConfirm'] as const)('from afar, the way to %s ends at the warning', screen => {
  const { SocketSvc, navSvc } = having('slide', 'lift')
  Object.assign(SocketSvc, { activeSocket: () => 'remote' })
  navSvc.changeScreen(screen)
  expect(navSvc.currentScreen).toBe('exteriorConfirm')
})

test('slides that count on a newer module are told of, once its version is known', () => {
  const { RootState, dgnSvc, exteriorCtrl } = having('slide')
  dgnSvc.slides[0].buttons.a0Extend.bleInterval = 250
  // An empty version means that it is not known yet, which must not count as old. Of the other
  // two, 01.05 is too old for a button with a bleInterval and 01.15 is not.
  const isMissing = ['', '01.05', '01.15'].map(version => {
    RootState.stmVersion = version
    return exteriorCtrl.updateStmFirmware
  })
  expect(isMissing).toEqual([false, true, false])
})

test.each([
  ['as a whole', 'hasAwning', { hide: false, system: 'doorAwning' }, 1],
  ['by its buttons', 'threeAwningOpt', { bitValues: { 1: ['doorAwningExt', 'doorAwningRet'] } }, 4],
])('an awning that an option shows %s comes with its keys', (_, name, option, value) => {
  const button = { type: 'awning', hide: true }
  const { dgnSvc, exteriorSvc, report } = withVariables(
    { [name]: { type: 'opts', ...option } },
    { doorAwningExt: button, doorAwningRet: button },
  )
  // Reporting 0 first makes the next report a change from off to on.
  report(name, 0)
  report(name, value)
  expect(dgnSvc.awnings[0]).toMatchObject({ hide: false, buttonCount: 2 })
  expect(exteriorSvc.hasAwnings).toBe(true)
})
