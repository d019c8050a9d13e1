/*
 * Checks slide rooms with seals in both directions: frames from the bus must end up in the fields
 * of the right room, and a held key must send its command until something stops it. Both tests
 * start from withRooms, whose two rooms go by the numbers 1 and 2 on the bus.
 */
import { expect, test, vi } from 'vitest'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'

const COMMAND = 'can,0x19FEDB00,0x03,0xFF,0xC8,0x01,0xFF,0x00,0xFF,0xFF'

/** A coach with two slide rooms that move while the ignition is off. The first is configured to extend in its own way. */
function withRooms() {
  const coach = aCoach({
    DGN: { status: { SLIDE_STATUS: 'FFE8', PROPRIETARY_STATUS: 'EFDF' } },
    validSlides: { slides: [{ name: 'Sofa', extend: { hold: [COMMAND] } }, { name: 'Bed' }] },
    warningMessages: { slide: { type: 'slide', message: 'x', condition: { ignitionSwitchStatus: false } } },
  })
  const [sofa, bed] = coach.exteriorSvc.validSystem?.slides ?? []
  return Object.assign(coach, { sofa, bed })
}

test('the rooms tell where they are, which way they move and how their seals are', () => {
  vi.spyOn(console, 'log').mockImplementation(() => {})
  const { bed, receive, sofa } = withRooms()
  const seal = (byte7: number) => receive('0EFDF', [0x20, 0xcf, 2, 255, 255, 255, 255, byte7])
  receive('0EFDF', [0x68, 0xd7, 255, 0x50, 0x04])
  receive('1FFE8', [2, 255, 1])
  // 0 and 3 lie just outside the two rooms. Neither may touch the sofa, whose extend stays false.
  for (const instance of [0, 3]) receive('1FFE8', [instance, 255, 1])
  seal(0x12)
  expect([sofa, bed]).toMatchObject([
    { slideStatus: 'Retracted', extend: { state: false }, sealState: '' },
    { slideStatus: 'Retracted', extend: { state: true }, sealState: 'Inflated', valveAction: 'Venting' },
  ])
  // No seal has this state.
  seal(0x07)
  receive('1FFE8', [2, 255, 2])
  // The 7 must change nothing: retract, set by the 2 before it, stays true.
  receive('1FFE8', [2, 255, 7])
  receive('0EFDF', [0x68, 0xd7, 255, 0x10, 0])
  expect(bed).toMatchObject({
    slideStatus: 'Extended',
    extend: { state: false },
    retract: { state: true },
    sealState: 'Inflated',
    valveAction: 'No action',
  })
})

test('a room moves while its key is held, and stops when the finger leaves or the condition fails', async () => {
  const coach = withRooms()
  const { exteriorCtrl, receive, sent } = coach
  const hold = (room: typeof coach.bed, direction: 'extend' | 'retract') =>
    touchKey(coach, exteriorCtrl.machineryTouch(exteriorCtrl.validSlideKey(room, direction), 1000))
  const [OWN, RETRACT, STOP_SOFA, STOP_BED] = [
    '19FEDB00 03 FF C8 01 FF 00 FF FF',
    '0DFFE700 02 00 02 FF FF FF FF FF',
    '0DFFE700 01 00 00 FF FF FF FF FF',
    '0DFFE700 02 00 00 FF FF FF FF FF',
  ]
  const held = hold(coach.sofa, 'extend')
  // Two whole intervals of 1000 ms fit into this time, hence OWN twice before the stop.
  await vi.advanceTimersByTimeAsync(2100)
  held.lift()
  // splice also empties the list, so the bed's frames are compared on their own.
  expect(sent.splice(0)).toEqual([OWN, OWN, STOP_SOFA])
  hold(coach.bed, 'retract')
  await vi.advanceTimersByTimeAsync(1000)
  // The finger is still down. The ignition coming on breaks the condition set in withRooms, and
  // that alone brings the stop.
  receive('1FFF4', [0, 255, 255, 255, 255, 0xfd])
  expect(sent).toEqual([RETRACT, STOP_BED])
})
