import { type ComponentChildren, createElement } from 'preact'

/** The markup that a configured text may hold: a line break, however it is written, or a bold or italic part. */
const elements = /<\/?br ?\/?>|<(b|i)>(.*?)<\/\1>/gis

/** A longer text is shown as it stands: looking for its elements would hold up every redraw. */
const LONGEST = 1000

/** A configured text for a page, "Reading<br>Left". Whatever else it holds stays the text that it is. */
export function markup(configured: unknown = ''): ComponentChildren {
  const text = String(configured ?? '')
  if (text.length > LONGEST) return text
  const parts: ComponentChildren[] = []
  let end = 0
  for (const { 0: element, 1: name = 'br', 2: content, index } of text.matchAll(elements)) {
    parts.push(text.slice(end, index), createElement(name.toLowerCase(), null, content && markup(content)))
    end = index + element.length
  }
  return [...parts, text.slice(end)]
}

/** The same text as a name that is read aloud, "Reading Left". */
export function plain(configured: unknown = ''): string {
  return String(configured ?? '')
    .replace(/<\/?br ?\/?>/gi, ' ')
    .replace(/<\/?[bi]>/gi, '')
}

/** Whether a configuration names one of the panel's own pictures, "vardane/home.svg"; its path can lead nowhere else. */
export function isPicture(path: unknown): path is string {
  return typeof path === 'string' && /^([\w-][\w.-]*\/)*[\w-][\w.-]*$/.test(path)
}
