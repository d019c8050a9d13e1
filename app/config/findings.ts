import { messageOf } from '../../common/errors'
import type { ConfigFinding } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'

/** The background colour of a finding on the screen, by its weight. */
export const severities = {
  slight: 'rgba(65,150,57,0.3)',
  usual: 'rgba(242,255,0,0.1)',
  serious: 'rgba(255,4,0,0.1)',
  grave: 'rgba(255,4,0,0.8)',
}

/** What the loader adds to the findings about the configuration. */
export const findings = {
  /** Says why a document was not taken, or which part of one was not applied. The coach stays as it is. */
  reportUnusable(this: ConfigLoaderSvc, type: string, reason: unknown): void {
    console.error(`${type}: ${messageOf(reason)}`)
    this.services.SocketSvc.compiledErrors.push({
      severity: severities.grave,
      object: messageOf(reason),
      type,
      error: 'The configuration cannot be used',
      score: 80,
    })
  },

  /** Runs one part of the work. If it fails, that is reported and the other parts go on. */
  attempt(this: ConfigLoaderSvc, part: string, action: () => void): void {
    try {
      action()
    } catch (error) {
      this.reportUnusable(part, error)
    }
  },

  /** Says what is wrong with one circuit. */
  reportCircuit(
    this: ConfigLoaderSvc,
    object: unknown,
    type: string | undefined,
    error: string,
    score: number,
    severity = severities.usual,
  ): void {
    this.services.SocketSvc.compiledErrors.push({ severity, object, type, error, score })
  },

  /** Puts one finding in the place of all others. */
  reportOnly(this: ConfigLoaderSvc, finding: Omit<ConfigFinding, 'severity'>): void {
    const { compiledErrors } = this.services.SocketSvc
    compiledErrors.splice(0, compiledErrors.length, { severity: severities.grave, ...finding })
  },
}
