/**
 * Runs the measures of bench/*.bench.ts, built as the panel is, and fails when one misses its limit.
 * `npm run bench start` runs those of bench/start.bench.ts alone.
 */
import { readdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { build } from 'vite'

const suffix = '.bench.ts'
const files = readdirSync('bench').filter(file => file.endsWith(suffix))
const all = files.map(file => file.slice(0, -suffix.length))
const wanted = process.argv.slice(2)
const names = wanted.length > 0 ? wanted : all
const unknown = names.find(name => !all.includes(name))
if (unknown !== undefined) {
  console.error(`There is no measure "${unknown}", but there are ${all.join(', ')}.`)
  process.exit(1)
}

await build({ logLevel: 'warn' })
await build({
  logLevel: 'warn',
  ssr: { noExternal: ['crc-32'] },
  build: {
    ssr: true,
    outDir: '.cache/bench',
    copyPublicDir: false,
    rolldownOptions: { input: Object.fromEntries(names.map(name => [name, `bench/${name}${suffix}`])) },
  },
})

// The log of a panel costs as much as the place that it goes to, and memory while nobody reads it.
const print = console.log
for (const level of ['debug', 'log', 'info', 'warn', 'error']) console[level] = () => {}

let missed = false
for (const file of names) {
  const { default: measures } = await import(resolve(`.cache/bench/${file}.js`))
  for await (const { name, value, unit, atMost = Infinity, atLeast = -Infinity } of measures()) {
    const holds = value <= atMost && value >= atLeast
    missed ||= !holds
    const limit = atMost === Infinity ? `at least ${readable(atLeast)}` : `at most ${readable(atMost)}`
    print(`${holds ? '✓' : '✗'} ${name}: ${readable(value)} ${unit} (${limit})`)
  }
}
process.exit(missed ? 1 : 0)

function readable(number) {
  return number.toLocaleString('en', { maximumSignificantDigits: 3 })
}
