import { messageOf } from '../../../common/errors'
import { isRecord } from '../../../common/records'
import { ownFile } from '../../config/downloads'
import type { ExteriorSvc } from './exteriorSvc'

/** The kinds of machinery whose interlock is in the configuration. */
export type MachineryKind = 'slide' | 'machine' | 'awning' | 'lift'

const kinds: MachineryKind[] = ['slide', 'machine', 'awning', 'lift']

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
    for (const kind of kinds) {
      const entry = this[`${kind}Obj`]
      if (entry?.type) this[`${kind}Message`] = this.operationMessage(entry.message, manufacturer, entry.type)
    }
    const { message, type } = shadeSvc.shadeObj ?? {}
    if (type) shadeSvc.shadeMessage = this.operationMessage(message, manufacturer, type)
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
