import type { StyleRule } from './Platform'

const properties = ['color', 'text-shadow', 'background-color', 'background', 'border', 'box-shadow']

/** A value may call nothing but colours and gradients: whatever else it calls could load an address. */
const harmless = /^(?:[^(\\]|\b(?:rgba?|hsla?|(?:linear|radial)-gradient)\()*$/i

/** The sheets in force, by the text of their rules. */
const sheets = new Map<string, CSSStyleSheet>()

export function restyle(rules: StyleRule[]): void {
  const text = JSON.stringify(rules)
  const earlier = sheets.get(text)
  // A new one, since a browser doesn't draw anew where the same sheets only change places.
  const sheet = styleSheet(rules)
  sheets.set(text, sheet)
  document.adoptedStyleSheets = [...document.adoptedStyleSheets.filter(other => other !== earlier), sheet]
}

export function endStyles(): void {
  document.adoptedStyleSheets = []
}

/** Sets selector and values one by one, so that a text from a configuration cannot add rules of its own. */
function styleSheet(rules: StyleRule[]): CSSStyleSheet {
  const sheet = new CSSStyleSheet()
  for (const { name, ...values } of rules) {
    const position = sheet.insertRule(':not(*) {}', sheet.cssRules.length)
    const rule = sheet.cssRules[position] as CSSStyleRule
    rule.selectorText = name
    for (const [property, text] of Object.entries(values)) {
      if (!properties.includes(property) || !harmless.test(text)) continue
      const value = text.replace(/;\s*$/, '')
      const plain = value.replace(/!\s*important\s*$/i, '')
      rule.style.setProperty(property, plain, plain === value ? '' : 'important')
    }
  }
  return sheet
}
