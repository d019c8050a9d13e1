import { Service } from '../../core/Service'

/** Everything electrical. So far it keeps only the flags that the navigation reads. */
export class PowerSvc extends Service {
  /** The generator start confirmation is open. */
  genStartRequested = false
  /** The warning that an action needs the local link is open. */
  remoteConfirm = false
}
