import { build } from 'vite'
import { findChromium } from './chromium'

/** Once before the first story, as several may start at a time: unpacks the browser and builds what the stories open. */
export default async function setup(): Promise<void> {
  process.env.CHROMIUM = await findChromium()
  await build({ logLevel: 'warn', mode: 'simulator', build: { outDir: '.cache/simulated' } })
  await build({
    logLevel: 'warn',
    envDir: 'tests/browser',
    build: {
      outDir: '.cache/withoutModule',
      rolldownOptions: { input: ['index.html', 'tests/browser/workbench.html'] },
    },
  })
}
