import { Service } from '../../core/Service'

/** Slides, awnings, lifts and other machinery. So far it keeps only which of their pages is on view. */
export class ExteriorSvc extends Service {
  hasSlides = false
  hasAwnings = false
  hasLifts = false
  /** "slide", "awning", "machine" ... */
  exteriorPage = 'slide'
  enhancedSlideSafetyPage: string | false = false
  acknowledgementPending = true
}
