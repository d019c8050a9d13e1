import { markup, plain } from '../../app/core/markup'
import type { SetPointMethod } from '../../classes/Hvac/HvacZone'
import { Icon } from '../parts/icon'
import { Stepper } from '../parts/stepper'
import { useServices } from '../useServices'

interface OfRoom {
  room: string
  /** The readings are the largest on their page. */
  isBig?: boolean
}

/** What a zone is set to, with the keys that change it, and below what it is like. */
export function Dial({ room, isBig }: OfRoom) {
  const { hvacPaneCtrl, hvacSvc } = useServices()
  const { coolable, heatable, statuses } = hvacSvc.climateZones[room]
  const { hvacSettings } = hvacSvc
  // The key for "off" is also lit while a mode of the zone's own runs.
  const lit = hvacPaneCtrl.modeKeys(room).filter(({ isOn }) => isOn)
  const isOff = lit.length === 1 && lit[0].mode === 'off'
  return (
    <div class={`dial temperatureBkg ${isOff ? 'resting' : ''}`}>
      {!hvacSettings && <SetPoint room={room} value={statuses.tempSetPoint} isBig={isBig} />}
      {hvacSettings && hvacSettings.setPoints === 'two' && (
        <>
          {coolable && <SetPoint room={room} value={statuses.coolTempSetPoint} method="cool" />}
          {heatable && <SetPoint room={room} value={statuses.heatTempSetPoint} method="heat" />}
        </>
      )}
      <ZoneStatus room={room} isOff={isOff} />
    </div>
  )
}

interface OfSetPoint extends OfRoom {
  value: number | string | undefined
  /** Which one it is, where a zone has two. */
  method?: SetPointMethod
}

export function SetPoint({ room, value = '--', method, isBig }: OfSetPoint) {
  const { hvacSvc } = useServices()
  const { components, hideTemps } = hvacSvc.climateZones[room]
  if (!components.setpoint || (hideTemps && !method)) return null
  return (
    <Stepper
      name={`${hvacSvc.nameOf(room)} ${method ?? 'temperature'}`}
      less={() => hvacSvc.setPointDown(room, method)}
      more={() => hvacSvc.setPointUp(room, method)}
    >
      <b class={isBig ? 'reading big' : 'reading'}>
        {value}
        <small>
          °{hvacSvc.tempUnits.charAt(0)}
          {method && ` ${method}`}
        </small>
      </b>
    </Stepper>
  )
}

/** The temperature of a zone, what runs in it and what is wrong with it. */
function ZoneStatus({ room, isOff }: { room: string; isOff: boolean }) {
  const { dgnSvc, hvacPaneCtrl, hvacSvc } = useServices()
  const zone = hvacSvc.climateZones[room]
  const { components, hideCurrTemp, hideTemps, indicators, temp = '--' } = zone
  const showsTemperature = components.temperature && !hideCurrTemp && !hideTemps && temp !== '--'
  const missesSource = hvacPaneCtrl.noAquaHotSource(zone) && !hvacSvc.Hvac.aquahotBurner?.dalwynFurnaceName
  return (
    <p class="statusArea hvacActivityRight">
      {isOff && <b>Off</b>}
      {showsTemperature && <span>Inside {temp}°</span>}
      {hvacPaneCtrl.tempSensorErrorPresent(zone) && <span class="warning">Temp Sensor Error!</span>}
      <Running room={room} />
      {indicators.manual?.status && <span>MANUAL</span>}
      {hvacPaneCtrl.showShedIndicator(room) && <span class="caution">SHED</span>}
      {hideCurrTemp && dgnSvc.checkCircuit('dmNo110vSense') && <span class="caution">NO 110V</span>}
      {missesSource && <span class="caution">{markup(zone.waterHeaterSourceMessage ?? 'No Aqua-Hot Source!')}</span>}
    </p>
  )
}

const fanSpeeds = ['Turbo', 'High', 'Med', 'Low', 'On']

/** What runs in a zone now; only by its icons where there is no place for names. */
export function Running({ room, isShort = false }: { room: string; isShort?: boolean }) {
  const { hvacPaneCtrl, hvacSvc } = useServices()
  const { speed } = hvacSvc.climateZones[room].indicators.fan
  return (
    <>
      {hvacPaneCtrl.runningIn(room).map(({ name, icon, cools }) => (
        <span key={icon} class={cools ? 'cooling' : 'heating'}>
          <Icon path={icon} name={isShort ? plain(name) : ''} /> {!isShort && markup(name)}
        </span>
      ))}
      {fanSpeeds.includes(speed) && (
        <span>
          <Icon path="img/vardane/fanWhite.svg" name={isShort ? `fan ${speed}` : ''} /> {!isShort && speed}
        </span>
      )}
    </>
  )
}
