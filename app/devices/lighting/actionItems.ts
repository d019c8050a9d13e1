import { type ActionItem, DIMMER, type MasterState } from './Light'
import { commands } from './lightCommands'
import type { LightSvc } from './lightSvc'

/** The action buttons of the home screen, which may also set the brightness of lights. */
export const actionItems = {
  processActionItem(this: LightSvc, action: ActionItem, mode: MasterState): void {
    action.state = mode === 'on'
    this.services.dgnSvc.canHandler(action[mode])
    for (const rule of Object.values(action.conditionals ?? {})) {
      const change = rule.refName === 'customBrightness' && rule[mode]
      if (change) setBrightness(this, change.lightCircuits, Number.parseInt(change.brightness, 10), mode)
    }
  },
}

/** Sets those of the lights that are on to a level in percent. */
function setBrightness(lightSvc: LightSvc, lightCircuits: number[], level: number, mode: MasterState): void {
  const command = mode === 'on' ? commands.level : commands.on
  for (const number of lightCircuits) {
    for (const { circuit, state } of Object.values(lightSvc.lights)) {
      if (circuit === number && state) lightSvc.sendCommand(DIMMER, number, level * 2, command)
    }
  }
}
