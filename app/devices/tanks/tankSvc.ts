import { Service } from '../../core/Service'

/** The tanks. So far it keeps only the kind of their sensors. */
export class TankSvc extends Service {
  tankSensor: 'pads' | 'seelevel' | 'sondrel' = 'pads'
}
