import type { PowerSvc } from './powerSvc'

/** Loads that have a place of their own on the page of the energy management. */
const emsStatuses = new Set([
  'electricStatus',
  'waterHtrElectricStatus',
  'dryerStatus',
  'dishStatus',
  'frontFHStatus',
  'rearFHStatus',
  'rearACStatus',
  'rearHPStatus',
  'midACStatus',
  'midHPStatus',
  'frontACStatus',
  'frontHPStatus',
  'blockHeaterStatus',
  'frontAquaHot',
  'rearAquaHot',
])

/** What the variables of the coach say of its power. */
export const powerOptions = {
  /** Whether a load goes into the list of the energy management. */
  getEmsStatuses(this: PowerSvc, { refName }: { refName: string }): boolean {
    return !emsStatuses.has(refName)
  },
}
