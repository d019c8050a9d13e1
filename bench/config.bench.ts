/*
 * Applies one large configuration fifty times to the same services and measures how long an
 * application takes and what the repeats leave behind. The document is built once, so each pass
 * gets the same data. Time, timers and listeners are read straight after the loop, while the
 * memory check waits for a later turn and a garbage collection.
 */
import type { CoachConfig } from '../app/config/CoachConfig'
import config from '../app/json/config.json'
import { createServices } from '../app/services'
import type { Circuit } from '../common/circuit'
import { MemoryPlatform } from '../platform/memory'
import { collectGarbage, type Measure } from './measure'

const sections = ['dcLoad', 'dcLoad2', 'dcDim', 'dcDim1', 'P8DcLoad', 'agsStatus']
const types = ['light', 'action', 'hvacIndicator', 'homeUtilities', 'status']
const CIRCUITS = 3000

/** A document of 3,000 circuits, one in ten of which depends on another. */
export default async function* measures(): AsyncGenerator<Measure> {
  const { RootState, SocketSvc, configLoaderSvc } = createServices({
    platform: new MemoryPlatform({ files: { 'themes.json': {} } }),
  })
  const envelope = { data: aLargeDocument() }
  const apply = () => configLoaderSvc.populateData(envelope)

  // A first application before the baselines are taken keeps what is set up only once out of the
  // time and the counts.
  apply()
  const times: number[] = []
  const listeners = countCalls(SocketSvc, 'on')
  const timers = pendingTimers()
  const coaches: WeakRef<object>[] = []
  for (let i = 0; i < 50; i++) {
    // Taken before the application, so the circuits in use after the last one are not in the list,
    // and weakly, so that the list itself keeps none alive.
    coaches.push(new WeakRef(RootState.circuits))
    const start = performance.now()
    apply()
    times.push(performance.now() - start)
  }
  yield { name: 'A document of 3,000 circuits applied', value: median(times), unit: 'ms', atMost: 150 }
  yield { name: 'Timers left by fifty applications', value: pendingTimers() - timers, unit: 'timers', atMost: 0 }
  yield { name: 'Listeners left by them', value: listeners(), unit: 'listeners', atMost: 0 }
  // A weak reference holds its object until the end of the turn.
  await new Promise(resolve => setTimeout(resolve))
  collectGarbage()
  const left = coaches.filter(coach => coach.deref()).length
  yield { name: 'Earlier coaches still in memory', value: left, unit: 'coaches', atMost: 0 }
}

function aLargeDocument(): CoachConfig {
  // The sections are replaced below, and without the copy that would change the imported
  // configuration.
  const circuits: CoachConfig['circuits'] = structuredClone(config.circuits as unknown as CoachConfig['circuits'])
  for (const section of sections) circuits[section] = { ...circuits[section], circuits: {} }
  for (let i = 0; i < CIRCUITS; i++) {
    // Circuits go round the six sections: 0 to 5 become number 1 of each, 6 becomes number 2 of
    // dcLoad.
    const number = Math.floor(i / sections.length) + 1
    circuits[sections[i % sections.length]].circuits[number] = aCircuit(i)
  }
  return { ...(config as unknown as CoachConfig), circuits }
}

/**
 * The condition of every tenth circuit reads the next one, which exists even for the last of them:
 * 2990 reads 2991.
 */
function aCircuit(i: number): Circuit {
  return {
    refName: `frontCircuit${i}Up`,
    name: `Circuit ${i} Up`,
    type: types[i % types.length],
    room: 'front',
    location: 'interior',
    conditional: "$rootScope.selectedFloorPlan !== 'X'",
    pressRelease: ['can,0x19FEDB00,0x05,0xFF,0xFA,0x05,0xFF,0x00,0xFF,0xFF'],
    ...(i % 10 === 0 && {
      condition: { conditional: `$rootScope.circuits.frontCircuit${i + 1}Up.state::a::b`, _key: 'name' },
    }),
  }
}

function pendingTimers(): number {
  return process.getActiveResourcesInfo().filter(resource => resource === 'Timeout').length
}

/**
 * Replaces the method on its owner for good; calls through a reference taken earlier are not
 * counted.
 */
function countCalls<Name extends string>(owner: Record<Name, (...args: never[]) => unknown>, name: Name): () => number {
  const original = owner[name]
  let calls = 0
  owner[name] = (...args) => {
    calls++
    return original.apply(owner, args)
  }
  return () => calls
}

function median(values: number[]): number {
  // With an even count this is the upper of the two middle values: index 25 of 50.
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]
}
