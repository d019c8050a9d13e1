import crc32 from 'crc-32'

/** In bytes, far above that of any real file. A damaged length could keep the link busy for weeks. */
const MAX_FILE_LENGTH = 16 * 1024 * 1024

/** Puts a file of the module together from the blocks that `readBlock` gets, and checks it as a whole. */
export async function readFile(
  { length, crc }: { length: number; crc: number },
  readBlock: (offset: number) => Promise<Uint8Array>,
): Promise<Uint8Array> {
  if (length > MAX_FILE_LENGTH) throw new Error('File read failed: length')
  const bytes = new Uint8Array(length)
  for (let offset = 0; offset < length; ) {
    const block = await readBlock(offset)
    // An empty one would be asked for again without end.
    if (block.length === 0 || offset + block.length > length) throw new Error('File read failed: block')
    bytes.set(block, offset)
    offset += block.length
  }
  if (crc32.buf(bytes) >>> 0 !== crc) throw new Error('File read failed: crc')
  return bytes
}
