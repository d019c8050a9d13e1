/*
 * Collects the keys for pumps, valves and water heaters into one row under the tank levels.
 * TankKeys decides which of them the coach has, and the small components below work out how each
 * key looks from the state of its circuits. A notice about shed loads follows where an electric
 * load can be shed.
 */
import { hide } from '../../app/core/filters'
import { markup } from '../../app/core/markup'
import { holds } from '../../app/state/conditions'
import type { Circuit } from '../../common/circuit'
import { ShedMessages, waterHeaterKeys } from '../heaters/heatSources'
import { CircuitKey, pictureOf } from '../parts/circuitKey'
import { FaultText } from '../parts/faultText'
import { IndicatorDot } from '../parts/indicatorDot'
import { Notice } from '../parts/notice'
import { useServices } from '../useServices'

/** In ms: how often a key that is held tells so. */
const HOLD_INTERVAL = 500

/** The keys of what pumps and heats the water in the tanks, and of their valves. */
export function TankKeys() {
  const services = useServices()
  const { RootState, dgnSvc, tankSvc } = services
  const isShown = (refName: string) => dgnSvc.checkCircuit(refName)
  // The order here is the order on the page. Tests that fail leave false in the list, and the
  // filter drops it so that the length counts only elements. The gas and electric water heater
  // keys at the end need the tankPump circuit besides their own.
  const keys = [
    ...hide(Object.values(tankSvc.tankManagement)).map(circuit => <Managed key={circuit.refName} circuit={circuit} />),
    isShown('tankPump') && <Pump refName="tankPump" />,
    isShown('tankPump2') && <Pump refName="tankPump2" />,
    RootState.hasTankHeater && <TankHeater />,
    ...waterHeaterKeys(services, tankSvc.direction === 'horizontal'),
    isShown('waterHtrGas') && isShown('tankPump') && <GasHeater />,
    isShown('waterHtrElectric') && isShown('tankPump') && <ElectricHeater />,
  ].filter(Boolean)
  const canBeShed = isShown('electric') || RootState.circuits.waterHtrElectricStatus
  return (
    <>
      {keys.length > 0 && <div class="buttonArea">{keys}</div>}
      {canBeShed && (
        <Notice>
          <ShedMessages />
        </Notice>
      )}
    </>
  )
}

/** What the configuration puts beside the tanks: a pump, a valve. */
function Managed({ circuit }: { circuit: Circuit }) {
  const services = useServices()
  const { HomeCtrl, tankSvc } = services
  const { fault, image, name, refName } = circuit
  // Both are needed: the circuit is on, and its fault condition holds at the moment. Then the key
  // flashes and shows the fault text in place of its name.
  const isFaulty = circuit.state === true && holds(services, refName, fault)
  // The lock wins over the configured picture. Where neither gives one, the key falls back to the
  // water icon.
  const picture = tankSvc.isDumpLocked(circuit) ? 'img/frame/lock.svg' : pictureOf(image)
  return (
    <CircuitKey
      refName={refName}
      icon={picture ?? 'img/vardane/water.svg'}
      active={isFaulty ? 'flashit' : undefined}
      holdInterval={HOLD_INTERVAL}
      {...HomeCtrl.touchOf(circuit)}
    >
      <IndicatorDot of={circuit} /> {isFaulty ? <FaultText circuit={circuit} /> : markup(name)}
    </CircuitKey>
  )
}

function Pump({ refName }: { refName: string }) {
  return <CircuitKey refName={refName} icon="img/vardane/water.svg" holdInterval={HOLD_INTERVAL} />
}

function TankHeater() {
  const { HomeCtrl, RootState } = useServices()
  // Where the coach has no tankHeater circuit, tankHeat stands in for it, so the key works with
  // either or both.
  const { tankHeat, tankHeater = tankHeat } = RootState.circuits
  // Hiding either circuit hides the key, while either one being on is enough to light it.
  if (!tankHeater || tankHeater.hide || tankHeat?.hide) return null
  return (
    <CircuitKey
      refName={tankHeater.refName}
      icon="img/vardane/tankHeater.svg"
      isOn={tankHeater.state === true || tankHeat?.state === true}
      holdInterval={HOLD_INTERVAL}
      commands={tankHeater.on && tankHeater.off ? {} : tankHeater}
      drive={event => HomeCtrl.tankHeatToggle(event)}
    />
  )
}

function GasHeater() {
  const { RootState } = useServices()
  const { waterHtrGas } = RootState.circuits
  // A water heater fault counts only while the gas circuit is on; otherwise the key keeps its
  // usual orange and shows no hint.
  const hasFault = RootState.waterHeaterFault && waterHtrGas?.state === true
  return (
    <CircuitKey refName="waterHtrGas" icon="img/vardane/heat.svg" active={hasFault ? 'flashit' : 'hvacOrange'}>
      {markup(waterHtrGas?.name ?? 'Water Htr <br> Gas')}
      {hasFault && <small>Clear/Cycle</small>}
    </CircuitKey>
  )
}

function ElectricHeater() {
  const { RootState, powerSvc } = useServices()
  const { waterHtrElectric, waterHtrElectricStatus: load } = RootState.circuits
  const isOn = waterHtrElectric?.state === true || load?.state === true
  // An EMS override cancels the shed look, and the key then follows the usual rule: lit in orange
  // if either circuit is on. While shed, only the load's own state counts, and inverted: a load
  // with shed true and state false lights the key in yellow.
  const isShed = load?.shed === true && !powerSvc.emsOverride
  return (
    <CircuitKey
      refName="waterHtrElectric"
      icon="img/vardane/acPower.svg"
      isOn={isShed ? !load.state : isOn}
      active={isShed ? 'hvacYellow' : 'hvacOrange'}
    >
      {markup(waterHtrElectric?.name ?? 'Water Htr <br> Electric')}
    </CircuitKey>
  )
}
