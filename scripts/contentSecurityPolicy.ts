import { type Plugin, runnerImport } from 'vite'
import type { BuildSettings } from '../app/build'

/** Lets the built page load its own files and talk to the servers of app/build.ts, and nothing else. */
export function contentSecurityPolicy(): Plugin {
  let define: Record<string, string>
  return {
    name: 'content-security-policy',
    apply: 'build',
    configResolved({ env }) {
      define = { 'import.meta.env': JSON.stringify(env) }
    },
    async transformIndexHtml(page) {
      const { module } = await runnerImport<{ buildSettings: BuildSettings }>('./app/build.ts', { define })
      const tag = `<meta http-equiv="Content-Security-Policy" content="${policy(module.buildSettings)}" />`
      return page.replace(/<meta charset.*/, `$&\n    ${tag}`)
    },
  }
}

function policy(settings: BuildSettings): string {
  const addresses = Object.values(settings).filter(value => /^https?:/.test(String(value)))
  const servers = new Set(addresses.map(address => new URL(String(address)).origin))
  const sockets = [...servers].map(server => server.replace('http', 'ws'))
  return [
    `default-src 'self'`,
    // The encryption of the link is WebAssembly.
    `script-src 'self' 'wasm-unsafe-eval'`,
    ['connect-src', `'self'`, ...servers, ...sockets].join(' '),
  ].join('; ')
}
