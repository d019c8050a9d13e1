/*
 * Describes a coach with five air conditioners, and builds the entries of its two extra rooms,
 * bunk and guest, from one template. A room names its thermostat and its sensor as hex texts, and
 * the same instances stand as plain numbers under thermostat and ambientTemp, so both places
 * change together. The key for the swinging vents is a circuit of its own, tied to the bunk room
 * by name.
 */
import { AirConditioners } from '../coach/AirConditioners'
import type { CoachFile } from '../coach/CoachFile'

/** A room with a heat pump. */
function room(display: string, thermostat: string, sensor: string) {
  // The thermostat goes into the frame as it is given, so it has to be two hex digits already:
  // cooling the bunk room sends can,0x19FEF900,07,F1 and then FF for the parts that stay
  // unchanged.
  const set = (operation: string) => [`can,0x19FEF900,${thermostat},${operation},FF,FF,FF,FF,FF,FF`]
  // Whichever mode was on, the same F0 ends it.
  const mode = (operation: string) => ({ on: set(operation), off: set('F0') })
  // This fills one byte more than the modes do, so it cannot be made with set.
  const fanMed = [`can,0x19FEF900,${thermostat},DF,96,FF,FF,FF,FF,FF`]
  return {
    display,
    name: display,
    type: 'advanced',
    zone: thermostat,
    thermostatCircuit: sensor,
    coolable: true,
    heatable: false,
    heatPump: true,
    aquaHot: false,
    compressorFanSpeeds: { high: true, med: true, low: true, auto: true },
    noHeatFan: true,
    canMessages: { cool: mode('F1'), heatPump: mode('F2'), auto: mode('F3'), roomOff: set('C0'), fanMed },
  }
}

export default {
  about: 'Has five rooms, each with an air conditioner of another make. The vents of the one in the bunk room swing.',
  families: [AirConditioners],
  configuration: {
    hvacButtons: ['front', 'mid', 'rear', 'bunk', 'guest', 'floorheat'],
    Hvac: {
      bunk: room('Bunk', '07', '03'),
      guest: room('Guest', '08', '04'),
      AirCon: {
        1: { refName: 'mid', controller: 'ge' },
        2: { refName: 'front' },
        3: { refName: 'rear', controller: 'aventa' },
        4: { refName: 'bunk', controller: 'gree' },
        5: { refName: 'guest', controller: 'houghton' },
      },
    },
    circuits: {
      thermostat: {
        circuits: {
          7: { refName: 'bunkThermostat', name: 'Bunk' },
          8: { refName: 'guestThermostat', name: 'Guest' },
        },
      },
      ambientTemp: {
        circuits: { 3: { refName: 'bunkAmbient', name: 'Bunk' }, 4: { refName: 'guestAmbient', name: 'Guest' } },
      },
      moduleOptionStatus: {
        name: 'Climate Keys',
        circuits: {
          1: {
            refName: 'swingFan',
            name: 'Swing Fan',
            type: 'hvacUtilities',
            room: 'bunk',
            isGree: true,
            on: ['can,0x19FEA600,04,05,FF,FF,FF,FF,FF,FF'],
            off: ['can,0x19FEA600,04,01,FF,FF,FF,FF,FF,FF'],
          },
        },
      },
    },
    DGN: { status: { HEAT_PUMP_STATUS: 'FF9B', ROOF_FAN_STATUS_1: 'FEA7' } },
  },
} satisfies CoachFile
