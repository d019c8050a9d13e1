import { touch } from '../../app/core/gestures'
import type { ScreenName } from '../../app/core/navSvc'
import type { CpPlusHeater } from '../../classes/Heaters/CpPlusHeater'
import { EntryRow } from '../parts/entryRow'
import { useServices } from '../useServices'

interface Entry {
  heater: CpPlusHeater
  /** Its page. */
  screen: ScreenName
  setPoint?: string
}

/** What is said of a mode, where it is not its name. */
const modeTexts: Record<string, string> = { Unknown: '', UNKNOWN: 'OFF', BOTH: 'GAS + ELECTRIC' }

/** The way to the page of a heater, with what it does, or what it was asked to do and has not reported yet. */
function HeaterEntry({ heater, screen, setPoint = heater.getTrumaSetPoint() }: Entry) {
  const { RootState } = useServices()
  const { asked, isHeard, make, operatingMode } = heater
  const { mode, degrees } = asked ?? { mode: operatingMode, degrees: setPoint }
  const text = asked || isHeard ? `${modeTexts[mode] ?? mode} ${degrees}` : '--'
  return (
    <EntryRow
      icon="img/vardane/tankHeater.svg"
      label={
        <>
          {make.name} <Lamp heater={heater} />
        </>
      }
      value={asked ? <i>{text}</i> : text}
      {...touch(() => RootState.changeScreen(screen, 'footer'))}
    />
  )
}

function Lamp({ heater }: { heater: CpPlusHeater }) {
  const look = `dot ${lampOf(heater)}`
  return look.includes('warning') ? <i class={look} role="img" aria-label="Fault" /> : <i class={look} />
}

/** As everywhere, green is what runs. */
function lampOf({ asked, errorText, isBusy, isHeard, operatingMode }: CpPlusHeater): string {
  if (!isHeard) return 'off'
  if (isBusy) return 'caution'
  if (errorText !== 'None') return 'warning flashit'
  if (asked) return 'good flashit'
  return /^(off|unknown|)$/i.test(operatingMode) ? 'off' : 'good'
}

export function AquaGoEntry() {
  const { heater, isThere } = useServices().aquaGoCtrl
  return heater && isThere ? <HeaterEntry heater={heater} screen="aquaGo" /> : null
}

/** The air heater, on the climate page of a room without a key of its own for it. */
export function VarioHeatEntry({ room }: { room: string }) {
  const { RootState, hvacSvc } = useServices()
  const { climateZones, tempUnits, varioHeat } = hvacSvc
  const { varioHeatOpt } = RootState.circuits
  if (!varioHeat || climateZones[room].varioHeatButton || (varioHeatOpt && !varioHeatOpt.state)) return null
  const followed = varioHeat.synced && varioHeat.operatingMode !== 'OFF' && climateZones[varioHeat.room ?? room]
  const setPoint = followed ? `${followed.statuses.tempSetPoint}°${tempUnits.charAt(0)}` : undefined
  return <HeaterEntry heater={varioHeat} screen="varioHeat" setPoint={setPoint} />
}
