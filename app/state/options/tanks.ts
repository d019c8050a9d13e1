import { without } from '../../config/refNames'
import type { Services } from '../../services'
import { entryOf } from '../fields'
import type { Report } from '../variables'
import { type SystemOption, systemsOf } from './SystemOption'

/** By the value of the option. */
const sensors = ['pads', 'seelevel', 'sondrel', 'seelevel'] as const

export function chooseTankSensor({ tankSvc }: Services, _: SystemOption, { data }: Report): void {
  tankSvc.tankSensor = sensors[data[2]] ?? tankSvc.tankSensor
}

/** At one value of the option a tank serves for something else, perhaps in place of another. */
export function renameTank({ tankSvc }: Services, option: SystemOption, { data }: Report): void {
  const { canState, target = '', targetDisplayName, setHide } = option
  if (canState !== data[2]) return
  const renamed = entryOf(tankSvc.tanks, target)
  const replaced = entryOf(tankSvc.tanks, without(systemsOf(option)[0], 'Tank'))
  if (renamed) renamed.title = targetDisplayName ?? ''
  if (replaced && setHide) replaced.present = false
}

/** Shows the levels that an option gives the tanks; once, until another such option is on. */
export function showCustomLevels({ backendSvc, tankSvc }: Services, { refName }: SystemOption, { data }: Report): void {
  const name = refName.toLowerCase()
  if (data[2] === 0 || backendSvc.lastTankVal === name) return
  backendSvc.lastTankVal = name
  tankSvc.displayCustomTankLevel()
}

/** Shows the heater or the pump of the tanks, or a tank. */
export function showTank({ RootState, tankSvc }: Services, system: string, { data, hide }: Report): void {
  const { tankPump } = RootState.circuits
  const name = system.toLowerCase()
  if (name.includes('tankheater')) {
    RootState.hasTankHeater = data[2]
  } else if (name.includes('tankpump')) {
    if (tankPump) tankPump.hide = data[2] === 0
  } else {
    const [, tank] = Object.entries(tankSvc.tanks).find(([key]) => key.toLowerCase() === without(name, 'tank')) ?? []
    // The other way round than elsewhere: a tank is there while its option is off.
    if (tank) tank.present = hide
    else console.warn('Tank system not found')
  }
}
