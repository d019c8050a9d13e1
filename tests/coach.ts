import { vi } from 'vitest'
import type { CoachConfig } from '../app/config/CoachConfig'
import { usableDocument } from '../app/config/document'
import defaultConfig from '../app/json/config.json'
import standardNotifications from '../app/json/standardNotifications.json'
import { prepCanIn } from '../classes/Filter/prepCanIn'
import type { CanData } from '../common/can'
import type { CircuitSection, ConfigRecord } from '../common/circuit'
import { aPanel, type Panel } from './panel'

export interface Coach extends Panel {
  /** A frame from the module: `receive('1FEDA', [3, 0, 100, 252])`. Bytes that are left out say nothing (255). */
  receive(DGN: string, data: CanData, SA?: number): void
}

/** The sections that have a type of their own. */
type Sections = { [Name in keyof CoachConfig as string extends Name ? never : Name]?: CoachConfig[Name] }

/** Any part of a document. What every document must hold is filled in, and names of DGNs add to the usual ones. */
export interface ConfigPart extends Omit<Sections, 'circuits' | 'DGN' | 'power'> {
  /** Section to circuits by number: `{ dcDim: { circuits: { 3: { refName: 'ceiling', type: 'light' } } } }`. */
  circuits?: Record<string, Omit<CircuitSection, 'circuits'> & { circuits: object }>
  DGN?: { status?: Record<string, string>; command?: Record<string, string> }
  power?: { acPower?: ConfigRecord; [block: string]: unknown }
  [section: string]: unknown
}

/** Every document has a circuit; this one nobody reads. */
const overview = { name: 'OverView', circuits: { 1: { refName: 'overview' } } }

/** A whole document made of the few lines that matter to a test. */
export function aDocument({ circuits = {}, DGN, views, power, ...sections }: ConfigPart = {}): CoachConfig {
  const { command, status } = defaultConfig.DGN
  return structuredClone({
    version: 'Test-010127',
    views: { home: true, ...views },
    power: { ...power, acPower: { generator: {}, ...power?.acPower } },
    DGN: { command: { ...command, ...DGN?.command }, status: { ...status, ...DGN?.status } },
    circuits: { overview, acLoad: { circuits: {} }, ...(circuits as CoachConfig['circuits']) },
    ...sections,
  })
}

/**
 * A panel in a coach: `aCoach({ circuits: { dcDim: { circuits: { 3: ceiling } } } })`.
 *
 * Its configuration was applied and has settled: frames are routed, conditions are linked, and `sent` is empty.
 * What `aPanel` takes can follow: `aCoach(document, { stored: { tempUnits: 'Celsius' } })`.
 */
export function aCoach(document: ConfigPart = {}, given: Parameters<typeof aPanel>[0] = {}): Coach {
  const panel = aPanel({
    ...given,
    files: { 'themes.json': {}, 'standardNotifications.json': standardNotifications, ...given.files },
  })
  // Reading a service creates it.
  Object.values(panel)
  // What it says of a coach without lights and the like is no news to a test; its errors are.
  const { log, warn } = console
  Object.assign(console, { log() {}, warn() {} })
  panel.configLoaderSvc.populateData({ data: usableDocument(aDocument(document)) })
  vi.advanceTimersByTime(5000)
  Object.assign(console, { log, warn })
  panel.sent.length = 0
  // Who falls silent here is silent: the module holds nothing back.
  const canPrep = Object.assign(new prepCanIn({}), { pauseOf: () => 0 })
  Object.assign(panel.bleSocketSvc, { isConnected: true, isAuthenticated: true, isSynced: true, canPrep })
  return Object.assign(panel, {
    receive(DGN: string, data: CanData, SA = 0x80) {
      panel.bleSocketSvc.handleCanRx([{ DGN, SA, data: Array.from({ length: 8 }, (_, i) => data[i] ?? 255) }])
    },
  })
}
