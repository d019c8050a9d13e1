/*
 * Describes a coach with two vent fans, numbered 51 and 52 in their messages. The keys they share
 * come from one helper, which builds each message from the few bytes that matter and leaves the
 * others at FF. The galley fan adds fixed speeds, a direction and a timer; the bath fan adds speed
 * steps and a choice between manual and automatic.
 */
import type { CoachFile } from '../coach/CoachFile'
import { VentFans } from '../coach/VentFans'

/**
 * A command to a fan, in hex digits. FF leaves a thing as it is.
 *
 * It is off (00) or blows out (01) or in (02); its lid stops (00), opens (01) or closes (02).
 */
const to = (fan: string, { operation = 'FF', lid = 'FF', speed = 'FF', rain = 'FF' }) => [
  `can,0x19FFE000,${fan},${operation},${lid},FF,${speed},FF,${rain},FF`,
]

/** What every fan can do. A finger that holds a key of the lid moves it for that long. */
const fan = (name: string, number: string) => ({
  name,
  type: 'fan',
  state: false,
  on: to(number, { operation: '01' }),
  off: to(number, { operation: '00' }),
  fanUpPress: [],
  fanUpPressRelease: to(number, { lid: '01' }),
  fanUpHold: to(number, { lid: '01' }),
  fanUpHoldRelease: to(number, { lid: '00' }),
  fanUpOVerride: to(number, { lid: '01', rain: '02' }),
  fanDownPress: [],
  fanDownPressRelease: to(number, { lid: '02' }),
  fanDownHold: to(number, { lid: '02' }),
  fanDownHoldRelease: to(number, { lid: '00' }),
})

/**
 * Always speaks to 09, the zone of the bath fan below. If that zone gets another number, this
 * message has to change with it.
 */
const thermostat = (operation: string) => [`can,0x19FEF900,09,${operation},FF,FF,FF,FF,FF,FF`]

/**
 * The high speed of the galley fan goes out as can,0x19FFE000,51,FF,FF,FF,C8,FF,FF,FF, so neither
 * its operation nor its lid changes. A tap on a lid key sends nothing at the press and the move at
 * the release, with no stop after it; a held key sends the move, then lid 00 when it is let go.
 * The bath fan ties circuits together by number: 9 is its thermostat and 5 its ambient
 * temperature, written '09' and '05' under bathFanFan.
 */
export default {
  about: 'Has two vent fans: one with a timer, and one that can follow a thermostat.',
  families: [VentFans],
  configuration: {
    Hvac: {
      AirCon: {
        81: { refName: 'galleyFanStatus', type: 'fan', room: 'mid' },
        82: { refName: 'bathFanStatus', type: 'fan', room: 'rear' },
      },
      bathFanFan: {
        display: 'Bath Fan',
        zone: '09',
        thermostatCircuit: '05',
        coolable: true,
        fanControlName: 'bathFan',
      },
    },
    circuits: {
      thermostat: { circuits: { 9: { refName: 'bathFanThermostat', name: 'Bath Fan' } } },
      ambientTemp: { circuits: { 5: { refName: 'bathFanAmbient', name: 'Bath Fan' } } },
      dcLoad2: {
        name: 'Vent Fans',
        circuits: {
          1: {
            ...fan('Galley', '51'),
            refName: 'galleyFan',
            priority: 1,
            timer: 0,
            ...{ high: true, mid: true, low: true },
            highPress: to('51', { speed: 'C8' }),
            midPress: to('51', { speed: '80' }),
            lowPress: to('51', { speed: '40' }),
            fanExhaust: to('51', { operation: '01' }),
            fanIntake: to('51', { operation: '02' }),
          },
          2: {
            ...fan('Bath', '52'),
            refName: 'bathFan',
            priority: 2,
            variableSpeeds: [25, 50, 75, 100],
            showFanSpeedInPercent: true,
            fanSpeedUp: to('52', { speed: 'FC' }),
            fanSpeedDown: to('52', { speed: 'FB' }),
            fanModes: {
              currentMode: 'manual',
              manual: { name: 'Manual', message: thermostat('C0') },
              auto: { name: 'Auto', message: thermostat('F1'), thermostatCircuit: 5 },
            },
          },
          3: { refName: 'galleyFanIntake', type: 'fan', name: 'Intake' },
          4: { refName: 'galleyFanExhaust', type: 'fan', name: 'Exhaust' },
        },
      },
      agsStatus: {
        circuits: {
          228: {
            refName: 'galleyFanTimer',
            type: 'timer',
            canMessage: ['can,0x19FED900,FF,81,E4,0F,{{value}},00,D1,EA', 'can,0x19FED900,FF,81,E4,0F,FF,FF,D3,FF'],
          },
        },
      },
    },
  },
} satisfies CoachFile
