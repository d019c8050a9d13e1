import type { ConfigFinding } from './CoachConfig'
import type { ConfigLoaderSvc } from './configLoaderSvc'

/** The ground of the gravest findings. */
const GRAVE = 'rgba(255,4,0,0.8)'

/** What the loader adds to the findings about the configuration. */
export const findings = {
  /** Says why a document was not taken, or which part of one was not applied. The coach stays as it is. */
  reportUnusable(this: ConfigLoaderSvc, type: string, reason: unknown): void {
    console.error(`${type}:`, reason)
    this.services.SocketSvc.compiledErrors.push({
      severity: GRAVE,
      object: messageOf(reason),
      type,
      error: 'The configuration cannot be used',
      score: 80,
    })
  },

  /** Does one part of the work, which must not keep the others from being done. */
  attempt(this: ConfigLoaderSvc, part: string, action: () => void): void {
    try {
      action()
    } catch (error) {
      this.reportUnusable(part, error)
    }
  },

  /** What leaves nothing else to say about the configuration. */
  reportOnly(this: ConfigLoaderSvc, finding: Omit<ConfigFinding, 'severity'>): void {
    const { compiledErrors } = this.services.SocketSvc
    compiledErrors.splice(0, compiledErrors.length, { severity: GRAVE, ...finding })
  },
}

/** Some fail with an error, the links with its bare text. */
export function messageOf(reason: unknown): string {
  return reason instanceof Error ? reason.message : String(reason)
}
