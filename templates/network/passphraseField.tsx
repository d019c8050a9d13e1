import type { WifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'
import { KeyedField } from '../parts/keyedField'

interface Field {
  network: WifiNetwork
  /** What the key beside the field says and does. */
  verb: string
  take: () => void
}

/** The passphrase of a network, which nobody can read along. */
export function PassphraseField({ network, ...key }: Field) {
  const change = (passphrase: string) => {
    network.passphrase = passphrase
  }
  return (
    <>
      <div class="row">
        SSID:
        <span>{network.ssid}</span>
      </div>
      <KeyedField label="Security Key" secret value={network.passphrase} change={change} {...key} />
    </>
  )
}
