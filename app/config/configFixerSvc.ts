import type { Circuit } from '../../common/circuit'
import { Service } from '../core/Service'

const rooms = ['interior', 'exterior', 'front', 'mid', 'system', 'rear', 'bay', 'zone1', 'zone2', 'climate']

/** Completes what older configurations leave out. */
export class ConfigFixerSvc extends Service {
  /** The type of a circuit that has none: climate indicators are known by their names. */
  determineType({ refName }: Partial<Circuit>): 'hvacIndicator' | 'error' {
    if (refName === undefined) {
      console.error('Cannot determine the type if there is no refName')
      return 'error'
    }
    const name = refName.toLowerCase()
    const has = (word: string) => name.includes(word)
    const isZoneFan = has('fan') && !has('bath') && !has('kitchen') && rooms.some(has)
    return isZoneFan || has('ahstatus') || has('hp') || has('ac') ? 'hvacIndicator' : 'error'
  }
}
