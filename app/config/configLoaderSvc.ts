import { Service } from '../core/Service'

/** Gets the configuration document of the coach, keeps it in step with the module and applies it. */
export class ConfigLoaderSvc extends Service {
  downloading = false
  downloadingFailure = false
  writingConfig = false
  writeLocked = false
}
