import type { P8RGBV1 } from '../../../classes/Lighting/P8RGBV1'
import type { P8RGBV2 } from '../../../classes/Lighting/P8RGBV2'
import type { Circuit, ConfigRecord } from '../../../common/circuit'
import { registry } from '../../../common/records'
import type { RoomRecord } from '../../config/CoachConfig'
import { addOperations, type Joined, serviceWith } from '../../core/Service'
import { actionItems } from './actionItems'
import type {
  CustomLightMaster,
  Light,
  LightDimmer,
  LightMasterGroups,
  MasterAdditions,
  ModuleRgbSet,
  RgbZone,
  RoomExclusions,
} from './Light'
import { lightCommands } from './lightCommands'
import { lightMasters } from './lightMasters'
import { lightRooms } from './lightRooms'
import { lightStatus } from './lightStatus'
import { moduleRgb } from './moduleRgb'
import { rgbZones } from './rgbZones'

const operations = [actionItems, lightCommands, lightMasters, lightRooms, lightStatus, moduleRgb, rgbZones] as const
export interface LightSvc extends Joined<typeof operations> {}

class CoachState {
  /** By refName. Each is the same object as in `circuits` of `RootState`. */
  lights: Record<string, Light> = registry()
  /** The circuit numbers of the white and the coloured lights. */
  lightCircuits: number[] = []

  // Rooms
  /** The rooms of the configuration; undefined before one is loaded. */
  lightButtons: RoomRecord[] | undefined
  /** The rooms that have a light to show. */
  activeLightButtons: RoomRecord[] = []

  // Masters
  lightMasterGroups: LightMasterGroups = { room: registry(), location: registry(), other: {} }
  /** What they switch beside their lights, or leave alone. */
  lightMasterAdditions: MasterAdditions | undefined
  roomMasterAdditions: Record<string, MasterAdditions> | undefined
  roomMasterExclusions: Record<string, RoomExclusions> | undefined
  customLightMaster: CustomLightMaster | undefined

  /** A row of brightness levels for the home screen; an empty record without one. */
  lightDimmer: Partial<LightDimmer> = {}

  // Colours
  /** The RGB zones: those of the coach, or those on the first version of the module's own controller. */
  rgbLights: Record<string, RgbZone> | ModuleRgbSet<P8RGBV1> | null = null
  /** The RGB zones on the second version of that controller. */
  rgbLightsV2: ModuleRgbSet<P8RGBV2> | undefined
  currentRgbZone = 'zone1'
  /** How many zones are shown. */
  numRGBStrips = 0
  /** Whether any zone can be switched as a whole, and whether any has a colour show. */
  hasPowerButton = true
  rgbHasShowButton = false
  /** Zone to its colour shows and other modes by refName. */
  rgbModes: Record<string, Record<string, Circuit>> = registry()
  /** The lights in rooms named for their colours, once they have reported. */
  rgbStatus: Record<string, Light> = {}

  /** The pictures that a configuration has for dimmable and for other lights. The pages have their own. */
  pictures: ConfigRecord | undefined
}

/** The coach's lights: which there are, what they report and how they are switched. */
export class LightSvc extends serviceWith(CoachState) {
  /** The owner is choosing favourites: a touch on a light adds it or takes it away, and doesn't switch it. */
  favoritesMode = false

  /** The name of the room on view. */
  currentLightZone = ''

  get hasDimmer(): boolean {
    return this.lightDimmer.refName !== undefined
  }

  get dimLevels(): string[] {
    return Object.keys(this.lightDimmer.dimmerOptions ?? {})
  }

  lightPageOptions(pictures: ConfigRecord | undefined): void {
    this.pictures = pictures
  }

  toggleFavoritesMode(): void {
    this.favoritesMode = !this.favoritesMode
  }

  setFavoritesMode(on: boolean): void {
    this.favoritesMode = on
  }
}

addOperations(LightSvc, operations)
