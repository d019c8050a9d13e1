import { Dialog } from '@capacitor/dialog'
import type { Dialogs } from './Platform'

let last: Promise<unknown> = Promise.resolve()

/** Waits until the dialog before has been answered: an iPhone never shows one that is asked for while another is open. */
function next<Answer>(show: () => Promise<Answer>): Promise<Answer> {
  const answer = last.then(show)
  last = answer.catch(() => {})
  return answer
}

export const dialogs: Dialogs = {
  alert: text => next(() => Dialog.alert({ message: text })),
  confirm: async text => (await next(() => Dialog.confirm({ message: text }))).value,
}
