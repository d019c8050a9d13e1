import type { CanData } from '../../../common/can'
import { fieldOf } from '../../../common/records'
import { without } from '../../config/refNames'
import type { Services } from '../../services'
import type { BackendSvc } from '../backendSvc'
import { entryOf } from '../fields'
import type { SystemOption } from './SystemOption'

/** Gives vent fans the attributes that the coach's option says, or the direction in which they blow. */
export function equipFans({ RootState, ventFanSvc }: Services, option: SystemOption): void {
  const { state, subType = '', fansOptOn, fansOptOff, systems = [] } = option
  if (/^fanattributepresenceopt$/i.test(subType)) {
    for (const [name, attributes] of Object.entries((state ? fansOptOn : fansOptOff) ?? {})) {
      const fan = entryOf(ventFanSvc.fans, name)
      if (fan) fan.attribute = { ...fan.attribute, ...attributes }
    }
  }
  if (/^fanintakeexhauststateopt$/i.test(subType)) {
    for (const fan of systems) {
      const { [`${fan}Intake`]: intake, [`${fan}Exhaust`]: exhaust } = RootState.circuits
      if (intake) intake.state = state === true
      if (exhaust) exhaust.state = state !== true
    }
  }
}

export const fanLids = {
  /** The lid of a vent fan: 0 is closed, 1 is open, 255 for a fan that cannot tell. */
  fanStatusCV(this: BackendSvc, name: string, [, , value]: CanData): void {
    const { RootState, choices } = this.services
    const { circuits } = RootState
    const variable = circuits[name]
    if (!variable || fieldOf(variable, 'attribute') !== 'Lid') return
    variable.state = value
    const fan = without(name, 'Lid', 'Status')
    const { [`${fan}Up`]: open, [`${fan}Down`]: closed } = circuits
    if (open) choices.report(open, { state: value === 1 })
    if (closed) choices.report(closed, { state: value === 0 })
  },
}
