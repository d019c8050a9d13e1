import type { CredentialStore, KeyValueStore, LifeCycleEvent, Platform } from './Platform'

export function memoryStore(stored: Record<string, string> = {}): KeyValueStore {
  const texts = new Map(Object.entries(stored))
  return {
    get: key => texts.get(key) ?? null,
    set: (key, value) => void texts.set(key, value),
    remove: key => void texts.delete(key),
    keys: () => [...texts.keys()],
  }
}

function memoryCredentials(): CredentialStore {
  const store = memoryStore()
  return {
    get: store.get,
    set: async (name, value) => (value === null ? store.remove(name) : store.set(name, value)),
  }
}

/** A platform that lives in memory and does only what a test tells it: `raise('pause')`, `showFrame()`. */
export class MemoryPlatform implements Platform {
  storage: KeyValueStore
  credentials = memoryCredentials()
  network = { online: true }
  device = {
    platform: 'web' as 'ios' | 'android' | 'web',
    uuid: 'test-device',
    name: 'Test',
    model: 'Test',
    osVersion: '1',
    appVersion: '1.0.0',
  }

  /** Every text that was shown; `confirm` answers with `answer`. */
  shown: string[] = []
  answer = true
  restarts = 0
  #handlers = new Map<LifeCycleEvent, (() => void)[]>()
  #frames: (() => void)[] = []

  /** `files` are data files by name; any other counts as missing. */
  constructor({ stored = {}, files = {} }: { stored?: Record<string, string>; files?: Record<string, unknown> } = {}) {
    this.storage = memoryStore(stored)
    this.dataFile = async name => {
      if (!(name in files)) throw new Error(`No data file ${name}`)
      return structuredClone(files[name])
    }
  }

  dataFile: Platform['dataFile']
  fetch: Platform['fetch'] = async () => {
    throw new TypeError('No network')
  }

  lifeCycle = {
    on: (event: LifeCycleEvent, handler: () => void) => {
      this.#handlers.set(event, [...(this.#handlers.get(event) ?? []), handler])
    },
    isActive: async () => true,
  }

  dialogs = {
    alert: async (text: string) => void this.shown.push(text),
    confirm: async (text: string) => {
      this.shown.push(text)
      return this.answer
    },
  }

  page = {
    width: 1280,
    height: 800,
    nextFrame: (draw: () => void) => void this.#frames.push(draw),
    restart: () => void this.restarts++,
    fixTextSize: async () => {},
    quietKeyboard: () => {},
    showStatusBar: () => {},
  }

  raise(event: LifeCycleEvent): void {
    for (const handler of this.#handlers.get(event) ?? []) handler()
  }

  /** Draws what waits for the next display frame; tells how many draws that were. */
  showFrame(): number {
    const frames = this.#frames.splice(0)
    for (const draw of frames) draw()
    return frames.length
  }
}
