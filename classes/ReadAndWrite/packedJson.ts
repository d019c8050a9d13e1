import { strFromU8, strToU8, unzlibSync, zlibSync } from 'fflate'

/** JSON as the module's files hold it: compressed, one byte per character. What needs more is written as an escape. */
export function packJson(json: string): Uint8Array {
  const escaped = json.replace(/[^\0-\xff]/g, unit => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`)
  return zlibSync(strToU8(escaped, true))
}

export function unpackJson(bytes: Uint8Array): string {
  return strFromU8(unzlibSync(bytes), true)
}
