import type { Socket, UncaughtErrorHandler } from '../../platform/Platform'
import { Service } from './Service'

const levels = ['log', 'warn', 'error', 'debug'] as const
type Level = (typeof levels)[number]

/** Sends the log to a support room while the owner asks for help, and puts uncaught errors into the log. */
export class RemoteHelp extends Service {
  /** Every log line is also for the support room. */
  remoteHelpOn = false
  room: string | null = null
  #connection: Socket | undefined
  readonly #joining = this.services.timers.create()

  /** Called before any other service exists, so that nothing is logged past it. Goes on with a session that a restart cut. */
  start(): void {
    const { platform } = this.services
    platform.page.handleUncaughtErrors(logUncaughtError)
    for (const level of levels) this.#tap(level)
    this.remoteHelpOn = Boolean(platform.storage.get('remoteHelp'))
    if (this.remoteHelpOn) this.connectToAzure()
  }

  /** Begins a session, which goes on after a restart. */
  open(room: string): void {
    const { storage } = this.services.platform
    storage.set('remoteHelp', 'true')
    storage.set('remoteHelpRoom', room)
    this.connectToAzure()
    this.remoteHelpOn = true
  }

  /** Opens the stream to the stored room, and joins it anew whenever the connection was lost. */
  connectToAzure(): void {
    const { platform, build } = this.services
    this.#close()
    this.room = platform.storage.get('remoteHelpRoom')
    const connection = platform.openSocket(build.remoteHelpServer, { forceNew: true })
    connection.on('connect', () => {
      console.log('WORKED')
      this.#joining.after(100, () => {
        console.log(`JOINING: ${this.room}`)
        connection.emit('join', { channel: this.room })
      })
    })
    connection.on('disconnectClient', () => {
      console.error('remote failed')
      this.clearRemoteHelp()
      this.services.RootState.apply()
    })
    this.#connection = connection
  }

  /** Ends the session. */
  clearRemoteHelp(): void {
    const { storage } = this.services.platform
    this.#connection?.emit('leave', { channel: this.room })
    this.#close()
    this.remoteHelpOn = false
    storage.remove('remoteHelp')
    storage.remove('remoteHelpRoom')
  }

  #close(): void {
    this.#joining.stop()
    this.#connection?.off()
    this.#connection?.close()
    this.#connection = undefined
  }

  #tap(level: Level): void {
    const print = console[level]
    console[level] = (line: unknown) => {
      print.call(console, line)
      // Lines from before the connection are dropped: a coach without internet would collect them without end.
      if (this.remoteHelpOn && this.#connection?.connected) this.#connection.emit('logEmitter', recordOf(level, line))
    }
  }
}

/** Debug lines are CAN traffic, "1FEDA:80:01 FF ...". */
function recordOf(level: Level, line: unknown) {
  const text = textOf(line)
  if (level !== 'debug') return { data: text, type: level }
  const [DGN, SA, CAN] = text.split(':')
  return { data: { DGN, SA, CAN }, type: 'CAN' }
}

function textOf(line: unknown): string {
  if (typeof line === 'string') return line
  try {
    return line instanceof Error ? `${line.stack ?? line}` : (JSON.stringify(line) ?? String(line))
  } catch {
    return 'A value that has no text form'
  }
}

const logUncaughtError: UncaughtErrorHandler = (message, url, line, column, error) => {
  const parts = [`Error: ${message}`, `url: ${url}`, `line: ${line}`]
  if (column) parts.push(`column: ${column}`)
  if (error) parts.push(`error: ${textOf(error)}`)
  console.error(parts.join('\n'))
  return true
}
