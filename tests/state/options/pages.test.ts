/*
 * Checks options of type `optsPage`, which show and hide pages, rename a target or move the
 * exterior screen on. The pages start hidden in `views`, `report` changes the option, and the
 * tests read `backendSvc.views`, the circuits or `exteriorSvc`. The order of the reports matters
 * throughout, as the expected results include what earlier reports left behind.
 */
import { expect, test, vi } from 'vitest'
import { withVariables } from '../withVariables'

test('a page comes and goes with its option, and the footer closes only when it does', () => {
  const page = { type: 'optsPage', pages: ['shades', 'seating'] }
  const { RootState, backendSvc, report } = withVariables({ page }, {}, { views: { shades: false, seating: false } })
  // Counts over the whole test. Each page that changes adds one call, so two pages make 2, a
  // repeated 1 adds nothing, and hiding both makes 4.
  const closed = vi.spyOn(RootState, 'recalculateNav')
  const after = (value: number) => {
    report('page', value)
    return [backendSvc.views.shades, backendSvc.views.seating, closed.mock.calls.length]
  }
  expect([after(1), after(1), after(0)]).toEqual([
    [true, true, 2],
    [true, true, 2],
    [false, false, 4],
  ])
})

test('with "useOpposite" only the pages take the value as it is', () => {
  const page = { type: 'optsPage', pages: 'shades', useOpposite: true }
  const { backendSvc, report, variable } = withVariables({ page }, {}, { views: { shades: false } })
  report('page', 1)
  expect([backendSvc.views.shades, variable('page').state]).toEqual([true, false])
})

test('an option that only enables never hides a page, and changes its target only where that has a value', () => {
  const page = { type: 'optsPage', enableOnly: true, pages: 'shades' }
  const { RootState, backendSvc, report } = withVariables(
    { shades: { ...page, target: ['lamp', 'name', 'Lantern'] }, other: { ...page, target: ['lamp', 'room', 'front'] } },
    { lamp: { type: 'relay', name: 'Lamp' } },
    { views: { shades: false } },
  )
  const { lamp } = RootState.circuits
  report('shades', 0)
  expect([backendSvc.views.shades, lamp?.name]).toEqual([false, 'Lamp'])
  // Both options go on and then off again. The page and the name "Lantern" outlast the 0, and
  // `lamp` gets no room because it had none to change.
  for (const value of [1, 0]) for (const refName of ['shades', 'other']) report(refName, value)
  expect([backendSvc.views.shades, lamp?.name, lamp?.room]).toEqual([true, 'Lantern', undefined])
})

test('the exterior screen goes on to a page that the coach has, and is left alone otherwise', () => {
  const kinds = ['slide', 'awning', 'machine', 'lift']
  const options = kinds.map(kind => [`has_${kind}`, { type: 'optsPage', pages: kind }])
  const { exteriorSvc, report } = withVariables(Object.fromEntries(options))
  const pageAfter = (kind: string, value: number) => {
    report(`has_${kind}`, value)
    return exteriorSvc.exteriorPage
  }
  expect([pageAfter('slide', 1), pageAfter('awning', 1), pageAfter('machine', 1)]).toEqual(['slide', 'slide', 'slide'])
  // The screen moves when its own page goes: from slide to awning, then to machine. An awning that
  // returns does not take it back.
  expect([pageAfter('slide', 0), pageAfter('awning', 0), pageAfter('awning', 1)]).toEqual([
    'awning',
    'machine',
    'machine',
  ])
  // Slide was already gone, so nothing moves. Without machine the screen goes to awning, and it
  // stays there when awning goes too, as no page is left.
  expect([pageAfter('slide', 0), pageAfter('machine', 0), pageAfter('awning', 0)]).toEqual([
    'machine',
    'awning',
    'awning',
  ])
})
