/*
 * Checks how favourites are added, swapped, stored, read back and reset, and how long the banner
 * tells of it. A second panel on the same platform plays the next start, and vi's timers measure
 * the delays. Stored records that are incomplete or unreadable must still leave a service that can
 * take new favourites.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../coach'
import { aPanel } from '../panel'

const light = (refName: string) => ({ refName, type: 'light', dimmable: true })
/**
 * Circuits are numbered from 1: ceiling gets 1, galley 2.
 */
const lights = (...names: string[]) => Object.fromEntries(names.map((name, i) => [i + 1, light(name)]))

test('a favourite stays as it was chosen, also for the next start', () => {
  const { favoritesSvc, lightSvc, platform } = aCoach({
    circuits: { dcDim: { circuits: lights('ceiling', 'galley') } },
  })
  favoritesSvc.addFavorite('lights', lightSvc.lights.ceiling)
  // The circuit changes after it was chosen, and the next two calls touch the favourites again;
  // the stored ceiling must remain dimmable all the same.
  lightSvc.lights.ceiling.dimmable = false
  favoritesSvc.addFavorite('lights', lightSvc.lights.galley)
  favoritesSvc.removeFavorite('lights', lightSvc.lights.galley)

  const next = aPanel({ platform }).favoritesSvc
  expect(next.countFavorites('lights')).toBe(0)
  // A new panel has no lights among its favourites until the record is read.
  next.retrieveFavorite()
  expect(next.favorites.lights).toMatchObject({ ceiling: { dimmable: true } })
  expect(next.countFavorites('lights')).toBe(1)
  vi.advanceTimersByTime(2000)
  expect(next.favoriteLightLeft).toBe(2)
})

test('a seat takes the place of another', () => {
  const errors = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { favoritesSvc } = aPanel()
  // There is no seat to replace yet, which is logged as an error, but the driver is added
  // nonetheless.
  favoritesSvc.switchFavorite('seating', light('driver'), undefined)
  favoritesSvc.switchFavorite('seating', light('captain'), light('driver'))
  expect(Object.keys(favoritesSvc.favorites.seating)).toEqual(['captain'])
  expect(errors.mock.calls).toEqual([['unable to remove']])
})

test('the banner tells of a change for a second', () => {
  const { favoritesSvc } = aPanel()
  favoritesSvc.storeFavorite()
  expect(favoritesSvc).toMatchObject({ favoritesUpdated: true, updateFavoritesMessage: 'Home screen updated' })
  vi.advanceTimersByTime(600)
  favoritesSvc.favoriteUpdateMessage('Max lights favorited')
  // The second message starts a new second at 600 ms, so the banner is still there at 1599 and
  // gone at 1600.
  vi.advanceTimersByTime(999)
  expect(favoritesSvc).toMatchObject({ favoritesUpdated: true, updateFavoritesMessage: 'Max lights favorited' })
  vi.advanceTimersByTime(1)
  expect(favoritesSvc.favoritesUpdated).toBe(false)
})

test('a reset leaves the favourites of a new panel, and the home screen to begin with', () => {
  const { favoritesSvc, hvacSvc, platform } = aPanel({ stored: { customHomePage: 'lights', customSubPage: 'rear' } })
  expect(favoritesSvc.favorites.hvac.fav2).toMatchObject({ mainSetPoint: 73, secondarySetPoint: 70 })
  hvacSvc.tempUnits = 'Celsius'
  favoritesSvc.addFavorite('lights', light('ceiling'))
  favoritesSvc.resetFavorites()
  // The presets are turned into Celsius and cut to one decimal, not rounded: 73 gives 22.77 and so
  // 22.7, 70 gives 21.1.
  const preset = { active: false, mainSetPoint: 22.7, secondarySetPoint: 21.1, opMode: 'off', rooms: [], fan: 'auto' }
  expect(JSON.parse(platform.storage.get('favorites') ?? '')).toEqual({
    seating: {},
    lights: {},
    hvac: {
      fav1: { displayName: 'Fav 1', ...preset },
      fav2: { displayName: 'Fav 2', ...preset },
      fav3: { displayName: 'Fav 3', ...preset },
    },
  })
  // The reset removes customHomePage but leaves customSubPage.
  expect(platform.storage.keys()).toEqual(['customSubPage', 'favorites'])
})

test.each([
  ['that lacks a kind', '{"seating":{"driver":{"refName":"driver"}}}', 1],
  ['that cannot be read', '{"seating":{"driver":null}}', 0],
])('a stored record %s', (_, stored, seats) => {
  const { favoritesSvc } = aPanel({ stored: { favorites: stored } })
  favoritesSvc.retrieveFavorite()
  favoritesSvc.addFavorite('lights', light('ceiling'))
  // Missing kinds are filled in, hence three for hvac. A null seat costs the whole record, and a
  // kind that does not exist counts as -1.
  expect(['seating', 'lights', 'hvac', 'tanks'].map(kind => favoritesSvc.countFavorites(kind))).toEqual([
    seats,
    1,
    3,
    -1,
  ])
})
