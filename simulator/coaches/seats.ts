import type { CoachFile } from '../coach/CoachFile'
import { drives, output } from '../coach/keys'
import { Seats } from '../coach/Seats'

/** Of the main controller: each seat has four for its motors and three for its heater. */
const outputs = { driver: 70, passenger: 80 }

/** A motor runs for two seconds, and a finger on its key asks for more every second. */
function motor(seat: string, control: string, direction: string, number: number) {
  return {
    refName: `${seat}Seat${control}${direction}`,
    name: `${seat === 'driver' ? 'Driver' : 'Passenger'} ${direction}`,
    type: 'seating',
    function: 'control',
    control,
    ...drives(number),
  }
}

/** A second touch on a level switches it off. */
function heater(seat: string, name: string, first: number) {
  const level = (chosen: number) =>
    [first, first + 1, first + 2].map(number =>
      number === chosen ? output(number, 'toggle') : output(number, 'off', 0),
    )
  return {
    refName: `${seat}Seat`,
    name,
    type: 'seating',
    function: 'temp',
    heat: { high: true, med: true, low: true },
    canMessages: { high: level(first), med: level(first + 1), low: level(first + 2) },
  }
}

const circuits = Object.entries(outputs).flatMap(([seat, first]) => [
  [first, motor(seat, 'Slide', 'Forward', first)],
  [first + 1, motor(seat, 'Slide', 'Backward', first + 1)],
  [first + 2, motor(seat, 'Back', 'Recline', first + 2)],
  [first + 3, motor(seat, 'Back', 'Incline', first + 3)],
  ...['High', 'Med', 'Low'].map((level, i) => [
    first + 4 + i,
    { refName: `${seat}SeatHeat${level}`, type: 'seatingStatus' },
  ]),
])

export default {
  about: 'Has two seats in front that slide, lean back and become warm.',
  families: [Seats],
  configuration: {
    views: { seating: true },
    circuits: {
      dcDim: { circuits: Object.fromEntries(circuits) },
      dcLoad2: {
        circuits: {
          11: heater('driver', 'Driver', outputs.driver + 4),
          12: heater('passenger', 'Passenger', outputs.passenger + 4),
        },
      },
    },
  },
} satisfies CoachFile
