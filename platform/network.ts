/*
 * Returns one object whose `online` follows the network: the browser's word at first, then the
 * plugin's. Keep the object, since a copied `online` goes stale.
 */
import { Network } from '@capacitor/network'

export function watchNetwork(): { readonly online: boolean } {
  const network = { online: navigator.onLine }
  const update = ({ connected }: { connected: boolean }) => {
    network.online = connected
  }
  Network.getStatus().then(update)
  Network.addListener('networkStatusChange', update)
  return network
}
