import { touch } from '../../app/core/gestures'

interface Field {
  label: string
  /** Stands in the field as long as that is empty; the label unless given. */
  placeholder?: string
  value: string | undefined
  change: (text: string) => void
  /** What the key says and does. */
  verb: string
  take: () => void
  /** Nobody can read along. */
  secret?: boolean
  inputMode?: 'numeric'
}

/** Something to type, and the key that takes it, as Enter does: `<KeyedField label="DGN filter" ... verb="Filter" take={...} />` */
export function KeyedField({ label, placeholder = label, value, change, verb, take, secret, inputMode }: Field) {
  const field = {
    inputMode,
    autocomplete: 'off',
    'aria-label': label,
    placeholder,
    value,
    onInput: (event: { currentTarget: HTMLInputElement }) => change(event.currentTarget.value),
  }
  return (
    <form class="entry">
      {secret ? <input type="password" {...field} /> : <input {...field} />}
      <button class="bttn" {...touch(take)}>
        {verb}
      </button>
    </form>
  )
}
