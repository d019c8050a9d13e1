/** What the panel takes from the phone, tablet or browser it runs on: one member per thing, one file per member. */
export interface Platform {
  storage: KeyValueStore
  credentials: CredentialStore
  lifeCycle: LifeCycle
  device: DeviceInformation
  /** Whether the device has a network at all; whether that network reaches anything is for the caller to find out. */
  network: { readonly online: boolean }
  dialogs: Dialogs
  page: Page
  /** As in a browser. */
  fetch: typeof fetch
  /** A data file of the app (app/json) by its name, such as "themes.json". */
  dataFile(name: string): Promise<unknown>
}

/** Texts that survive a restart. All are in memory before the panel starts, so reading never waits. */
export interface KeyValueStore {
  get(key: string): string | null
  set(key: string, value: string): void
  remove(key: string): void
  keys(): string[]
}

/** Secrets, kept by the device's own protected store. They too are in memory before the panel starts. */
export interface CredentialStore {
  get(name: string): string | null
  /** Fulfilled once the device has confirmed it. */
  set(name: string, value: string | null): Promise<void>
}

export type LifeCycleEvent = 'ready' | 'pause' | 'resume'

export interface LifeCycle {
  /** A handler of "ready" that comes after the event is called at once. */
  on(event: LifeCycleEvent, handler: () => void): void
  /** Whether the app is in the foreground. */
  isActive(): Promise<boolean>
}

export interface DeviceInformation {
  platform: 'ios' | 'android' | 'web'
  /** Stays the same for this installation. */
  uuid: string
  name: string
  model: string
  osVersion: string
  appVersion: string
}

export interface Dialogs {
  alert(text: string): Promise<void>
  confirm(text: string): Promise<boolean>
}

/** The page that holds the panel. */
export interface Page {
  readonly width: number
  readonly height: number
  /** Calls back when the display is about to show its next frame. */
  nextFrame(draw: () => void): void
  /** Loads the app anew. */
  restart(): void
  /** Stops the system's text size from scaling the panel. Rejected where the system has no such setting. */
  fixTextSize(): Promise<void>
  /** Hides the bar above the keyboard and stops the keyboard from scrolling the page, where there is one. */
  quietKeyboard(): void
  showStatusBar(): void
}
