import type { Circuit } from '../../common/circuit'
import { HvacUtilities } from '../../common/HvacUtilities'
import { isRecord } from '../../common/records'
import { Service } from '../core/Service'
import { storedJson } from '../core/stored'
import type { Services } from '../services'

/** What the owner has put on the home screen. */
interface Favorites {
  /** Copies of seats and lights as they were when they were chosen, by refName. */
  seating: Record<string, Circuit>
  lights: Record<string, Circuit>
  /** The presets of the climate, "fav1" to "fav3". */
  hvac: Record<string, HvacFavorite>
}

/** A preset of the climate. Its set points are in the unit in use. */
export interface HvacFavorite {
  /** The name on its key. */
  displayName: string
  /** The home screen has a key for it. */
  active: boolean
  /** The only set point, or the set point for cooling. */
  mainSetPoint: number
  /** The set point for heating. */
  secondarySetPoint: number
  opMode: 'off' | 'cool' | 'heat' | 'auto'
  rooms: string[]
  fan: 'auto' | 'high' | 'low'
}

/** The favourites on the home screen. */
export class FavoritesSvc extends Service {
  readonly MAX_LIGHT_FAV = 3
  /** How many more lights the home screen has room for. */
  favoriteLightLeft = 0
  favorites = this.defaultFavorites

  /** True for a second after the favourites changed; the banner then shows `updateFavoritesMessage`. */
  favoritesUpdated = false
  updateFavoritesMessage = ''
  readonly #message = this.services.timers.create()

  constructor(services: Services) {
    super(services)
    services.timers.after(2000, () => {
      this.favoriteLightLeft = this.MAX_LIGHT_FAV - this.countFavorites('lights')
    })
  }

  /** What every owner begins with: none, and three presets of the climate to fill in. A new record each time. */
  get defaultFavorites(): Favorites {
    const { tempUnits } = this.services.hvacSvc
    const inUse = (fahrenheit: number) =>
      tempUnits === 'Celsius' ? HvacUtilities.convertTemp(fahrenheit, tempUnits) : fahrenheit
    const preset = (displayName: string): HvacFavorite => ({
      displayName,
      active: false,
      mainSetPoint: inUse(73),
      secondarySetPoint: inUse(70),
      opMode: 'off',
      rooms: [],
      fan: 'auto',
    })
    return {
      seating: {},
      hvac: { fav1: preset('Fav 1'), fav2: preset('Fav 2'), fav3: preset('Fav 3') },
      lights: {},
    }
  }

  /** Shows a message in the banner for a second. */
  favoriteUpdateMessage(message = 'Home screen updated'): void {
    this.updateFavoritesMessage = message
    this.favoritesUpdated = true
    this.#message.after(1000, () => {
      this.favoritesUpdated = false
    })
  }

  storeFavorite(message?: string): void {
    this.favoriteUpdateMessage(message)
    this.services.platform.storage.set('favorites', JSON.stringify(this.favorites))
  }

  /** Reads the stored favourites. What is not stored, or no longer, begins as for every owner. */
  retrieveFavorite(): void {
    const stored = storedJson(this.services.platform.storage, 'favorites', isFavorites)
    this.favorites = { ...this.defaultFavorites, ...stored }
  }

  /** How many favourites there are of a kind; -1 for a kind that does not exist. */
  countFavorites(kind: string): number {
    const favorites: object | undefined = this.favorites[kind as keyof Favorites]
    return favorites ? Object.keys(favorites).length : -1
  }

  isFavorited(kind: keyof Favorites, refName: string): boolean {
    return Object.hasOwn(this.favorites[kind], refName)
  }

  addFavorite(kind: 'lights' | 'seating', circuit: Circuit): void {
    if (this.isFavorited(kind, circuit.refName)) console.error('unable to add')
    else this.favorites[kind][circuit.refName] = structuredClone(circuit)
    this.storeFavorite()
  }

  removeFavorite(kind: 'lights' | 'seating', circuit: Circuit | undefined): void {
    if (circuit) delete this.favorites[kind][circuit.refName]
    else console.error('unable to remove')
    this.storeFavorite()
  }

  /** Puts a favourite in the place of another. */
  switchFavorite(kind: 'lights' | 'seating', added: Circuit, removed: Circuit | undefined): void {
    this.addFavorite(kind, added)
    this.removeFavorite(kind, removed)
  }

  /** Forgets all favourites, and with them the page on which the panel opens. */
  resetFavorites(): void {
    this.favorites = this.defaultFavorites
    this.favoriteLightLeft = this.MAX_LIGHT_FAV
    this.services.platform.storage.remove('customHomePage')
    this.storeFavorite()
  }
}

function isFavorites(value: unknown): value is Partial<Favorites> {
  return isRecord(value) && Object.values(value).every(kind => isRecord(kind) && Object.values(kind).every(isRecord))
}
