import type { StyleRule } from '../../platform/Platform'
import type { Services } from '../services'
import { serviceWith } from './Service'

/** Rules under names of their own. */
type RuleSet = Record<string, StyleRule>

/** A rule set that can be chosen by name. */
interface ColorTheme {
  /** The name of the theme on its page. */
  name: string
  /** The theme page marks it as the chosen one. */
  state: boolean
  /** The theme page doesn't offer it; a configuration may still ask for it. */
  exclude?: boolean
  [rule: string]: StyleRule | string | boolean | undefined
}

/** What a configuration may bring: the key of a theme, or rules of its own. */
export type Style = string | RuleSet | ColorTheme

class CoachState {
  /** The style of the configuration that was received last. */
  styles: Style | undefined = {}
  /** The style of the configuration in force. */
  defaultStyle: Style = {}
}

/** The colour themes, which restyle the panel through its class names. */
export class ColorSvc extends serviceWith(CoachState) {
  /** The themes by key, in the order of their page; none until the file has been read. */
  themes: Record<string, ColorTheme> | undefined
  /** The theme page has some controls that show the current colours, and whether each looks switched on. */
  fakeLight = false
  fakeHVAC = false
  fakeTankHeater = false

  #loading = true
  readonly #retry = this.services.timers.create()

  constructor(services: Services) {
    super(services)
    this.#load()
  }

  /** Shows the theme that the owner has chosen, else the style given, else that of the configuration in force. */
  processCSS(style?: Style): void {
    if (!this.themes) {
      if (this.#loading) this.#retry.after(250, () => this.processCSS(style))
      return
    }
    const chosen = this.#theme(this.services.platform.storage.get('selectedTheme'))
    if (chosen || style) {
      this.#show(chosen ?? style)
    } else if (Object.keys(this.styles ?? {}).length === 0) {
      this.styles = this.defaultStyle
      this.#show(this.styles)
    }
  }

  /** What the next document brings, or else the owner's choice, is shown right after. */
  override forgetCoach(): void {
    super.forgetCoach()
    this.services.platform.page.endStyles()
  }

  /** Takes the owner's choice, which wins over every configuration until it is reset. */
  selectNewColor(key: string): void {
    this.services.platform.storage.set('selectedTheme', key)
    this.#show(key)
    this.#mark(key)
  }

  /** Gives up the owner's choice, which takes a restart, or else shows again what there was. */
  async reset(): Promise<void> {
    const { storage, dialogs, page } = this.services.platform
    const question = 'Resetting all color changes may require an app restart, do you wish to restart now?'
    if (await dialogs.confirm(question)) {
      storage.remove('selectedTheme')
      page.restart()
    } else {
      this.processCSS(this.defaultStyle)
    }
  }

  async #load(): Promise<void> {
    const { platform } = this.services
    try {
      this.themes = (await platform.dataFile('themes.json')) as Record<string, ColorTheme>
      console.log('themes file loading')
    } catch {
      console.error('Download Error.')
    }
    this.#loading = false
    const chosen = platform.storage.get('selectedTheme')
    if (this.themes && chosen && !this.#theme(chosen)) console.warn(`There is no theme ${chosen}`)
    this.#mark(chosen)
  }

  #mark(chosen: string | null): void {
    for (const [key, theme] of Object.entries(this.themes ?? {})) theme.state = key === chosen
  }

  #theme(key: string | null): ColorTheme | undefined {
    return key !== null && this.themes && Object.hasOwn(this.themes, key) ? this.themes[key] : undefined
  }

  #show(style: Style | undefined): void {
    const rules = typeof style === 'string' ? this.#theme(style) : style
    if (rules) this.services.platform.page.restyle(Object.values(rules).filter(isRule))
  }
}

/** Told from a theme's other members; a configuration may hold anything. */
function isRule(member: unknown): member is StyleRule {
  if (typeof member !== 'object' || member === null || !('name' in member)) return false
  return Object.values(member).every(value => typeof value === 'string')
}
