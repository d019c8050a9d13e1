import { Service } from '../core/Service'

/** The favourites on the home screen. */
export class FavoritesSvc extends Service {
  /** True for a second after they changed; the banner then shows the message. */
  favoritesUpdated = false
  updateFavoritesMessage = 'Home screen updated'
}
