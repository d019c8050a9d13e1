import { circuitTouch } from '../../app/core/gestures'
import { markup, plain } from '../../app/core/markup'
import type { DumpGroup } from '../../app/devices/tanks/tankDumps'
import { holds } from '../../app/state/conditions'
import type { Circuit } from '../../common/circuit'
import { Face } from '../machinery/mover'
import { MoverBox } from '../machinery/moverBox'
import { BoxHead } from '../parts/boxHead'
import { CircuitKey, pictureOf } from '../parts/circuitKey'
import { IndicatorDot } from '../parts/indicatorDot'
import { Notice } from '../parts/notice'
import { useServices } from '../useServices'

/** The valves that empty the tanks, and what locks them. */
export function TankDumps() {
  const { SocketSvc, tankSvc } = useServices()
  const { dumpSafety, priorityArray } = tankSvc.dumps
  const inOrder = priorityArray.toSorted((one, other) => placeOf(one) - placeOf(other))
  return (
    <div class="contentArea">
      <section class="contentBox lead">
        <BoxHead icon="img/vardane/tanks.svg" title="Tank Dumps" />
        <Notice isShown={SocketSvc.activeSocket() === 'remote'}>Tank dumps are not available remotely.</Notice>
        {dumpSafety && !dumpSafety.hide && <Safety circuit={dumpSafety} />}
      </section>
      {inOrder.map(group => (
        <Dump key={group.refName} group={group} />
      ))}
    </div>
  )
}

/** Those without a place come last. */
const placeOf = ({ priority = Number.MAX_SAFE_INTEGER }: DumpGroup) => priority

/** In ms: how often a key that is held tells so. */
const HOLD_INTERVAL = 500

function Safety({ circuit }: { circuit: Circuit }) {
  const services = useServices()
  const { HomeCtrl, tankSvc } = services
  const { fault, image, name, refName } = circuit
  const isClosed = tankSvc.areDumpsLocked()
  const isFaulty = isClosed && holds(services, refName, fault)
  return (
    <CircuitKey
      refName={refName}
      icon={pictureOf(image)}
      label={plain(name)}
      isOn={isClosed}
      active={isFaulty ? 'flashit' : 'redBttn'}
      idle="greenBttn"
      {...HomeCtrl.touchOf(circuit)}
      holdInterval={HOLD_INTERVAL}
    >
      <IndicatorDot of={circuit} /> {!isFaulty && markup(name)}
    </CircuitKey>
  )
}

function Dump({ group }: { group: DumpGroup }) {
  const { HomeCtrl, tankSvc } = useServices()
  const { name, refName } = group
  if (group[`${refName}DumpOpen`]?.hide) return null
  return (
    <MoverBox name={markup(name)}>
      {(['Open', 'Close'] as const).map(way => {
        const circuit = group[`${refName}Dump${way}`]
        if (!circuit) return null
        const { commands, drive, isLocked } = HomeCtrl.touchOf(circuit)
        return (
          <Face
            key={way}
            of={name}
            label={circuit.buttonName ?? way}
            icon={tankSvc.areDumpsLocked() ? 'lock' : undefined}
            isOn={circuit.state === true}
            rests={isLocked()}
            {...circuitTouch(commands, drive, { isLocked, holdInterval: HOLD_INTERVAL })}
          />
        )
      })}
    </MoverBox>
  )
}
