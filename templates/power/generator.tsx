import { type CircuitEvent, touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { BoxHead } from '../parts/boxHead'
import { CircuitKey } from '../parts/circuitKey'
import { Icon } from '../parts/icon'
import { LevelBar } from '../parts/levelBar'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'

/** In ms: how often the keys of the generator repeat themselves. */
const HOLD_INTERVAL = 500

/** What the generator does, and its keys. Over the remote link they are locked. */
export function Generator() {
  const isLocked = useServices().SocketSvc.activeSocket() === 'remote'
  return (
    <>
      <GeneratorHead />
      <GeneratorKeys isLocked={isLocked} />
      <GeneratorHours />
    </>
  )
}

export function GeneratorHead() {
  const { RootState, backendSvc, powerSvc } = useServices()
  const { dmGenStatusBar, genFaultStatus } = RootState.circuits
  const { ags, genText } = powerSvc.power.acPower ?? {}
  const hasFault = powerSvc.genFaultStatus && genFaultStatus?.faultText !== false
  const state = hasFault ? 'GEN FAULT' : genText
  return (
    <>
      <BoxHead icon="img/vardane/generator.svg" title={ags?.hasAes ? 'Engine' : 'Generator'}>
        <span
          class={`tag ${state === 'Running' ? 'good' : state === 'Fault' ? 'warning' : ''}`}
          // Red can't be read on the colour that a configuration may give.
          style={{ backgroundColor: state === 'Fault' ? undefined : powerSvc.genBackgroundColor }}
        >
          {state}
        </span>
      </BoxHead>
      {Boolean(backendSvc.genStatusBar) && (
        <LevelBar percent={100} color={dmGenStatusBar?.state === true ? 'good' : 'grey'} />
      )}
    </>
  )
}

/** START asks first, but for a generator that is made to start without a question. */
export function GeneratorKeys({ isLocked = false }: { isLocked?: boolean }) {
  const { RootState, dgnSvc, powerSvc } = useServices()
  const { genStart } = RootState.circuits
  const [hasStart, startsAtOnce] = [dgnSvc.checkCircuit('genStart'), dgnSvc.checkCircuit('velkoGenStart')]
  const ask = () => {
    powerSvc.genStartRequested = true
  }
  if (!hasStart && !startsAtOnce) return null
  if (isLocked) {
    return (
      <div class="keyRow">
        <LockedKey name="START" />
        <LockedKey name="STOP" />
      </div>
    )
  }
  return (
    <div class="keyRow">
      {hasStart && (
        <button
          class={genStart?.state === true ? 'bttn activeBttn underWay' : 'bttn'}
          aria-pressed={genStart?.state === true}
          {...touch(ask)}
        >
          <span>{markup(genStart?.displayName ?? 'START')}</span>
        </button>
      )}
      {startsAtOnce && <GeneratorKey refName="velkoGenStart" name="START" />}
      <GeneratorKey refName="genStop" name="STOP" />
    </div>
  )
}

interface Key {
  refName: string
  /** What it says, unless the coach has a name for it. */
  name: string
}

/** Acts at once. Whatever stops the generator also keeps it from starting by itself. */
export function GeneratorKey({ refName, name }: Key) {
  const { RootState, powerSvc } = useServices()
  const drive = (event: CircuitEvent) => {
    powerSvc.checkGenCommand(refName, event)
    if (refName === 'genStop' && event === 'press') powerSvc.agsOff()
  }
  return (
    <CircuitKey refName={refName} holdInterval={HOLD_INTERVAL} drive={drive}>
      {markup(RootState.circuits[refName]?.displayName ?? name)}
    </CircuitKey>
  )
}

function LockedKey({ name }: { name: string }) {
  const { powerSvc } = useServices()
  return (
    <button class="bttn" aria-label={`${name}, locked`} {...touch(() => powerSvc.remoteWarning())}>
      <Icon path="img/frame/lock.svg" />
    </button>
  )
}

export function GeneratorHours() {
  const { RootState, powerSvc } = useServices()
  const { genRunTimeHours = '--' } = powerSvc.power.acPower?.ags ?? {}
  return RootState.showGenHours ? <Readings of={[['Hours', `${genRunTimeHours} hrs`]]} /> : null
}
