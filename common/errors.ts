/** Some operations fail with an error, the links with its bare text. */
export function messageOf(reason: unknown): string {
  return reason instanceof Error ? reason.message : String(reason)
}
