/**
 * Starts the panel together with a simulated coach: `npm start` as it is built, `npm run dev` with every change as it is made.
 */
import { resolve } from 'node:path'
import { parseArgs } from 'node:util'
import { build, createServer, preview } from 'vite'

const usage = `
npm start -- --coach everything   takes another coach of simulator/coaches/
             --plain              takes an older module, which encrypts nothing
             --latency 40         makes a packet take 40 ms between phone and module, as Bluetooth does in a coach
             --pin 123456         gives the module another PIN
             --ble 03.08 --stm 01.22 --wifi 01.16 --hardware 02.00
                                  gives it other versions
`
const { dev, plain, coach, latency, pin, ...firmware } = readOptions()

const mode = 'simulator'
const host = '127.0.0.1'
const logLevel = 'warn'
await build({ mode, logLevel, build: { ssr: 'simulator/main.ts', outDir: '.cache/simulator', copyPublicDir: false } })
const { coaches, startSimulator, openConsole } = await import(resolve('.cache/simulator/main.js'))
if (coach !== undefined && !coaches.has(coach)) {
  console.error(`There is no coach "${coach}", but there are ${[...coaches.keys()].join(', ')}.`)
  process.exit(1)
}
const simulator = await startSimulator({
  coach,
  plain,
  pin,
  firmware,
  latency: Number(latency ?? 0),
  tell: line => console.log(line),
})

const panel = dev ? await serveSource(simulator.proxy) : await serveBuilt(simulator.proxy)
const address = new URL(panel.resolvedUrls.local[0])
// A browser keeps for each address what the panel stores, so every coach has a phone of its own.
if (coach) address.hostname = `${coach}.localhost`
console.log(`
The panel:  ${address}
Its module: ${simulator.module.name}, PIN ${simulator.module.guard.pin}
"help" lists what you can do to the coach.
`)
// Vite would end with the input, which is over at once where there is no terminal.
process.stdin.removeAllListeners('end')
openConsole(simulator)

function readOptions() {
  const text = { type: 'string' }
  const flag = { type: 'boolean' }
  const versions = { ble: text, stm: text, wifi: text, hardware: text }
  const options = { help: flag, dev: flag, plain: flag, coach: text, latency: text, pin: text, ...versions }
  try {
    const { help, ...values } = parseArgs({ options }).values
    if (/\D/.test(values.latency ?? '')) throw new Error(`A latency is a number of ms, not "${values.latency}".`)
    if (!help) return values
    console.log(usage)
    process.exit()
  } catch (error) {
    console.error(`${error.message}\n${usage}`)
    process.exit(1)
  }
}

async function serveSource(proxy) {
  const server = await createServer({ mode, logLevel, server: { host, proxy } })
  return server.listen()
}

async function serveBuilt(proxy) {
  const outDir = '.cache/panel'
  await build({ mode, logLevel, build: { outDir } })
  return preview({ logLevel, build: { outDir }, preview: { host, proxy } })
}
