/*
 * Runs scripts/phone.mjs as a child process in a fresh temporary folder, and checks its exit
 * status, what it asked of npx and whether a project is left. A small shell script named npx
 * appends its arguments to the file `asked`, which makeApp reads back line by line.
 */
import { spawnSync } from 'node:child_process'
import { cpSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'

/** Notes what it is asked. It can make a project, but no pictures for it. */
const npx = `#!/bin/sh
echo "$*" >> asked
case "$*" in *"cap add"*) mkdir android ;; esac
`

let folder: string

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'phone-'))
  cpSync('package.json', join(folder, 'package.json'))
  writeFileSync(join(folder, 'index.html'), '')
  writeFileSync(join(folder, 'npx'), npx, { mode: 0o755 })
})

afterEach(() => rmSync(folder, { recursive: true }))

function makeApp() {
  // The folder comes first on the PATH, so the npx written there is found before an installed one.
  const env = { ...process.env, PATH: `${folder}:${process.env.PATH}` }
  const { status } = spawnSync(process.execPath, [resolve('scripts/phone.mjs'), 'android'], { cwd: folder, env })
  return { status, asked: readFileSync(join(folder, 'asked'), 'utf8').trim().split('\n') }
}

test('a project that fails half-way leaves nothing that the next run would take for whole', () => {
  const { status, asked } = makeApp()
  // The npx above exits with 0 and does make the directory on "cap add", so after that command the
  // directory is missing only if the script took it away again.
  expect([status, asked.length, existsSync(join(folder, 'android'))]).toEqual([1, 2, false])
})

test('a project that is there only gets the new panel and its plugins', () => {
  mkdirSync(join(folder, 'android'))
  expect(makeApp()).toEqual({ status: 0, asked: [expect.stringMatching(/ cap sync android$/)] })
})
