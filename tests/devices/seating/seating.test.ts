/*
 * Checks the favourites and the pages of the seating screen. A favourite is kept by the name of
 * its circuit, one for the movements and one for the heaters, and what it sends is looked up at
 * the touch. That is why the tests load a second configuration over the first and touch the same
 * favourites again.
 */
import { expect, test, vi } from 'vitest'
import type { Seat } from '../../../app/devices/seating/seatingSvc'
import { aCoach, aDocument } from '../../coach'

const text = (byte: number) => [`can,0x19FEDB00,${byte},0,0,0,0,0,0,0`]
/**
 * The byte is written behind a fixed 0, so it must be a single digit.
 */
const frame = (byte: number) => `19FEDB00 0${byte} 00 00 00 00 00 00 00`

/**
 * A direction takes two numbers, one for the press and the next for the release: 1 uses 1 and 2, 3
 * uses 3 and 4. The heater's 9 stays clear of both.
 */
const direction = (refName: string, byte: number) => ({
  refName,
  name: 'Driver Up',
  type: 'seating',
  function: 'control',
  press: text(byte),
  holdRelease: text(byte + 1),
})
const heater = { refName: 'driver', name: 'Driver', type: 'seating', function: 'temp', canMessages: { high: text(9) } }

/** With a driver's seat that moves, another one, and as many heaters as are given. */
const withSeats = (byte: number, heaters: object[] = [heater]) => ({
  circuits: {
    dcLoad: { circuits: Object.fromEntries(heaters.map((heater, i) => [i + 1, heater])) },
    dcDim: { circuits: { 5: direction('driverSeatUp', byte), 6: direction('guestSeatUp', byte) } },
  },
})

test('the star goes from seat to seat, on each page by itself, and back to none', () => {
  const { favoritesSvc, seatingCtrl, seatingSvc } = aCoach(withSeats(1))
  const { driverSeat, guestSeat } = seatingSvc.seatingControls
  const after = (page: 'control' | 'temp', seat: Seat) => {
    seatingCtrl.switchFavorite(page, seat)
    return Object.keys(favoritesSvc.favorites.seating)
  }
  expect(after('control', driverSeat)).toEqual(['driverSeatUp'])
  expect(after('temp', seatingSvc.seatingTemp.driver)).toEqual(['driverSeatUp', 'driver'])
  // The star of the control page moves, while `driver` on the other page stays. A second touch on
  // the same seat takes its star away.
  expect(after('control', guestSeat)).toEqual(['driver', 'guestSeatUp'])
  expect(after('control', guestSeat)).toEqual(['driver'])
})

test('a favourite sends what the present configuration says, and from afar nothing', () => {
  const { SocketSvc, configLoaderSvc, exteriorCtrl, seatingCtrl, seatingSvc, sent } = aCoach(withSeats(1))
  seatingCtrl.switchFavorite('control', seatingSvc.seatingControls.driverSeat)
  seatingCtrl.switchFavorite('temp', seatingSvc.seatingTemp.driver)
  const touchAll = () => {
    // Emptied in place, since the coach goes on writing to this very array; the copy returned
    // below survives the next call.
    sent.length = 0
    for (const { refName } of seatingCtrl.favorites('control')) {
      for (const event of ['press', 'holdRelease'] as const) exteriorCtrl.drive({ drives: refName }, event)
    }
    for (const seat of seatingCtrl.favorites('temp')) seatingCtrl.heat(seat, 'high')
    return [...sent]
  }
  expect(touchAll()).toEqual([frame(1), frame(2), frame(9)])
  // The same names now carry 3 and 4, and with no heater left the 9 is gone.
  configLoaderSvc.populateData({ data: aDocument(withSeats(3, [])) })
  vi.advanceTimersByTime(5000)
  expect(touchAll()).toEqual([frame(3), frame(4)])
  vi.spyOn(SocketSvc, 'activeSocket').mockReturnValue('remote')
  expect(touchAll()).toEqual([])
})

test('a page that the coach has not gives way to the other', () => {
  const { configLoaderSvc, seatingSvc } = aCoach(withSeats(1))
  const shown = () => [seatingSvc.currentPage, seatingSvc.pagesAvailable]
  expect(shown()).toEqual(['control', 2])
  seatingSvc.availablePage('control', false)
  expect(shown()).toEqual(['temp', 1])
  // The new configuration brings the control page back and, having no heaters, takes the other
  // away, so the count stays 1.
  configLoaderSvc.populateData({ data: aDocument(withSeats(1, [])) })
  expect(shown()).toEqual(['control', 1])
})
