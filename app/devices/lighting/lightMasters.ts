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
    if (!this.processCustomMaster('pressRelease', state)) this.processGroups(groups, ...switching[state])
    if (!this.customLightMaster?.[state]) {
      this.processGroups(masterExt, ...switching[state])
      if (state === 'off') this.processGroups(masterOff, ...switching[state])
    }
    this.processAdditions(this.lightMasterAdditions, state)
  },

  fullOnMaster(this: LightSvc, location: string): void {
    const groups = this.lightMasterGroups.location[location]
    if (!this.processCustomMaster('hold', 'on')) this.processGroups(groups, ...fullOn)
    this.processAdditions(this.lightMasterAdditions, 'on')
  },

  toggleRoom(this: LightSvc, room: string, state: MasterState): void {
    this.switchRoom(room, state, switching[state])
  },

  fullOnRoom(this: LightSvc, room: string, state: MasterState): void {
    this.switchRoom(room, state, fullOn)
  },

  /** Switches a room. The lights of the room "special" come fully on with every touch of any room's master. */
  switchRoom(this: LightSvc, room: string, state: MasterState, [command, value]: readonly [number, number]): void {
    const { [room]: groups, special } = this.lightMasterGroups.room
    this.processGroups(groups, command, value, room)
    this.processGroups(special, ...fullOn)
    this.processAdditions(this.roomMasterAdditions?.[room], state)
  },

  /** Commands each light of some groups, except those that the master of the room leaves alone. */
  processGroups(this: LightSvc, groups: LightGroups = {}, command: number, value: number, room = ''): void {
    const excluded = this.roomMasterExclusions?.[room]?.lights
    for (const refName of Object.values(groups).flat()) {
      const light = this.lights[refName]
      if (excluded?.includes(refName) || !this.isSwitchable(light)) continue
      this.setLightInstance(light, value, command, durationOf(light))
    }
  },

  /** A hidden light is left alone, unless it is the second half of a light with two circuits, "sconce" and "sconceA". */
  isSwitchable(this: LightSvc, { hide, refName }: Light): boolean {
    const { circuits } = this.services.RootState
    return hide !== true || (refName.endsWith('A') && circuits[refName.slice(0, -1)] !== undefined)
  },

  /** Sends what the configuration has in place of the light master's own commands, and tells whether it has anything. */
  processCustomMaster(this: LightSvc, event: 'hold' | 'pressRelease', state: MasterState): boolean {
    const lists = Object.values(this.customLightMaster?.[state]?.[event] ?? {})
    for (const list of lists) this.services.dgnSvc.canHandler(list)
    return lists.length > 0
  },

  /** Drives the circuits that the configuration has a master switch after its lights. */
  processAdditions(this: LightSvc, additions: MasterAdditions | undefined, state: MasterState): void {
    for (const [refName, action] of Object.entries(additions?.[state] ?? {})) {
      this.services.dgnSvc.configCan(refName, action)
    }
  },
}

/** How long a timed light stays on: the fifth byte of the first command that a tap on it sends. */
function durationOf({ pressRelease }: Light): number | undefined {
  if (!Array.isArray(pressRelease)) return undefined
  const duration = Number.parseInt(String(pressRelease[0]).split(',0x')[6], 16)
  return Number.isNaN(duration) ? undefined : duration
}
