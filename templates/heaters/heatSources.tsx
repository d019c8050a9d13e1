/*
 * Builds the box of everything that heats the coach and its water: furnace, burners, electric
 * elements, engine preheat and block heater. A key appears only if its circuit or service reports
 * it, and the whole box is left out when there is nothing to show. Most keys work out a look and a
 * fault text from RootState.circuits and the services, then leave the drawing to SourceKey;
 * touches go back to hvacSvc or hvacPaneCtrl. Shedding by the energy management turns keys yellow
 * and adds messages, unless emsOverride is set.
 */
import type { ComponentChildren } from 'preact'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { HeatSource } from '../../app/devices/heaters/heatSources'
import type { Services } from '../../app/services'
import { holds } from '../../app/state/conditions'
import { BoxHead } from '../parts/boxHead'
import { CircuitKey } from '../parts/circuitKey'
import { Icon } from '../parts/icon'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'

/** How a key looks that heats, has a fault or was shed. */
const [HEATS, FAILS, IS_SHED] = ['hvacOrange', 'flashit', 'hvacYellow']

/** What heats the coach and its water, below the rooms and floors of the climate. */
export function HeatSources() {
  const services = useServices()
  const { RootState, dgnSvc, hvacPaneCtrl, hvacSvc, navSvc } = services
  const isShown = (refName: string) => dgnSvc.checkCircuit(refName)
  // Parts that don't apply are false here, so they must be filtered out before the length can tell
  // whether the box is empty.
  const keys = [
    isShown('furnaceMasterHvac') && <FurnaceMaster />,
    ...waterHeaterKeys(services),
    navSvc.page === 'hvac' && !hvacPaneCtrl.showEngPreHt() && <Preheat />,
  ].filter(Boolean)
  const hasBlockHeater = RootState.blockHeater && isShown('blockHeaterStatus')
  if (keys.length === 0 && !hasBlockHeater) return null

  // The title is the displayName of aquahotBurner, else its name, else 'Heat', which also covers a
  // missing entry.
  const { displayName, name = 'Heat' } = hvacSvc.Hvac.aquahotBurner ?? {}
  return (
    <section class="contentBox">
      <BoxHead icon="img/vardane/tankHeater.svg" title={markup(displayName ?? name)} />
      <div class="buttonArea">{keys}</div>
      {hasBlockHeater && <BlockHeater />}
      <BurnerState />
      <ShedMessages />
    </section>
  )
}

/** The keys of what heats the water, and the rooms with it: burners and electric elements; `isBelowLyingTanks` on the home screen. */
export function waterHeaterKeys({ RootState, dgnSvc, powerSvc, tankSvc }: Services, isBelowLyingTanks = false) {
  const isShown = (refName: string) => dgnSvc.checkCircuit(refName)
  // The gas key gives way to a tank heater, but only if both the heater and its pump have circuits
  // to show.
  const hasTankHeater = RootState.hasTankHeater && isShown('tankHeater') && isShown('tankPump')
  return [
    tankSvc.showDiesel() && <Burner refName="diesel" />,
    isShown('gas') && !hasTankHeater && <Burner refName="gas" />,
    isShown('nonRvcAquaHot') && <OtherHeater />,
    isShown('electric') && (powerSvc.electricHighLow() ? <Elements tellsState={isBelowLyingTanks} /> : <Element />),
  ]
}

interface Key {
  /** Its circuit. */
  source: HeatSource | undefined
  icon: string
  /** The class of its look; none while it rests. */
  look: string | false
  press: () => void
  /** What to do about its fault. */
  fault?: string | false
  /** Something runs because of it. */
  runs?: boolean
  children?: ComponentChildren
}

/**
 * Draws a key from what its caller has decided. A fault text takes the place of the icon, and
 * children take the place of the circuit's name.
 */
function SourceKey({ source, icon, look, press, fault, runs, children }: Key) {
  // AHActive needs only to be defined: a value of false still brings the dot.
  const hasDot = source?.burnerIndicator || source?.AHActive !== undefined
  return (
    <button class={`bttn tile ${look || ''}`} aria-pressed={look === HEATS || source?.state === true} {...touch(press)}>
      {runs && (
        <span class="mark">
          <Icon path="img/vardane/heat.svg" />
        </span>
      )}
      {!fault && <Icon path={icon} />}
      <span>
        {hasDot && <i class="dot" style={{ color: String(source?.color) }} />} {children ?? markup(source?.name)}
      </span>
      {fault && <small>FAULT: {markup(fault)}</small>}
    </button>
  )
}

/**
 * The colour follows the status of the master climate zone, but the heat mark follows the circuit,
 * so the key can be lit while nothing runs.
 */
function FurnaceMaster() {
  const { RootState, hvacPaneCtrl, hvacSvc } = useServices()
  const { furnaceMasterHvac } = RootState.circuits
  return (
    <SourceKey
      source={furnaceMasterHvac}
      icon="img/vardane/FurnaceWhite.svg"
      look={hvacSvc.climateZones.master?.statuses.aquaHotStatus && HEATS}
      runs={furnaceMasterHvac?.state === true}
      press={() => hvacPaneCtrl.pressMode('master', 'aquaHot')}
    />
  )
}

function Burner({ refName }: { refName: 'diesel' | 'gas' }) {
  const services = useServices()
  const { RootState, hvacSvc } = services
  const burner: HeatSource | undefined = RootState.circuits[refName]
  const isDiesel = refName === 'diesel'
  const isOn = burner?.state === true
  // The power status matters only while the burner is on, but the warning check makes the key
  // flash even when it is off. The fault condition of the circuit itself is tested for diesel
  // alone, and only diesel shows a fault text and so loses its icon.
  const hasFault =
    (isOn && RootState.aquaHotPowerStatus) ||
    hvacSvc.hvacWarningCheck() ||
    (isDiesel && holds(services, refName, burner?.fault))
  return (
    <SourceKey
      source={burner}
      icon="img/vardane/heat.svg"
      look={hasFault ? FAILS : isOn && HEATS}
      fault={isDiesel && hasFault && (burner?.faultMessage ?? 'Clear & Cycle')}
      runs={!isDiesel && RootState.circuits.aquaHotBurnerStatus?.state === true}
      press={() => hvacSvc.activateFuelSource(refName)}
    />
  )
}

/** What is said of a burner that doesn't burn, by whether it is switched on. */
const burnerStates: Record<string, string> = { ON: 'Ready', Error: 'Fault' }

/** What the burner does in truth, once the heater has told. */
function BurnerState() {
  const { aquaHotSvc } = useServices()
  const { combustionHome, sensorStatusDieselBurner: burner, status } = aquaHotSvc.waterHeaterStatus.waterHeater1
  // The sensor comes first, then what combustionHome says. With the sensor at 'OFF', a
  // combustionHome of 'ON' gives Ready, 'Error' gives Fault, and anything else, even undefined,
  // gives Off.
  const state = burner === 'ON' ? 'Running' : (burnerStates[String(combustionHome)] ?? 'Off')
  // An undefined sensor reading draws nothing, and lost communication is shown in place of a state
  // that may be out of date.
  return burner !== undefined && <Readings of={[['Burner', status === 'No Communication' ? status : state]]} />
}

/** A heater that is not on the bus. */
function OtherHeater() {
  const { RootState } = useServices()
  const heater: HeatSource | undefined = RootState.circuits.nonRvcAquaHot
  // The fault counts only while the heater is switched on; otherwise the key keeps its name and
  // normal look.
  const hasFault = RootState.waterHeaterFault && heater?.state === true
  return (
    <CircuitKey refName="nonRvcAquaHot" icon="img/vardane/heat.svg" active={hasFault ? FAILS : HEATS}>
      {markup(hasFault ? `${heater.faultMessage ?? 'Fault:'}<br>Clear & Cycle` : (heater?.name ?? 'Aqua-hot Diesel'))}
    </CircuitKey>
  )
}

/** The only electric element, or all of them. */
function Element() {
  const services = useServices()
  const { RootState, hvacSvc, powerSvc } = services
  const { electricStatus } = RootState.circuits
  const electric: HeatSource | undefined = RootState.circuits.electric
  const hasFault = holds(services, 'electric', electric?.fault)
  // A reported electricStatus outweighs the state of the electric circuit. If it is shed and its
  // state is false, the element counts as on with emsOverride and the key is orange; without the
  // override it is off, and isElectricShed can make it yellow.
  const isOn = electricStatus ? electricStatus.state || (electricStatus.shed && powerSvc.emsOverride) : electric?.state
  return (
    <SourceKey
      source={electric}
      icon="img/vardane/acPower.svg"
      look={hasFault ? FAILS : isOn ? HEATS : isElectricShed(services) && IS_SHED}
      fault={hasFault && (electric?.faultMessage ?? 'Clear & Cycle')}
      press={() => hvacSvc.activateFuelSource('electric')}
    >
      {markup(electric?.name)} {electric?.AHActive !== undefined && powerSvc.electricHighLowStateShed()}
    </SourceKey>
  )
}

/** Two electric elements, which a touch switches one after the other. */
function Elements({ tellsState }: { tellsState: boolean }) {
  const services = useServices()
  const { HomeCtrl, RootState, hvacSvc, powerSvc } = services
  const { electric } = RootState.circuits
  const { activeBttn, flashit, hvacYellow } = HomeCtrl.dualAHElectric()
  // Where the key tells its state, the look is worked out from both elements; elsewhere the flags
  // of HomeCtrl decide, and active wins over shed. A flashing fault overrides either.
  const look = tellsState ? elementsLook(services) : activeBttn ? HEATS : hvacYellow && IS_SHED
  return (
    <SourceKey
      source={electric}
      icon="img/vardane/acPower.svg"
      look={flashit ? FAILS : look}
      fault={flashit && 'Clear & Cycle'}
      press={() => hvacSvc.activateFuelSource('electric')}
    >
      {markup(electric?.name)}
      {tellsState && (
        <>
          <br />
          {powerSvc.electricHighLowStateShed()}
        </>
      )}
    </SourceKey>
  )
}

/** The look of a key that says which of two elements heats: yellow while the wanted one is shed. */
export function elementsLook({ RootState, powerSvc }: Services): string | false {
  const { electric, electricStatus, electricStatusHigh: high, electricStatusLow: low } = RootState.circuits
  const { emsOverride } = powerSvc
  // The wanted element is the next one to come on: high once low runs, low before that. With low
  // on and high shed, the key is yellow although low heats.
  const wanted = low?.state ? high : low
  if (wanted?.shed && !wanted.state && !emsOverride) return IS_SHED
  const isOn = [low, high].some(element => element?.state || (element?.shed && emsOverride))
  // The plain electric circuit is believed only where no electricStatus exists.
  return (isOn || (!electricStatus && electric?.state === true)) && HEATS
}

function Preheat() {
  const { RootState, hvacPaneCtrl } = useServices()
  const { enginePreheat } = RootState.circuits
  return (
    <SourceKey
      source={enginePreheat}
      icon="img/vardane/chassis.svg"
      look={enginePreheat?.state === true && HEATS}
      press={() => hvacPaneCtrl.preheat()}
    >
      {markup(enginePreheat?.displayName ?? 'AQUAHOT ENG PRE-HT')}
    </SourceKey>
  )
}

/** Warms the engine before a start in the cold. */
function BlockHeater() {
  const { hvacPaneCtrl, hvacSvc, powerSvc } = useServices()
  const { blockHeaterInfo } = hvacSvc
  // A resting block heater counts as neither on nor shed, and its text is 'Disabled' whatever the
  // power service says. Otherwise shed comes before on, in the text as in the colour.
  const rests = hvacPaneCtrl.blockHeatRests()
  const isOn = !rests && powerSvc.blockHeaterState()
  const isShed = !rests && powerSvc.blockHeaterShed() && !powerSvc.emsOverride
  const state = isShed ? 'SHED' : isOn ? blockHeaterInfo.on : blockHeaterInfo.off
  return (
    <button
      class={`bttn choice ${isShed ? IS_SHED : isOn ? HEATS : ''}`}
      aria-pressed={isOn}
      {...touch(() => hvacPaneCtrl.blockHeat())}
    >
      Block Heat <span>{rests ? 'Disabled' : markup(state)}</span>
    </button>
  )
}

/** The energy management has switched off the electric heat. Of two elements, their state tells it. */
function isElectricShed({ RootState, powerSvc }: Services): boolean {
  const { electric, electricStatus, electricStatusHigh, electricStatusLow } = RootState.circuits
  // Prefers the reported status over the circuit itself. With two elements, low and high are left
  // out here, and ShedMessages tells their state in a line of its own.
  const loads = [electricStatus ?? electric]
  if (!powerSvc.electricHighLow()) loads.push(electricStatusLow, electricStatusHigh)
  // Missing loads are skipped. One that is shed but still has a state doesn't count, and noShed on
  // the electric circuit silences all of them.
  return !powerSvc.emsOverride && !electric?.noShed && loads.some(load => load?.shed && !load.state)
}

/** Which electric heat the energy management has switched off. */
export function ShedMessages() {
  const services = useServices()
  const { RootState, dgnSvc, navSvc, powerSvc } = services
  const { electric, waterHtrElectric, waterHtrElectricStatus: waterHeater } = RootState.circuits
  const isWaterHeaterShed = waterHeater?.shed === true && !waterHeater.state && !powerSvc.emsOverride
  // Is false without two elements or without the circuit; otherwise it is the state as text. 'Off'
  // draws no line, and a text containing 'Shed' is marked as a caution.
  const elements = powerSvc.electricHighLow() && dgnSvc.checkCircuit('electric') && powerSvc.electricHighLowStateShed()
  const isHidden = waterHtrElectric?.hideHvacMessage || waterHeater?.hideHvacMessage
  // Either water heater circuit can ask for its message to be hidden, but the home page shows it
  // all the same.
  const isWaterHidden = isHidden && navSvc.page !== 'home'
  return (
    <>
      {isElectricShed(services) && (
        <p class="caution">
          {electric?.shedMessageOverride ? markup(electric.shedMessage) : 'Aqua-Hot Electric: Shed'}
        </p>
      )}
      {elements && elements !== 'Off' && (
        <p class={elements.includes('Shed') ? 'caution' : ''}>
          {markup(electric?.name)}: {elements}
        </p>
      )}
      {isWaterHeaterShed && !isWaterHidden && (
        <p class="caution">
          {electric?.shedMessageOverride ? markup(waterHtrElectric?.shedMessage) : 'Water Heater Electric: Shed'}
        </p>
      )}
    </>
  )
}
