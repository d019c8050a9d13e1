/**
 * Navigates to a tel: address, which the system hands to its phone app.
 */
export function dial(number: string): void {
  location.href = `tel:${number}`
}
