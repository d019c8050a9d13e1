import { build } from 'vite'
import { findChromium } from './chromium'

/** Once before the first story, as several may start at a time: unpacks the browser and builds the panel and the workbench. */
export default async function setup(): Promise<void> {
  process.env.CHROMIUM = await findChromium()
  await build({ logLevel: 'warn', mode: 'simulator', build: { outDir: '.cache/simulated' } })
  await build({ logLevel: 'warn', envDir: 'tests/browser', build: { outDir: '.cache/withoutModule' } })
  await build({
    configFile: 'vite.config.ts',
    logLevel: 'warn',
    root: 'tests/browser',
    publicDir: '../../public',
    build: { outDir: '../../.cache/workbench', emptyOutDir: true, rolldownOptions: { input: 'workbench.html' } },
  })
}
