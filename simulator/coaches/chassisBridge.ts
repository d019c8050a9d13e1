/*
 * Describes a coach with a chassis bridge of the type midCity, and gives the numbers of the
 * messages about its engine, fuel, doors and device data.
 */
import { ChassisBridge } from '../coach/ChassisBridge'
import type { CoachFile } from '../coach/CoachFile'

export default {
  about: 'Has a bridge to its chassis: turn the ignition on, release the park brake.',
  families: [ChassisBridge],
  configuration: {
    power: { dcPower: { chassis: { chassisBridge: { type: 'midCity' } } } },
    DGN: {
      status: {
        CHASSIS_BRIDGE_ENGINE_STATUS: 'FFDC',
        CHASSIS_BRIDGE_STATUS: 'FFF4',
        CHASSIS_BRIDGE_FUEL_STATUS: 'FEA8',
        CHASSIS_BRIDGE_DOOR_STATUS: 'FEE5',
        CHASSIS_BRIDGE_DEVICE_DATA: 'EBFF',
      },
    },
  },
} satisfies CoachFile
