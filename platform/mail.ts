/*
 * Opens the mail app through a mailto: address. Empty fields are left out: with a subject alone,
 * the query is just `subject=...`.
 */
import type { Mail } from './Platform'

export async function composeMail({ to, cc, subject, body }: Mail): Promise<void> {
  const fields = Object.entries({ cc: cc.join(','), subject, body }).filter(([, value]) => value)
  const query = fields.map(([name, value]) => `${name}=${encodeURIComponent(value)}`).join('&')
  location.href = `mailto:${to.map(encodeURIComponent).join(',')}?${query}`
}
