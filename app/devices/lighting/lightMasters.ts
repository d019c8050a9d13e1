import type { Light, LightGroups, MasterAdditions, MasterState } from './Light'
import { commands, levels } from './lightCommands'
import type { LightSvc } from './lightSvc'

/** The command and level by which a master switches. "on" brings back the levels that the lights had before "off". */
const switching: Record<MasterState, [command: number, value: number]> = {
  on: [commands.level, levels.recall],
  off: [commands.memoryOff, levels.none],
}
const fullOn = [commands.on, levels.full] as const

/** The masters, which switch all lights of a room or of a location such as "interior". */
export const lightMasters = {
  /** Switches a location, and with it the lights that belong to every location. */
  toggleMaster(this: LightSvc, location: string, state: MasterState): void {
    const { [location]: groups, masterExt, masterOff } = this.lightMasterGroups.location
    if (!sendCustom(this, 'pressRelease', state)) switchGroups(this, groups, ...switching[state])
    if (!this.customLightMaster?.[state]) {
      switchGroups(this, masterExt, ...switching[state])
      if (state === 'off') switchGroups(this, masterOff, ...switching[state])
    }
    driveAdditions(this, this.lightMasterAdditions, state)
  },

  fullOnMaster(this: LightSvc, location: string): void {
    const groups = this.lightMasterGroups.location[location]
    if (!sendCustom(this, 'hold', 'on')) switchGroups(this, groups, ...fullOn)
    driveAdditions(this, this.lightMasterAdditions, 'on')
  },

  toggleRoom(this: LightSvc, room: string, state: MasterState): void {
    switchRoom(this, room, state, switching[state])
  },

  fullOnRoom(this: LightSvc, room: string, state: MasterState): void {
    switchRoom(this, room, state, fullOn)
  },
}

/** The lights of the room "special" come fully on with every touch of any room's master. */
function switchRoom(
  lightSvc: LightSvc,
  room: string,
  state: MasterState,
  [command, value]: readonly [number, number],
): void {
  const { [room]: groups, special } = lightSvc.lightMasterGroups.room
  switchGroups(lightSvc, groups, command, value, room)
  switchGroups(lightSvc, special, ...fullOn)
  driveAdditions(lightSvc, lightSvc.roomMasterAdditions?.[room], state)
}

/** Commands each light of some groups, except those that the master of the room leaves alone. */
function switchGroups(lightSvc: LightSvc, groups: LightGroups = {}, command: number, value: number, room = ''): void {
  const excluded = lightSvc.roomMasterExclusions?.[room]?.lights
  for (const refName of Object.values(groups).flat()) {
    const light = lightSvc.lights[refName]
    if (excluded?.includes(refName) || !isSwitchable(lightSvc, light)) continue
    lightSvc.setLightInstance(light, value, command, durationOf(light))
  }
}

/** A hidden light is left alone, unless it is the second half of a light with two circuits, "sconce" and "sconceA". */
function isSwitchable({ services }: LightSvc, { hide, refName }: Light): boolean {
  return hide !== true || (refName.endsWith('A') && services.RootState.circuits[refName.slice(0, -1)] !== undefined)
}

/** Sends what the configuration has in place of the light master's own commands, and tells whether it has anything. */
function sendCustom(
  { customLightMaster, services }: LightSvc,
  event: 'hold' | 'pressRelease',
  state: MasterState,
): boolean {
  const lists = Object.values(customLightMaster?.[state]?.[event] ?? {})
  for (const list of lists) services.dgnSvc.canHandler(list)
  return lists.length > 0
}

/** Drives the circuits that the configuration has a master switch after its lights. */
function driveAdditions({ services }: LightSvc, additions: MasterAdditions | undefined, state: MasterState): void {
  for (const [refName, action] of Object.entries(additions?.[state] ?? {})) services.dgnSvc.configCan(refName, action)
}

/** How long a timed light stays on: the fifth byte of the first command that a tap on it sends. */
function durationOf({ pressRelease }: Light): number | undefined {
  if (!Array.isArray(pressRelease)) return undefined
  const duration = Number.parseInt(String(pressRelease[0]).split(',0x')[6], 16)
  return Number.isNaN(duration) ? undefined : duration
}
