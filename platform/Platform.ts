/** What the panel takes from the phone, tablet or browser it runs on: one member per thing, one file per member. */
export interface Platform {
  storage: KeyValueStore
  credentials: CredentialStore
  lifeCycle: LifeCycle
  device: DeviceInformation
  /** Whether the device has a network at all; whether that network reaches anything is for the caller to find out. */
  network: { readonly online: boolean }
  dialogs: Dialogs
  /** Opens the mail app with a mail that the owner may change, and sends or drops. */
  composeMail(mail: Mail): Promise<void>
  /** Opens the phone's dialler with a number. */
  dial(number: string): void
  /** Opens a page in the system's browser. */
  openSite(address: string): void
  page: Page
  /** As in a browser. */
  fetch: typeof fetch
  /** A data file of the app: "themes.json" from app/json, "avSetup/irCodes/direcTV.json" from public. */
  dataFile(name: string): Promise<unknown>
  /** A connection to a Socket.IO server, which is being opened, and opened again whenever it is lost. */
  openSocket(url: string, options?: SocketOptions): Socket
  ble: BleCentral
  /** The cloud's push service, with an account there. */
  openPushService(address: string, account: PushAccount): PushService
  /** Gives the token by which a push service reaches this phone; none where the owner doesn't want its messages. */
  registerForPush(): Promise<string | undefined>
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

export interface Mail {
  to: string[]
  cc: string[]
  subject: string
  body: string
}

export interface PushAccount {
  accessKeyId: string
  secretAccessKey: string
  region: string
}

/** Brings messages to phones. It gives topics and phones names of its own. */
export interface PushService {
  /** One that is there already is given again. */
  createTopic(name: string): Promise<string | undefined>
  /** Makes a phone known, by the token of its registration. */
  createEndpoint(application: string, token: string): Promise<string | undefined>
  /** Has a phone get what is published. */
  subscribe(topic: string, endpoint: string): Promise<void>
  publish(topic: string, text: string): Promise<void>
}

export interface Socket {
  readonly connected: boolean
  /** What the server calls this connection, while there is one. */
  readonly id: string | undefined
  /** Of the connection itself: "connect", "connect_error", "connect_timeout", "error" and "disconnect". */
  // biome-ignore lint/suspicious/noExplicitAny: each event has arguments of its own, which its handler declares
  on(event: string, handler: (...args: any[]) => void): void
  /**
   * What is sent before the connection is there leaves as soon as it is. A function at the end gets the server's answer.
   */
  emit(event: string, ...message: unknown[]): void
  /** Removes every handler. */
  off(): void
  /** Ends the connection for good, which is reported as "disconnect". */
  close(): void
}

export interface SocketOptions {
  /** Shares no connection with another socket to the same server. */
  forceNew?: boolean
  transports?: ('polling' | 'websocket')[]
}

/** Gets an error that nothing caught; true keeps the system from reporting it too. */
export type UncaughtErrorHandler = (
  message: string,
  url: string,
  line: number,
  column: number,
  error: unknown,
) => boolean

/** A style rule: a selector, and the values of some properties, as in "#1B75BC !important;". */
export interface StyleRule {
  name: string
  [property: string]: string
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
  /** Closes the on-screen keyboard: no field is being typed in any more. */
  hideKeyboard(): void
  showStatusBar(): void
  /** Android: gives the panel the place of the status bar, and keeps the navigation bar dark. */
  fullScreen(): Promise<void>
  /** Stops clicks and long presses from doing anything by themselves: the panel goes by touches. */
  ignoreClicks(): void
  /** Puts rules after all other styles; those that were there before move to the end. */
  restyle(rules: StyleRule[]): void
  /** Takes all of them back. */
  endStyles(): void
  /** The one handler of uncaught errors, in place of the one before. */
  handleUncaughtErrors(handler: UncaughtErrorHandler): void
}

/**
 * The device's Bluetooth adapter, as the one that finds modules and connects to them.
 *
 * Every operation answers through its callbacks, some more than once: a scan with each device found, a connection with its
 * loss, a subscription with each notification. UUIDs are in upper case, bytes travel as Base64. When a connection is lost,
 * as all are with the adapter, whatever was still asked of it fails.
 */
export interface BleCentral {
  /** Reports the state of the adapter now and whenever it changes. */
  initialize: BleOperation<{ request: boolean }, AdapterStatus>
  /**
   * Asks the owner for what keeps the adapter from being used. Its new state comes as a report. Where the system doesn't
   * ask, as on an iPhone, it opens the app's settings.
   */
  enable: BleOperation<undefined, unknown>
  /** What Android lets the app do with Bluetooth. It asks the owner first where `request` says so. */
  bluetoothPermission(request: boolean): Promise<PermissionState>
  /** Whether the app may scan, for which Android wants the right to know the location. */
  hasPermission: BleOperation<undefined, { hasPermission: boolean }>
  requestPermission: BleOperation<undefined, { requestPermission: boolean }>
  startScan: BleOperation<undefined, { status: 'scanStarted' } | ScanResult>
  stopScan: BleOperation<undefined, { status: string }>
  connect: BleOperation<BleDevice, { status: 'connected' | 'disconnected' }>
  requestConnectionPriority: BleOperation<BleDevice & { connectionPriority: 'high' }, unknown>
  discover: BleOperation<BleDevice & { clearCache: boolean }, { services: BleService[] }>
  subscribe: BleOperation<BleCharacteristic, { status: 'subscribed' } | { status: 'subscribedResult'; value: string }>
  unsubscribe: BleOperation<BleCharacteristic, unknown>
  /** With `type` "noResponse" the device does not confirm it. */
  write: BleOperation<BleCharacteristic & { value: string; type?: 'noResponse' }, unknown>
  disconnect: BleOperation<BleDevice, unknown>
  /** Frees what the device keeps for a connection. */
  close: BleOperation<BleDevice, unknown>
}

export type BleOperation<Parameters, Result> = (
  succeeded: (result: Result) => void,
  failed: (error: BleError) => void,
  parameters: Parameters,
) => void

export interface BleError {
  error: string
  message?: string
}

export interface AdapterStatus {
  /** "enabled" while the adapter is on. */
  status: string
}

/** "prompt-with-rationale": refused once, and may be asked for again. "denied": only the system's settings can grant it. */
export type PermissionState = 'granted' | 'prompt' | 'prompt-with-rationale' | 'denied'

export interface ScanResult {
  status: 'scanResult'
  address: string
  name?: string
  /** In dBm. */
  rssi: number
  /** The advertised services on iOS, the raw advertising data on Android. */
  advertisement: { serviceUuids?: string[] } | string
}

export interface BleDevice {
  address: string
}

export interface BleCharacteristic extends BleDevice {
  service: string
  characteristic: string
}

export interface BleService {
  uuid: string
  characteristics: { uuid: string }[]
}
