/*
 * Checks the small set of tags that texts of a configuration may carry, and which paths count as
 * pictures of the panel. Anything else stays visible as plain text instead of becoming an element.
 */
import { expect, test } from 'vitest'
import { isPicture, markup, plain } from '../../app/core/markup'

/** What a page would hold: elements in brackets, text as it stands. */
function shown(part: unknown): string {
  if (Array.isArray(part)) return part.map(shown).join('')
  const element = part as { type?: string; props: { children?: unknown } } | string | undefined
  return typeof element === 'object' ? `[${element.type} ${shown(element.props.children)}]` : (element ?? '')
}

// Line breaks are taken in any spelling, but a tag that is not closed or has attributes stays
// text. With 400 nested openings that are never closed, even the valid line break before them is
// left as it stands.
test.each([
  ['Reading<br>Left', 'Reading[br ]Left'],
  ['A<BR/>B<br />', 'A[br ]B[br ]'],
  ['<b>Grey <i>and</i> black</b> tank', '[b Grey [i and] black] tank'],
  ['<b>open', '<b>open'],
  ['<b onclick="x()">A</b>', '<b onclick="x()">A</b>'],
  ['<img src=x onerror=x()><br>', '<img src=x onerror=x()>[br ]'],
  ['<b><script>x()</script></b>', '[b <script>x()</script>]'],
  [undefined, ''],
  [7, '7'],
  [`<br>${'<b>'.repeat(400)}`, `<br>${'<b>'.repeat(400)}`],
])('of %s a page shows %s', (text, expected) => {
  expect(shown(markup(text))).toBe(expected)
})

test('a name that is read aloud has no markup', () => {
  expect(plain('Reading<br>Left <b>Lamp</b>')).toBe('Reading Left Lamp')
})

// Only a path inside the panel counts, not one that names a host or a scheme or climbs out with
// "..".
test.each([
  ['img/fonts/lockBttn.svg', true],
  ['https://example.com/a.svg', false],
  ['//example.com/a.svg', false],
  ['../secret.svg', false],
  ['data:image/svg+xml,', false],
])('%s is a picture of the panel: %s', (path, expected) => {
  expect(isPicture(path)).toBe(expected)
})
