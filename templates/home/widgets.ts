/*
 * Maps the name of each home screen widget to its title, its component and, where needed, its own
 * test for being shown. Home looks entries up by name, so their order here has no effect on the
 * page. A name without an entry here is not drawn.
 */
import type { FunctionComponent } from 'preact'
import type { Services } from '../../app/services'
import type { HomeWidget } from '../../app/state/backendSvc'
import { ClimateWidget } from '../climate/climateWidget'
import { DoorLockWidget } from '../doorLocks/doorLocks'
import { LightWidget } from '../lights/lightWidget'
import { hasGoPower } from '../power/deviceRows'
import { GoPowerWidget } from '../power/goPower'
import { PowerWidget } from '../power/powerWidget'
import { SolarWidget } from '../power/solarCharger'
import { SeatingWidget } from '../seating/seatingWidget'
import { ShadeWidget } from '../shades/shadeWidget'
import { ActionModes } from './actionModes'
import { TanksWidget } from './tanksWidget'
import { Utilities } from './utilities'

interface Widget {
  /** By which its keys are told from others while the home screen is arranged. */
  title: string
  /**
   * The component itself, not an element, so that Home can create it inside its fault guard.
   */
  Body: FunctionComponent
  /** When it is shown, where that is not simply while the coach has what it is about. */
  isShown?(services: Services): unknown
}

/** The widgets of the home screen. */
export const homeWidgets = new Map<HomeWidget, Widget>([
  ['lightingDiv', { title: 'Lights', Body: LightWidget }],
  [
    'seatingDiv',
    {
      title: 'Seating',
      Body: SeatingWidget,
      // Having the seats is not enough: over a remote connection the widget is left out.
      isShown: ({ SocketSvc, backendSvc }) => backendSvc.views.seating && SocketSvc.activeSocket() !== 'remote',
    },
  ],
  ['shadeDiv', { title: 'Shades', Body: ShadeWidget }],
  ['homeUtilDiv', { title: 'Utilities', Body: Utilities }],
  ['locksDiv', { title: 'Door Locks', Body: DoorLockWidget }],
  ['actionDiv', { title: 'Action Modes', Body: ActionModes }],
  ['hvacDiv', { title: 'Climate', Body: ClimateWidget }],
  ['powerDiv', { title: 'Power', Body: PowerWidget, isShown: ({ HomeCtrl }) => HomeCtrl.showPowerOnHome() }],
  ['goPowerDiv', { title: 'Go Power!', Body: GoPowerWidget, isShown: hasGoPower }],
  ['solarChargerDiv', { title: 'Solar Charger', Body: SolarWidget }],
  [
    'tanksDiv',
    {
      title: 'Tanks',
      Body: TanksWidget,
      // Either one is enough, and TanksWidget relies on that: without tanks it draws only the
      // AquaGo entry.
      isShown: ({ aquaGoCtrl, tankSvc }) => tankSvc.tanksExist || aquaGoCtrl.isThere,
    },
  ],
])
