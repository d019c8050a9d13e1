import { fieldOf } from '../../../common/records'
import type { RoomRecord } from '../../config/CoachConfig'
import { hide } from '../../core/filters'
import type { Light } from './Light'
import type { LightSvc } from './lightSvc'

/** The fields of a light that a floor plan may set: "Mpriority" is its `priority` in the floor plan M. */
const floorPlanFields = ['priority', 'hide', 'diagName', 'dimmable']

/** The rooms of the light screen and the lights in them. */
export const lightRooms = {
  /** The rooms with a light to show. One that had such a light stays, even if it is hidden later. */
  getLightButtons(this: LightSvc): RoomRecord[] {
    this.setDynamicLights()
    const active = this.activeLightButtons
    const rooms = hide(Object.values(this.lights)).map(({ room }) => room)
    for (const button of this.lightButtons ?? []) {
      if (rooms.includes(button.name) && !active.some(({ name }) => name === button.name)) active.push(button)
    }
    const buttons = this.services.evalSvc.applyConditional(active) as RoomRecord[]
    const shown = hide(buttons)
    // None was chosen so far, or the one that was is gone.
    if (shown.length > 0 && !shown.some(({ name }) => name === this.currentLightZone)) {
      this.currentLightZone = shown[0].name
    }
    return buttons
  },

  /** The lights of the current room; all of them in a coach without rooms. */
  getCurrentLights(this: LightSvc): Light[] {
    this.setDynamicLights()
    const lights = Object.values(this.lights)
    return this.lightButtons?.length ? lights.filter(({ room }) => room === this.currentLightZone) : lights
  },

  /** Gives every light what the coach's options and its floor plan say of it. */
  setDynamicLights(this: LightSvc): void {
    const { RootState, dgnSvc } = this.services
    // Made once: this runs for every redraw.
    const ofFloorPlan = (field: string) => `${RootState.selectedFloorPlan}${field}`
    const [name, room] = [ofFloorPlan('name'), ofFloorPlan('room')]
    const fields = floorPlanFields.map(field => [field, ofFloorPlan(field)])
    for (const light of Object.values(this.lights)) {
      const option = dgnSvc.disableOptions[light.refName]
      if (option) light.hide = option.state
      for (const [field, own] of fields) {
        const given = fieldOf(light, own)
        if (given !== undefined) Object.assign(light, { [field]: given })
      }
      light.lightName = String(fieldOf(light, name) || light.name || light.refName)
      const ownRoom = fieldOf(light, room)
      if (ownRoom) moveLight(this, light, String(ownRoom))
    }
  },
}

/** Puts a light into another room and under its master, unless the coach lacks that room. */
function moveLight({ lightMasterGroups }: LightSvc, light: Light, room: string): void {
  const { [room]: target, [light.room ?? '']: groups = {} } = lightMasterGroups.room
  if (!target || room === light.room) return
  const [firstGroup] = Object.values(target)
  for (const group of Object.values(groups)) {
    const position = group.indexOf(light.refName)
    if (position >= 0) firstGroup.push(...group.splice(position, 1))
  }
  light.room = room
}
