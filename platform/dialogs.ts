import { Dialog } from '@capacitor/dialog'
import type { Dialogs } from './Platform'

export const dialogs: Dialogs = {
  alert: text => Dialog.alert({ message: text }),
  confirm: async text => (await Dialog.confirm({ message: text })).value,
}
