import type { ConfigRecord } from '../../common/circuit'

/** A heater that has no page: only what the configuration says of it is known. */
export class Alde {
  constructor(readonly zoneInfo: ConfigRecord) {}
}
