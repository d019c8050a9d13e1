import { Service } from '../core/Service'
import type { Light } from '../devices/lighting/Light'

/** The favourites on the home screen. */
export class FavoritesSvc extends Service {
  /** True for a second after they changed; the banner then shows the message. */
  favoritesUpdated = false
  updateFavoritesMessage = 'Home screen updated'

  /** By kind and refName. */
  favorites: { lights: Record<string, Light> } = { lights: {} }
  readonly MAX_LIGHT_FAV = 3
  /** How many more lights the home screen has room for. */
  favoriteLightLeft = 0

  /** How many favourites of a kind there are. */
  countFavorites(_kind: string): number {
    return 0
  }

  isFavorited(_kind: string, _refName: string): boolean {
    return false
  }

  /** Each of these keeps the choice and tells so in the banner. */
  addFavorite(_kind: string, _record: Light): void {}
  removeFavorite(_kind: string, _record: Light): void {}
  /** Shows a message in the banner for a second. */
  favoriteUpdateMessage(_message?: string): void {}

  /** Reads the stored favourites again, for the circuits of a new configuration. */
  retrieveFavorite(): void {}
}
