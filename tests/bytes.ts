/** Bytes as they are written out in tests: `bytes('01 FF')`. What is no digit is there for the eye. */
export const bytes = (text: string): Uint8Array => Uint8Array.from(Buffer.from(text.replace(/[^\da-f]/gi, ''), 'hex'))

/** The other way round: "01 FF". */
export const hex = (bytes: Iterable<number>): string =>
  Array.from(bytes, byte => byte.toString(16).toUpperCase().padStart(2, '0')).join(' ')
