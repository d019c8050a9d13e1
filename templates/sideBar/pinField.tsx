import { useLayoutEffect } from 'preact/hooks'
import { useServices } from '../useServices'

interface Field {
  /** Where the side bar keeps what is typed. */
  field: 'blePin' | 'bleRePin'
  label: string
  placeholder: string
}

/** A field for a PIN, which opens the numeric keypad. */
export function PinField({ field, label, placeholder }: Field) {
  const { sideBarCtrl } = useServices()
  const forget = () => {
    sideBarCtrl[field] = ''
  }
  // A PIN that was typed but not used goes with its field.
  useLayoutEffect(() => forget, [])
  return (
    <input
      class="pin"
      inputMode="numeric"
      autocomplete="off"
      aria-label={label}
      placeholder={placeholder}
      value={sideBarCtrl[field]}
      onInput={event => {
        sideBarCtrl[field] = event.currentTarget.value
      }}
    />
  )
}
