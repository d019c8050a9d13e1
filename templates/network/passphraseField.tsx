import { touch } from '../../app/core/gestures'
import type { WifiNetwork } from '../../classes/ReadAndWrite/WifiApiMixin'

interface Field {
  network: WifiNetwork
  /** What the key beside the field says and does. */
  verb: string
  take: () => void
}

/** The passphrase of a network, which nobody can read along. */
export function PassphraseField({ network, verb, take }: Field) {
  return (
    <>
      <div class="row">
        SSID:
        <span>{network.ssid}</span>
      </div>
      <form class="entry">
        <input
          type="password"
          autocomplete="off"
          aria-label="Security Key"
          placeholder="Security Key"
          value={network.passphrase}
          onInput={event => {
            network.passphrase = event.currentTarget.value
          }}
        />
        <button class="bttn activeBttn" {...touch(take)}>
          {verb}
        </button>
      </form>
    </>
  )
}
