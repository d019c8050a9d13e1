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
    // None was chosen so far, or the configuration that had it was replaced.
    if (active.length > 0 && !active.some(({ name }) => name === this.currentLightZone)) {
      this.currentLightZone = active[0].name
    }
    return this.services.dgnSvc.applyConditional(active) as RoomRecord[]
  },

  /** The lights of the current room; all of them in a coach without rooms. */
  getCurrentLights(this: LightSvc): Light[] {
    const { disableOptions } = this.services.dgnSvc
    const lights = Object.values(this.lights)
    for (const light of lights) {
      const option = disableOptions[light.refName]
      if (option) light.hide = option.state
    }
    this.setDynamicLights()
    return this.lightButtons ? lights.filter(({ room }) => room === this.currentLightZone) : lights
  },

  /** Gives every light what the current floor plan says of it. */
  setDynamicLights(this: LightSvc): void {
    const { selectedFloorPlan } = this.services.RootState
    for (const light of Object.values(this.lights)) {
      const given = (field: string) => light[`${selectedFloorPlan}${field}`]
      for (const field of floorPlanFields) if (given(field) !== undefined) light[field] = given(field)
      light.lightName = (given('name') as string | undefined) ?? light.name
      this.moveLight(light, given('room') as string | undefined)
    }
  },

  /** Puts a light into another room and under its master, unless the coach lacks that room. */
  moveLight(this: LightSvc, light: Light, room = light.room): void {
    const { [room ?? '']: target, [light.room ?? '']: groups = {} } = this.lightMasterGroups.room
    if (!target || room === light.room) return
    const [firstGroup] = Object.values(target)
    for (const group of Object.values(groups)) {
      const position = group.indexOf(light.refName)
      if (position >= 0) firstGroup.push(...group.splice(position, 1))
    }
    light.room = room
  },
}
