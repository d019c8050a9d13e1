/*
 * Searches the template sources as text for the class names that classicColors styles, so that a
 * failure lists those no page uses.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import themes from '../../app/json/themes.json'

test('what a theme colours is on a page', () => {
  const files = readdirSync('templates', { recursive: true, encoding: 'utf8' }).filter(file => file.endsWith('.tsx'))
  const pages = files.map(file => readFileSync(`templates/${file}`, 'utf8')).join()
  const selectors = Object.values(themes.classicColors).flatMap(rule => (typeof rule === 'object' ? rule.name : []))
  const classes = selectors.flatMap(selector => selector.match(/^\.(\w+)/)?.[1] ?? [])
  // Without a known class in the list, an empty one would pass the next check.
  expect(classes).toContain('exteriorBttn')
  expect(classes.filter(name => !new RegExp(`['"\`} ]${name}['"\` ]`).test(pages))).toEqual([])
})
