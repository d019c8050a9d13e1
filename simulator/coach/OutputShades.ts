import type { Coach } from './Coach'
import type { Family } from './Family'

/** Shades whose motors hang on outputs of the main controller, which tell what goes on. All are up at first. */
export class OutputShades implements Family {
  readonly address = 0x81

  constructor(coach: Coach) {
    for (const { refName, name, type } of coach.circuits('dcDim')) {
      if (type !== 'shadeIndicator' || !refName.endsWith('Up')) continue
      coach.motors.add(name.replace(' up', ''), [refName, refName.replace('Up', 'Down')], { position: 100 })
    }
  }
}
