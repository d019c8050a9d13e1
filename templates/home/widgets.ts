import type { FunctionComponent } from 'preact'
import type { Services } from '../../app/services'
import type { HomeWidget } from '../../app/state/backendSvc'
import { ClimateWidget } from '../climate/climateWidget'
import { AquaGoEntry } from '../heaters/heaterEntry'
import { LightWidget } from '../lights/lightWidget'
import { SeatingWidget } from '../seating/seatingWidget'
import { ShadeWidget } from '../shades/shadeWidget'
import { ActionModes } from './actionModes'
import { Utilities } from './utilities'

interface Widget {
  Body: FunctionComponent
  /** What must hold now, for a widget that the coach has and the owner has chosen. */
  isShown(services: Services): unknown
}

/** The widgets of the home screen. */
export const homeWidgets = new Map<HomeWidget, Widget>([
  ['lightingDiv', { Body: LightWidget, isShown: ({ backendSvc }) => backendSvc.views.lights }],
  [
    'seatingDiv',
    {
      Body: SeatingWidget,
      isShown: ({ SocketSvc, backendSvc }) => backendSvc.views.seating && SocketSvc.activeSocket() !== 'remote',
    },
  ],
  [
    'shadeDiv',
    {
      Body: ShadeWidget,
      isShown: ({ backendSvc, shadeSvc: { shades } }) =>
        backendSvc.views.shades && shades.shadeMaster && !shades.shadeMaster.hide,
    },
  ],
  ['homeUtilDiv', { Body: Utilities, isShown: ({ dgnSvc }) => dgnSvc.systems.homeScreenUtilities }],
  ['actionDiv', { Body: ActionModes, isShown: ({ backendSvc }) => backendSvc.actionItems }],
  [
    'hvacDiv',
    { Body: ClimateWidget, isShown: ({ backendSvc, hvacSvc }) => backendSvc.views.hvac || hvacSvc.homeTempOn },
  ],
  ['tanksDiv', { Body: AquaGoEntry, isShown: ({ aquaGoCtrl }) => aquaGoCtrl.isThere }],
])
