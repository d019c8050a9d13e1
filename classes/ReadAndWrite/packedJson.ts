import { strFromU8, strToU8, Unzlib, zlibSync } from 'fflate'

/** A few packed bytes can stand for any number of zeros, and unpacking those would stop the panel. */
const LARGEST_FILE = 16 * 2 ** 20
const STEP = 4096

/** JSON as the module's files hold it: compressed, one byte per character. What needs more is written as an escape. */
export function packJson(json: string): Uint8Array {
  const escaped = json.replace(/[^\0-\xff]/g, unit => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`)
  return zlibSync(strToU8(escaped, true))
}

export function unpackJson(bytes: Uint8Array): string {
  const parts: Uint8Array[] = []
  let size = 0
  const unpacking = new Unzlib(part => {
    parts.push(part)
    size += part.length
    if (size > LARGEST_FILE) throw new Error('The file is too large')
  })
  for (let at = 0; at < bytes.length; at += STEP) {
    unpacking.push(bytes.subarray(at, at + STEP), at + STEP >= bytes.length)
  }
  return parts.map(part => strFromU8(part, true)).join('')
}
