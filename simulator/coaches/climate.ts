import { hex, twoBytes } from '../bytes'
import type { CoachFile } from '../coach/CoachFile'

const command = (variable: number, value: number, operation: string) => [
  `can,0x19FED900,FF,81,${hex(variable)},0F,${twoBytes(value).map(byte => hex(byte))},${operation},FF`,
]
/** Writes a variable of the main controller, or adds to it. */
const write = (variable: number, value: number) => command(variable, value, 'D1')
const add = (variable: number, value: number) => command(variable, value & 0xffff, 'D4')

// The variables: which air conditioner rests on generator power, the level of the front floor, its mode, its schedule
const [RESTING, LEVEL, MODE, DAY, NIGHT] = [199, 200, 201, 202, 206]

/** The thermostat of the front floor, its level and its mode say the same. */
const on = ['can,0x19FEFB00,04,01,FF,FF,FF,FF,FF,FF', ...write(LEVEL, 1), ...write(MODE, 1)]
const off = ['can,0x19FEFB00,04,00,FF,FF,FF,FF,FF,FF', ...write(LEVEL, 0), ...write(MODE, 0)]

/** The first of its four variables is the level, then come begin and end, in minutes, and whether it is in force. */
const period = (first: number) => ({
  canMessages: {
    tempUp: add(first, 1),
    tempDown: add(first, -1),
    startTimeUp: add(first + 1, 5),
    startTimeDown: add(first + 1, -5),
    endTimeUp: add(first + 2, 5),
    endTimeDown: add(first + 2, -5),
    enable: write(first + 3, 1),
    disable: write(first + 3, 0),
  },
})

const ofFrontFloor = (field: string, time?: string) => ({
  refName: `front${field}`,
  type: 'hvacFloorHeatSchedule',
  room: 'front',
  time,
})
const periodVariables = (first: number, time: string) =>
  Object.fromEntries(
    ['Temp', 'StartTime', 'EndTime', 'Enable'].map((field, i) => [first + i, ofFrontFloor(`${time}${field}`, time)]),
  )

const dependsOnGenerator = { disabledOpModes: ['cool', 'heatPump', 'auto'] }

export default {
  about: 'Sets its rooms together, has a small generator, and warms one floor by a schedule.',
  configuration: {
    Hvac: {
      front: { hvacRoomsToSync: ['mid', 'rear'] },
      mid: { ...dependsOnGenerator, genOvrdeZone: 1 },
      rear: { ...dependsOnGenerator, genOvrdeZone: 2 },
      floorheat: {
        zones: {
          front: {
            on,
            off,
            setUp: add(LEVEL, 1),
            setDown: add(LEVEL, -1),
            schedule: {
              available: true,
              canMessages: { manual: on, schedule: write(MODE, 2) },
              timeOfDay: { day: period(DAY), night: period(NIGHT) },
            },
          },
          rear: {
            type: 'floorHeatAdvanced',
            thermostatCircuit: '06',
            sensorErrorMessage: true,
          },
        },
      },
    },
    circuits: {
      ambientTemp: { circuits: { 6: { refName: 'rearFloorAmbient', name: 'Rear Floor' } } },
      agsStatus: {
        circuits: {
          [RESTING]: { refName: 'restingOnGenerator', type: 'genHvac', maxRoomsOnGen: 2 },
          [LEVEL]: { refName: 'frontFloorLevel', type: 'hvacFloorHeatSetPoint', room: 'front' },
          [MODE]: ofFrontFloor('Mode'),
          ...periodVariables(DAY, 'day'),
          ...periodVariables(NIGHT, 'night'),
        },
      },
    },
  },
} satisfies CoachFile
