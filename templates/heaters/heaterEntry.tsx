import { touch } from '../../app/core/gestures'
import type { CpPlusHeater } from '../../classes/Heaters/CpPlusHeater'
import { EntryRow } from '../parts/entryRow'
import { useServices } from '../useServices'

interface Entry {
  heater: CpPlusHeater
  /** Its page. */
  screen: string
  mode: string
  setPoint: string
}

/** The way to the page of a heater, with what it does, or what it was asked to do and has not reported yet. */
function HeaterEntry({ heater, screen, mode, setPoint }: Entry) {
  const { RootState } = useServices()
  const { asked, make } = heater
  return (
    <EntryRow
      icon="img/vardane/tankHeater.svg"
      label={
        <>
          {make.name} <i class={`dot ${lampOf(heater)}`} />
        </>
      }
      value={
        asked ? (
          <i>
            {asked.mode} {asked.degrees}
          </i>
        ) : (
          `${mode} ${setPoint}`
        )
      }
      {...touch(() => RootState.changeScreen(screen, 'footer'))}
    />
  )
}

function lampOf({ asked, errorText, isBusy, isHeard }: CpPlusHeater): string {
  if (!isHeard) return 'off'
  if (isBusy) return 'caution'
  if (errorText !== 'None') return 'warning flashit'
  return asked ? 'good flashit' : 'good'
}

export function AquaGoEntry() {
  const { RootState, tankSvc } = useServices()
  const { aquaGoHeater: heater } = tankSvc
  const { aquaGoOpt } = RootState.circuits
  if (!heater || (aquaGoOpt && !aquaGoOpt.state)) return null
  const { operatingMode } = heater
  return (
    <HeaterEntry
      heater={heater}
      screen="aquaGo"
      mode={operatingMode === 'Unknown' ? '' : operatingMode}
      setPoint={heater.getTrumaSetPoint()}
    />
  )
}

/** The air heater, on the climate page of a room without a key of its own for it. */
export function VarioHeatEntry({ room }: { room: string }) {
  const { RootState, hvacSvc } = useServices()
  const { climateZones, varioHeat: heater } = hvacSvc
  const { statuses, varioHeatButton } = climateZones[room]
  const { varioHeatOpt } = RootState.circuits
  if (!heater || varioHeatButton || (varioHeatOpt && !varioHeatOpt.state)) return null
  const { operatingMode, synced, tempUnits } = heater
  const setPoint = synced ? `${statuses.tempSetPoint}°${tempUnits.charAt(0)}` : heater.getTrumaSetPoint()
  const isOff = ['OFF', 'UNKNOWN'].includes(operatingMode)
  return (
    <HeaterEntry
      heater={heater}
      screen="varioHeat"
      mode={isOff ? 'OFF' : operatingMode}
      setPoint={operatingMode === 'OFF' ? '' : setPoint}
    />
  )
}
