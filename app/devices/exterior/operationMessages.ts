import { messageOf } from '../../../common/errors'
import { isRecord } from '../../../common/records'
import { ownFile } from '../../config/downloads'
import type { ExteriorSvc } from './exteriorSvc'
import type { WarningMessageEntry } from './interlocks'

/** The kinds of machinery. Each has an interlock in the configuration. */
export const machineryKinds = ['slide', 'machine', 'awning', 'lift'] as const
export type MachineryKind = (typeof machineryKinds)[number]

/** What the owner is told of machinery, in general and by the maker of the coach. */
export const operationMessages = {
  /** Chooses the texts for the coach and its configuration, once the file that has them is there. */
  async messageManager(this: ExteriorSvc): Promise<void> {
    try {
      this.messages ??= await ownFile(this.services, 'exteriorOperationMessages.json')
    } catch (error) {
      console.error('Download Error.', messageOf(error))
      return
    }
    const { RootState, shadeSvc } = this.services
    const { manufacturer } = RootState.coach
    if (this.userMessageSelection !== 'disable') {
      const selection = this.userMessageSelection ?? ''
      this.userWarningMessage = this.usersMessage(selection, manufacturer, 'local', this.customPopupWarning)
      if (RootState.moduleType === 'vardane') {
        this.remoteOperatorWarningMessage = this.usersMessage(selection, manufacturer, 'remote')
      }
    }
    for (const kind of machineryKinds) {
      const entry = this[`${kind}Obj`]
      if (entry) this[`${kind}Message`] = this.interlockText(entry, kind)
    }
    if (shadeSvc.shadeObj) shadeSvc.shadeMessage = this.interlockText(shadeSvc.shadeObj, 'shade')
    RootState.apply()
  },

  /** The warning that an operator confirms before he gets to the machinery. */
  usersMessage(
    this: ExteriorSvc,
    selection: string,
    manufacturer: string | undefined,
    link: 'local' | 'remote',
    custom?: string,
  ): string {
    const section = link === 'remote' ? 'remoteUserWarning' : 'userWarning'
    const maker = manufacturer?.toLowerCase() ?? ''
    return (
      textAt(this, maker, section, selection) ??
      textAt(this, maker, section, `${maker}GenericWarning`) ??
      (link === 'local' && custom ? custom : undefined) ??
      textAt(this, section, 'genericWarning') ??
      ''
    )
  },

  /** The line of an interlock. Its text may stand among those of another kind, as its type says then. */
  interlockText(this: ExteriorSvc, { message, type }: WarningMessageEntry, kind: string): string {
    const { manufacturer } = this.services.RootState.coach
    return this.operationMessage(message, manufacturer, type) || this.operationMessage(message, manufacturer, kind)
  },

  /** The line that says what machinery of a kind waits for. */
  operationMessage(this: ExteriorSvc, key: unknown, manufacturer: string | undefined, kind: unknown): string {
    return (
      textAt(this, manufacturer?.toLowerCase(), kind, key) ??
      textAt(this, kind, key) ??
      textAt(this, kind, 'genericMessage') ??
      ''
    )
  },

  /** What the maker says of a slide or machine that is locked, if anything. */
  getSlideObj(this: ExteriorSvc, manufacturer: string | undefined, section: string, key: string): string | undefined {
    return textAt(this, manufacturer?.toLowerCase(), section, key)
  },

  getMachineObj(this: ExteriorSvc, manufacturer: string | undefined, section: string, key: string): string | undefined {
    return this.getSlideObj(manufacturer, section, key)
  },
}

function textAt({ messages }: ExteriorSvc, ...path: unknown[]): string | undefined {
  let found = messages
  for (const name of path) {
    if (!isRecord(found) || !Object.hasOwn(found, String(name))) return undefined
    found = found[String(name)]
  }
  return typeof found === 'string' && found ? found : undefined
}
