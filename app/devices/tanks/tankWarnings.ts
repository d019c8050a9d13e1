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

/** Tells the owner of a tank that is full or runs dry, and takes it back afterwards. */
export function warnOfLevel({ messageCenterSvc }: Services, tank: string, percent: number): void {
  const { raiseError, releaseError } = messageCenterSvc
  const used = isStock.test(tank) ? 100 - percent : percent
  const set = (isSo: boolean, name: string) => (isSo ? raiseError : releaseError)('tanks', `${tank}${name}`)
  set(used >= WARNING, 'Warning')
  set(used >= CAUTION && used < WARNING, 'Caution')
}
