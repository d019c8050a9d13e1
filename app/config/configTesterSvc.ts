import type { UncaughtErrorHandler } from '../../platform/Platform'
import { Service } from '../core/Service'
import type { Services } from '../services'
import type { CoachConfig, ConfigEnvelope } from './CoachConfig'
import { faultsOf } from './configTests'
import { ownFile } from './downloads'
import { severities } from './findings'

interface TestedCoach {
  manufacturer: string
  ver: string
  model: string
  floorplan: string
}

/** How the configuration of a coach did. */
export interface TestSummary extends TestedCoach {
  score: number
  scoreColor: string
}

/** The points that a configuration begins with, and the mark of a coach that nobody knows. */
const [BEST, UNKNOWN] = [100, 101]
/** In seconds: how long a configuration may take to come, once it is no longer being downloaded. */
const PATIENCE = 10

/** Looks for faults in configurations, for those who write them. Its findings are those of `SocketSvc`. */
export class ConfigTesterSvc extends Service {
  /** What is left of the points, and its colour. */
  score = BEST
  scoreColor: string | undefined = 'rgba(255,255,255,0.1)'
  /** The version of the configuration that was tested last. */
  floorplan: string | undefined
  finishedTesting = false
  /** The configuration that is to be tested has yet to come. */
  waiting = false
  /** The test of all coaches is to end. */
  stopTesting = false
  testAllResults: TestSummary[] = []
  /** The results of coaches that are known to be different. */
  exclusionList: TestSummary[] = []
  #exempt: TestedCoach[] = []
  readonly #next = this.services.timers.create()

  constructor(services: Services) {
    super(services)
    services.platform.page.handleUncaughtErrors((...error) => this.#takeError(...error))
    if (services.build.configBuildMode) this.#readExempt()
  }

  async #readExempt(): Promise<void> {
    try {
      this.#exempt = (await ownFile(this.services, 'exclusionList.json')) as TestedCoach[]
    } catch {
      console.error('Download Error.')
    }
  }

  /** While configurations are tested, an error of the panel is a finding. One of the Bluetooth plugin never matters. */
  #takeError(...[message, url, line, column, error]: Parameters<UncaughtErrorHandler>): boolean {
    const { configLoaderSvc } = this.services
    if (/script error/i.test(message)) {
      console.warn('Script error')
      return false
    }
    if (/bluetoothle/i.test(message)) return true
    if (!configLoaderSvc.configTestMode) return false
    const parts = { Message: message, URL: url, Line: line, Column: column, 'Error object': JSON.stringify(error) }
    const object = Object.entries(parts).map(part => part.join(': '))
    configLoaderSvc.reportCircuit(object.join(' - '), url, String(line), 100, severities.grave)
    console.error(`${message} ${url} ${line}`)
    return true
  }

  /** Tests the configuration of the coach that was chosen last, alone or as one of all coaches. */
  checkFloorplan(isOneOfAll: boolean): void {
    const { configLoaderSvc } = this.services
    configLoaderSvc.testAllConfigs = isOneOfAll
    configLoaderSvc.configTestMode = true
    this.score = BEST
    this.scoreColor = undefined
    this.finishedTesting = false
    this.waiting = true
    this.#await(PATIENCE)
  }

  #await(patience: number): void {
    const { Settings, configLoaderSvc } = this.services
    const { config, savingData, testAllConfigs } = configLoaderSvc
    const envelope = testAllConfigs ? config : (JSON.parse(Settings.cachedFloorPlan ?? 'null') as ConfigEnvelope | null)
    if (savingData) {
      this.#next.after(1000, () => this.#await(patience))
    } else if (envelope) {
      this.waiting = false
      this.#test(envelope.data)
    } else if (patience > 0 && !testAllConfigs) {
      this.#next.after(1000, () => this.#await(patience - 1))
    } else {
      this.waiting = false
      configLoaderSvc.reportOnly({ object: 'FAIL', type: 'Failure', error: 'Download Failed', score: 100 })
      if (testAllConfigs) this.#file(this.#summarize())
    }
  }

  #test(config: CoachConfig): void {
    const { configLoaderSvc } = this.services
    this.floorplan = config.version
    for (const [object, score, error] of faultsOf(this.services, config)) {
      const { type } = object as { type?: string }
      configLoaderSvc.reportCircuit(object, type, error, score, severityOf(score))
    }
    const summary = this.#summarize()
    this.score = summary.score
    this.scoreColor = summary.scoreColor
    if (configLoaderSvc.testAllConfigs) {
      this.#file(summary)
    } else {
      this.#next.after(1000, () => {
        this.finishedTesting = true
      })
    }
  }

  #summarize(): TestSummary {
    const { RootState, SocketSvc } = this.services
    const { manufacturer = 'Unknown', ver = 'Unknown', make = 'Unknown' } = RootState.coach
    const coach = { manufacturer, ver: String(ver), model: make, floorplan: RootState.selectedFloorPlan ?? 'Unknown' }
    let score = BEST
    for (const { object, error, score: points } of SocketSvc.compiledErrors) {
      if (error === 'Coach ID Error') {
        // "Error: 1-0-0-9-ff" begins with the version.
        const floorplan = String(object)
        Object.assign(coach, { floorplan, ver: `V${floorplan.charAt('Error: '.length)}` })
        score = UNKNOWN
      } else {
        score -= points
      }
    }
    score = Math.max(0, score)
    return { ...coach, score, scoreColor: colorOf(score) }
  }

  /** A configuration that serves several coaches is listed once. */
  #file(summary: TestSummary): void {
    const { manufacturer, ver, model, floorplan } = summary
    const last = this.testAllResults.at(-1)
    const isExempt = this.#exempt.some(
      coach =>
        coach.manufacturer === manufacturer &&
        coach.ver === ver &&
        coach.model === model &&
        coach.floorplan === floorplan,
    )
    if (isExempt) this.exclusionList.push(summary)
    else if (floorplan.includes('Error') || last?.floorplan !== floorplan || last.ver !== ver) {
      this.testAllResults.push(summary)
    }
  }

  /** Ends the test of all coaches at its next step. */
  stopTest(): void {
    this.stopTesting = true
    this.services.timers.after(2000, () => {
      this.stopTesting = false
    })
  }

  /** Mails the results of all coaches, the worst first. */
  exportThoughEmail(): void {
    const { build, dgnSvc } = this.services
    const results = [...this.testAllResults].sort((one, other) => one.score - other.score)
    const scores = results.map(({ manufacturer, ver, model, floorplan, score }) => ({
      [`${manufacturer} ${ver} ${model} ${floorplan}`]: score,
    }))
    dgnSvc.sendEmail({
      emailList: build.testResultsAddress,
      subject: `Coach Test results ${new Date()}`,
      body: JSON.stringify(scores, null, 2),
    })
  }
}

function severityOf(score: number): string {
  if (score >= 80) return severities.grave
  if (score >= 15) return severities.serious
  return score >= 5 ? severities.usual : severities.slight
}

function colorOf(score: number): string {
  if (score > BEST) return 'rgba(60,0,170,0.8)'
  if (score >= 80) return 'rgba(65,150,57,0.5)'
  return score >= 65 ? 'rgba(242,255,0,0.3)' : 'rgba(255,4,0,0.1)'
}
