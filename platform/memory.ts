import { MemoryBle } from './memoryBle'
import type {
  CredentialStore,
  KeyValueStore,
  LifeCycleEvent,
  Mail,
  Platform,
  Socket,
  SocketOptions,
  StyleRule,
  UncaughtErrorHandler,
} from './Platform'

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

/** A socket whose server is the test: `receive('connect')` opens it, `sent` holds what the panel emitted. */
export class MemorySocket implements Socket {
  connected = false
  id: string | undefined
  sent: unknown[][] = []
  #handlers: [event: string, handler: (...args: unknown[]) => void][] = []

  constructor(
    readonly url: string,
    readonly options: SocketOptions = {},
  ) {}

  on(event: string, handler: (...args: unknown[]) => void): void {
    this.#handlers.push([event, handler])
  }

  emit(...message: unknown[]): void {
    this.sent.push(message)
  }

  off(): void {
    this.#handlers = []
  }

  close(): void {
    if (this.connected) this.receive('disconnect', 'io client disconnect')
  }

  receive(event: string, ...args: unknown[]): void {
    if (event === 'connect' || event === 'disconnect') {
      this.connected = event === 'connect'
      this.id = this.connected ? 'test-socket' : undefined
    }
    for (const [name, handler] of this.#handlers) if (name === event) handler(...args)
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
  /** The rules that were added to the page's style, latest last. */
  styles: StyleRule[][] = []
  /** Every socket that was opened. */
  sockets: MemorySocket[] = []
  /** What an error that nothing caught would go to. */
  uncaught: UncaughtErrorHandler = () => false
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

  /** Every mail that was opened in the mail app. */
  mails: Mail[] = []
  composeMail = async (mail: Mail) => void this.mails.push(mail)
  /** Every number that was dialled. */
  dialled: string[] = []
  dial = (number: string) => void this.dialled.push(number)
  /** Every page that was opened in the browser. */
  sites: string[] = []
  openSite = (address: string) => void this.sites.push(address)

  page = {
    width: 1280,
    height: 800,
    nextFrame: (draw: () => void) => void this.#frames.push(draw),
    restart: () => void this.restarts++,
    fixTextSize: async () => {},
    quietKeyboard: () => {},
    hideKeyboard: () => {},
    showStatusBar: () => {},
    fullScreen: async () => {},
    ignoreClicks: () => {},
    restyle: (rules: StyleRule[]) => void this.styles.push(rules),
    endStyles: () => void this.styles.splice(0),
    handleUncaughtErrors: (handler: UncaughtErrorHandler) => {
      this.uncaught = handler
    },
  }

  ble = new MemoryBle()

  /** Neither is there, unless a test gives its own. */
  openPushService: Platform['openPushService'] = () => {
    throw new Error('No push service')
  }
  registerForPush: Platform['registerForPush'] = async () => undefined

  openSocket(url: string, options?: SocketOptions): MemorySocket {
    const socket = new MemorySocket(url, options)
    this.sockets.push(socket)
    return socket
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
