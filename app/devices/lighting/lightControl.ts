import type { RoomRecord } from '../../config/CoachConfig'
import { hide } from '../../core/filters'
import type { CircuitEvent } from '../../core/gestures'
import { addOperations, type Joined, Service } from '../../core/Service'
import type { Light, RgbStrip, RgbZone } from './Light'
import { moduleRgbControl } from './moduleRgbControl'

const operations = [moduleRgbControl] as const
export interface LightControl extends Joined<typeof operations> {}

/** The light screens: what they show, and what a touch on them does. */
export class LightControl extends Service {
  /** Runs while the speed of an RGB zone has just been set, and while a strip is about to be told that it is held. */
  readonly speedHold = this.services.timers.create()
  readonly stripHold = this.services.timers.create()

  // Lights

  /** The lights on view, in the order of their tiles. */
  getCurrentLights(): Light[] {
    const place = ({ priority = Number.MAX_VALUE }: Light) => priority
    return hide(this.services.lightSvc.getCurrentLights()).sort((one, other) => place(one) - place(other))
  }

  /** Switches a light. While favourites are being chosen, it adds the light to them or takes it away instead. */
  lightsTouchEvent(light: Light, event: CircuitEvent): void {
    const { dgnSvc, favoritesSvc, lightSvc } = this.services
    if (!lightSvc.favoritesMode) {
      dgnSvc.configCan(light, event)
      return
    }
    if (event === 'press') this.#toggleFavorite(light)
    favoritesSvc.favoriteLightLeft = favoritesSvc.MAX_LIGHT_FAV - favoritesSvc.countFavorites('lights')
  }

  #toggleFavorite(light: Light): void {
    const { favoritesSvc } = this.services
    const isFull = favoritesSvc.countFavorites('lights') >= favoritesSvc.MAX_LIGHT_FAV
    if (favoritesSvc.isFavorited('lights', light.refName)) favoritesSvc.removeFavorite('lights', light)
    else if (isFull) favoritesSvc.favoriteUpdateMessage('Max lights favorited')
    else favoritesSvc.addFavorite('lights', light)
  }

  // Rooms and masters

  /** Whether the light screen goes by rooms, each with a master of its own. */
  getRooms(): boolean {
    const { lightSvc } = this.services
    const rooms = Object.keys(lightSvc.lightMasterGroups.room).filter(room => room !== 'rgb')
    return rooms.length > 1 || (lightSvc.rgbLights !== null && this.#showsRgb)
  }

  getLightButton(room: string): RoomRecord | undefined {
    return this.services.lightSvc.lightButtons?.find(({ name, refName }) => name === room || refName === room)
  }

  // RGB zones

  /** The screen of the coach's RGB zones, if the light screen leads to one. */
  get rgbScreen(): 'rgb' | 'p8rgbv1' | undefined {
    const { lightSvc } = this.services
    if (lightSvc.showP8RGBTab()) return 'p8rgbv1'
    return lightSvc.showRGBTab() && this.#showsRgb ? 'rgb' : undefined
  }

  /** An option of the coach can hide all of its RGB zones. */
  get #showsRgb(): boolean {
    return this.services.RootState.circuits.redGreenBlueOption?.hide !== true
  }

  /** The zones to choose from, each by its key with its name less the " RGB"; none where there is no choice. */
  getRgbZones(): [key: string, name: string][] {
    const { lightSvc } = this.services
    if (!this.getRooms() || lightSvc.numRGBStrips < 2 || !this.#showsRgb) return []
    const zones = Object.entries(lightSvc.rgbZones()).filter(([, zone]) => lightSvc.checkRGBOpt(zone))
    return zones.map(([key, { name = key }]) => [key, name.split(' RGB')[0]])
  }

  /** The class that tells the state of a strip. One that is not locked can be switched while its zone is off. */
  stripPowerStatus(refName: string, zone: RgbZone, locked: boolean, showRunning: boolean): string {
    const isLit = this.services.lightSvc.rgbStatus[refName]?.state === true
    if (locked) return 'greyBttn'
    if (!zone.state && !zone.altState && !showRunning) return isLit && zone.unlockedOn ? 'activeBttn' : 'greenBttn'
    return isLit ? 'activeBttn' : ''
  }

  /** A tap switches a strip on while it is locked, and off while it is not. A lit one can be dimmed. */
  rgbStripDimmable(strip: RgbStrip, locked: boolean, event: Exclude<CircuitEvent, 'press'>): void {
    const { dgnSvc } = this.services
    const { state, on, off, hold, holdRelease } = strip
    if (event === 'pressRelease' && (state ? off : on)) {
      dgnSvc.canHandler(locked ? on : off)
      strip.state = locked
    } else if (event === 'pressRelease') {
      console.warn(`There is a issue turning ${state ? 'off' : 'on'} the strip`)
    } else if (!state) {
      console.warn('There is a strip power issue')
    } else if (hold || holdRelease) {
      dgnSvc.touchCan(strip, event)
    } else {
      console.warn('There is a issue turning on the strip')
    }
  }
}

addOperations(LightControl, operations)
