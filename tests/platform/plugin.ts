import { WebPlugin } from '@capacitor/core'

/** What stands in for a plugin of the phone where there is none. Its operations can be given other answers. */
export async function standIn<Plugin>(plugin: Plugin): Promise<Plugin> {
  Object.assign(WebPlugin.prototype, {
    self() {
      return this
    },
  })
  return (plugin as { self(): Promise<Plugin> }).self()
}
