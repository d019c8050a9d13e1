import { Service } from '../../core/Service'

/** The audio-video zones. So far it keeps only which one is current. */
export class AvQvSvc extends Service {
  zones: string[] = []
  currentZone = ''
}
