import type { Tank } from '../../../classes/Tanks/Tank'
import type { Services } from '../../services'

/** From how many percent on the owner is told. */
const CAUTION = 75
const WARNING = 90

/** Tanks that run dry; the others fill up. */
const isStock = /^(fresh|lpg)/

/** The coach has these tanks: gives the message center what there is to say of them. */
export function addTankWarnings({ messageCenterSvc }: Services, tanks: string[]): void {
  messageCenterSvc.addNotificationGroup('tanks', { groupTitle: 'Tanks' })
  for (const name of tanks.flatMap(tank => [`${tank}Warning`, `${tank}Caution`])) {
    messageCenterSvc.addNotificationFromDefault('tanks', name, 'tanks', name)
  }
}

/**
 * Tells the owner of a tank that is full or runs dry, and takes it back afterwards. A coach may report tanks that it doesn't
 * have.
 */
export function warnOfLevel({ messageCenterSvc, tankSvc }: Services, tank: Tank): void {
  const { key, value } = tank
  const { raiseError, releaseError } = messageCenterSvc
  const isThere = tankSvc.isThere(tank)
  const used = isStock.test(key) ? 100 - value : value
  const set = (isSo: boolean, name: string) => (isThere && isSo ? raiseError : releaseError)('tanks', `${key}${name}`)
  set(used >= WARNING, 'Warning')
  set(used >= CAUTION && used < WARNING, 'Caution')
}
