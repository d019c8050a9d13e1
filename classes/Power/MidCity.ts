/*
 * A chassis bridge with fixed names, which passes its settings on.
 */
import { ChassisBridge } from './ChassisBridge'
import type { ChassisBridgeSettings } from './Power'

export class MidCity extends ChassisBridge {
  constructor(options?: ChassisBridgeSettings) {
    super('Mid City', options, 'Mid City PSM JR')
  }
}
