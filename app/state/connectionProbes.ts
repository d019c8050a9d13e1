import type { BackendSvc } from './backendSvc'

const INTERVAL = 5000
/** How long a server has for its answer. */
const TIME_OUT = 10_000

/** Find out time and again whether the remote link would work, for which phone, cloud and module must all be on line. */
export const connectionProbes = {
  startProbes(this: BackendSvc): void {
    this.repeat(() => this.probeInternet())
    this.repeat(() => this.probeServer())
  },

  /** Runs a probe at every interval, save while its last run is still open. */
  repeat(this: BackendSvc, probe: () => Promise<void>): void {
    let isOpen = false
    this.services.timers.every(INTERVAL, async () => {
      if (isOpen) return
      isOpen = true
      await probe()
      isOpen = false
      this.services.RootState.apply()
    })
  },

  async probeInternet(this: BackendSvc): Promise<void> {
    const { build, platform } = this.services
    const answer = await this.ask(build.internetProbe)
    this.internetConnection = answer !== undefined && platform.network.online
    if (this.internetConnection) return
    this.serverConnection = null
    this.moduleConnection = null
  },

  async probeServer(this: BackendSvc): Promise<void> {
    const answers = await this.checkServerStatus()
    this.serverConnection = this.internetConnection ? answers : null
  },

  /** Tells whether the cloud answers, and notes what it says of the paired module. */
  async checkServerStatus(this: BackendSvc): Promise<boolean> {
    const { RootState, bleSocketSvc, build } = this.services
    const server = RootState.serverSelection === 'dev' ? build.developmentStatusServer : build.statusServer
    const module = bleSocketSvc.BLEName?.replace('VARD-', 'VARDANE-')
    const answer = module ? await this.ask(`${server}/${encodeURIComponent(module)}`) : undefined
    const isConnected = (answer as { connected?: unknown } | null | undefined)?.connected === true
    this.moduleConnection = this.internetConnection === true && isConnected
    return answer !== undefined
  },

  /** The JSON that a server answers, null if it is something else, and undefined if the request fails. */
  async ask(this: BackendSvc, address: string): Promise<unknown> {
    const { platform, timers } = this.services
    try {
      return await timers.within(TIME_OUT, async signal => {
        const answer = await platform.fetch(address, { cache: 'no-store', signal })
        return answer.ok ? await answer.json().catch(() => null) : undefined
      })
    } catch {
      return undefined
    }
  },
}
