import { defineConfig } from 'vitest/config'
import { contentSecurityPolicy } from './scripts/contentSecurityPolicy.ts'

export default defineConfig({
  base: './',
  envPrefix: 'HALVORN_',
  build: {
    target: 'es2022',
    // Every file by itself: the page may load nothing from an address that holds its own content.
    assetsInlineLimit: 0,
    // In KB. The app brings its files along; `npm run bench` watches how fast it starts.
    chunkSizeWarningLimit: 1000,
    license: { fileName: 'licenses.md' },
  },
  plugins: [contentSecurityPolicy()],
  test: {
    // The panel's log shows only where a test fails.
    silent: 'passed-only',
    // Hours of a coach, and the steps of a story, take their time where the machine is busy.
    testTimeout: 90_000,
    projects: [
      {
        extends: true,
        test: {
          name: 'unit',
          include: ['tests/**/*.test.{ts,tsx}'],
          exclude: ['tests/browser/**'],
          setupFiles: ['tests/setup.ts'],
          // Nothing in the panel is global, so its files are loaded once for many tests.
          isolate: false,
        },
      },
      {
        extends: true,
        test: {
          name: 'browser',
          include: ['tests/browser/**/*.test.ts'],
          globalSetup: 'tests/browser/setup.ts',
          isolate: false,
          // A story mostly waits, for its browser and its coach. Where the machine is busy, it waits for long.
          maxWorkers: 8,
          sequence: { groupOrder: 1 },
          hookTimeout: 90_000,
          expect: { poll: { timeout: 20_000 } },
        },
      },
    ],
  },
})
