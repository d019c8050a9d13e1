export function openSite(address: string): void {
  window.open(address, '_blank', 'noopener')
}
