import type { Services } from '../services'
import type { BackendSvc } from './backendSvc'

const INTERVAL = 5000
/** How long a server has for its answer. */
const TIME_OUT = 10_000

/** Finds out time and again whether the remote link would work, for which phone, cloud and module must all be on line. */
export function startProbes(service: BackendSvc): void {
  repeat(service.services, () => probeInternet(service))
  repeat(service.services, () => probeServer(service))
}

/** What the remote link needs, and what the owner reads where it is missing. */
const needs = {
  internetConnection:
    'Your phone/tablet is not connected to the internet. Please verify your internet connection and try again.',
  serverConnection:
    'The Halvorn Cloud is currenly offline. We are working to resolve this as fast as possible. Sorry for the inconvience!',
  moduleConnection:
    'Your Vardane module is not connected to the cloud! As of 10/14/24 all modules will require a firmware update to connect remotely.',
}

export const connectionProbes = {
  /** Goes over to the other link, or tells what the remote one is known to lack. */
  checkIfReadyForRemote(this: BackendSvc): void {
    const { SocketSvc, webSocketSvc } = this.services
    const missing = (Object.keys(needs) as (keyof typeof needs)[]).find(need => this[need] === false)
    webSocketSvc.moduleNotConnectedToCloud = missing === 'moduleConnection'
    if (missing) webSocketSvc.alertFunction(needs[missing])
    else SocketSvc.switchConnection()
  },

  /** Tells whether the cloud answers, and notes what it says of the paired module. */
  async checkServerStatus(this: BackendSvc): Promise<boolean> {
    const { RootState, bleSocketSvc, build } = this.services
    const server = RootState.serverSelection === 'dev' ? build.developmentStatusServer : build.statusServer
    const module = bleSocketSvc.cloudName
    const answer = module ? await ask(this.services, `${server}/${encodeURIComponent(module)}`) : undefined
    const isConnected = (answer as { connected?: unknown } | null | undefined)?.connected === true
    this.moduleConnection = this.internetConnection ? isConnected : null
    return answer !== undefined
  },
}

/** Runs a probe at every interval, save while its last run is still open. */
function repeat({ timers }: Services, probe: () => Promise<void>): void {
  let isOpen = false
  timers.every(INTERVAL, async () => {
    if (isOpen) return
    isOpen = true
    await probe()
    isOpen = false
  })
}

async function probeInternet(service: BackendSvc): Promise<void> {
  const { build, platform } = service.services
  const answer = await ask(service.services, build.internetProbe)
  service.internetConnection = answer !== undefined && platform.network.online
  if (service.internetConnection) return
  service.serverConnection = null
  service.moduleConnection = null
}

async function probeServer(service: BackendSvc): Promise<void> {
  const answers = await service.checkServerStatus()
  service.serverConnection = service.internetConnection ? answers : null
}

/** The JSON that a server answers, null if it is something else, and undefined if the request fails. */
async function ask({ platform, timers }: Services, address: string): Promise<unknown> {
  try {
    return await timers.within(TIME_OUT, async signal => {
      const answer = await platform.fetch(address, { cache: 'no-store', signal })
      return answer.ok ? await answer.json().catch(() => null) : undefined
    })
  } catch {
    return undefined
  }
}
