/*
 * Checks how prepCanIn reads a filter file into one byte mask per DGN and uses the masks to unpack
 * frames. The module sends just the bytes whose mask bit is set, packed to the front, and
 * prepCanFromObj puts them back in their places with 255 in the gaps. The later tests feed
 * createFromBinary small handmade files, sound and damaged.
 */
import { expect, test } from 'vitest'
import { prepCanIn } from '../../classes/Filter/prepCanIn'

// Bit n of the mask stands for byte n. 0x19 has bits 0, 3 and 4, so the first three bytes received
// go to places 0, 3 and 4 and the rest is ignored.
test.each<[string, number, number[]]>([
  ['bytes 0, 3 and 4', 0x19, [1, 255, 255, 2, 3, 255, 255, 255]],
  ['all but the last', 0x7f, [1, 2, 3, 4, 5, 6, 7, 255]],
  ['none', 0x00, [255, 255, 255, 255, 255, 255, 255, 255]],
  ['all', 0xff, [1, 2, 3, 4, 5, 6, 7, 8]],
])('a frame of which the module sends %s', (_, mask, data) => {
  const frame = { DGN: 'EFDF', SA: 7, data: [1, 2, 3, 4, 5, 6, 7, 8] }
  // The frame is changed in place and returned, and its DGN is padded to five digits to match the
  // keys of the masks.
  expect(new prepCanIn({ '0EFDF': mask }).prepCanFromObj(frame)).toBe(frame)
  expect(frame).toEqual({ DGN: '0EFDF', SA: 7, data })
})

test('bytes that a frame lacks say nothing', () => {
  const frame = { DGN: '1FEDA', data: [1, 2] }
  expect(new prepCanIn({ '1FEDA': 0x19 }).prepCanFromObj(frame).data).toEqual([1, 255, 255, 2, 255, 255, 255, 255])
})

test('a frame that the filter does not know passes whole, whatever its DGN is called', () => {
  const masks = new prepCanIn(prepCanIn.nullMasks())
  // A plain property lookup would find the inherited "constructor" of an object and take it for a
  // mask.
  for (const DGN of ['1FEDA', 'constructor']) {
    expect(masks.prepCanFromObj({ DGN, data: [1, 2, 3, 4, 5, 6, 7, 8] }).data).toEqual([1, 2, 3, 4, 5, 6, 7, 8])
  }
})

/** The definition of a range in two slots, another definition, and the masks of both. */
const aRange = [9, 0xda, 0xfe, 1, 26, 0, 3, 0, 0, 0, 0, 0, 1, 0xb7, 0xff, 1, 27, 0, 0x5f, 0x77]

// The head has 8 bytes, ending in the count, and each definition 6, so after two definitions the
// offsets 20 and 21 reach the masks 0x5f and 0x77. An offset of 0 reads the first byte of the
// file, hence 0xf1, and one beyond the end gives no mask. Nothing is read from version 7.
test.each<[string, number[], Record<string, number>]>([
  [
    'a later definition holds',
    [3, 0, 0, 0, 0, 2, 0, 1, 0xda, 0xfe, 1, 20, 0, 1, 0xda, 0xfe, 2, 21, 0, 0x5f, 0x77],
    { '1FEDA': 0x77 },
  ],
  ['a definition without a type', [3, 0, 0, 0, 0, 1, 0, 1, 0xc6, 0xff, 1, 0, 0], { '1FFC6': 0xf1 }],
  [
    'slots of a range, which version 5 does not count',
    [5, 0, 0, 0, 0, 2, 0, ...aRange],
    { '1FEDA': 0x5f, '1FFB7': 0x77 },
  ],
  ['slots of a range, which version 6 counts', [6, 0, 0, 0, 0, 3, 0, ...aRange], { '1FEDA': 0x5f, '1FFB7': 0x77 }],
  ['a type beyond the end', [3, 0, 0, 0, 0, 1, 0, 1, 0xda, 0xfe, 1, 99, 0], {}],
  ['a version that is yet to come', [7, 0, 0, 0, 0, 9, 0], {}],
])('%s', (_, bytes, masks) => {
  const file = Uint8Array.from([0xf1, ...bytes])
  expect(prepCanIn.createFromBinary(file).masks).toEqual({ '15FCE': 0xff, '1FACF': 0xff, ...masks })
})

// Unlike a type beyond the end, a definition that the count promises but the bytes do not hold
// makes the whole file unusable.
test.each([
  ['empty', []],
  ['of another kind', [0x31, 0x46, 0x45]],
  ['cut off within its head', [0xf1, 3, 0, 0]],
  ['cut off within its definitions', [0xf1, 3, 0, 0, 0, 0, 2, 0, 1, 0xda, 0xfe, 1, 0, 0, 1, 0xdb]],
  ['cut off within a range', [0xf1, 6, 0, 0, 0, 0, 2, 0, 9, 0xda, 0xfe, 1, 0, 0, 3]],
])('a file that is %s is damaged', (_, bytes) => {
  expect(() => prepCanIn.createFromBinary(Uint8Array.from(bytes))).toThrow('filter file')
})
