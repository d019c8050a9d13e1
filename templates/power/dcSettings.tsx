/*
 * Puts together the DC page: the house battery with its warning, the other batteries, the merge
 * state and the utility keys in one box, then the inverter, solar and the rows of devices. The
 * parts get their data from the services on each render, and those without data of their own drop
 * out. ChargerWarning is a separate pop-up that returns to this page whichever key is touched.
 */
import { capitalize } from '../../app/core/filters'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import { holds } from '../../app/state/conditions'
import { totalOf } from '../../classes/Power/PowerBasics'
import { BoxHead } from '../parts/boxHead'
import { EntryRow } from '../parts/entryRow'
import { Icon } from '../parts/icon'
import { Notice } from '../parts/notice'
import { PopUp } from '../parts/popUp'
import { Readings } from '../parts/readings'
import { useServices } from '../useServices'
import { Batteries, HouseBattery } from './batteries'
import { DeviceRows } from './deviceRows'
import { PowerPage } from './powerPage'
import { SolarBox } from './solarBox'
import { UtilityKeys } from './utilityKeys'

/** The DC side: the batteries, and what charges them and lives on them. */
export function DcSettings() {
  // The whole object is kept, not just powerSvc, because holds needs it to test the warning
  // condition.
  const services = useServices()
  const { powerSvc } = services
  const { dcWarningCondition, dcWarningMessage } = powerSvc.power.dcPower ?? {}
  // HouseBattery gets children here, so it leaves out its jump to this very page. Batteries is
  // told isBeside because the gauge above shows the house battery already.
  return (
    <PowerPage>
      <HouseBattery>
        {dcWarningCondition && (
          <Notice isShown={holds(services, 'dcPower', dcWarningCondition)}>{markup(dcWarningMessage)}</Notice>
        )}
        <Batteries isBeside />
        <Merge />
        <UtilityKeys of={powerSvc.dcUtils} />
      </HouseBattery>
      {/* Those behind a Victron Cerbo are on its page. */}
      {powerSvc.cerboInverters().length === 0 && <InverterCharger />}
      <SolarBox />
      <section class="contentBox lines">
        <DeviceRows />
      </section>
    </PowerPage>
  )
}

/** Whether the batteries of house and chassis are joined, so that one charges the other. */
function Merge() {
  // A coach without this circuit gets no row at all. With it, only a state of exactly true counts
  // as linked; an undefined state shows as not linked.
  const { dmMergeStatus } = useServices().RootState.circuits
  if (!dmMergeStatus) return null
  const isOn = dmMergeStatus.state === true
  return (
    <div class="row">
      <span class="quiet">Merge</span>
      <span class={isOn ? 'good' : ''}>
        <Icon path={`img/vardane/${isOn ? 'linked' : 'unlinked'}.svg`} name={isOn ? 'Linked' : 'Not linked'} />
      </span>
    </div>
  )
}

function InverterCharger() {
  const { powerCtrl, powerSvc } = useServices()
  const { inverter } = powerSvc
  // For a Xantrex the amps are those of the house battery; for other inverters they are worked out
  // from the DC current of both legs, so leg1 and leg2 must both exist.
  const current =
    inverter.name === 'Xantrex'
      ? powerCtrl.houseCurrent()
      : totalOf([inverter.leg1._dcCurrent, inverter.leg2._dcCurrent])
  // The keys come ready from powerCtrl.inverterKeys, each with its own toggle. Their names serve
  // as keys for Preact and so must differ. The row for the second status page appears only if
  // there are two inverters.
  return (
    <section class="contentBox">
      <BoxHead icon="img/vardane/dcPower.svg" title="Inverter & Charger" />
      <Readings of={[['I / C Amps', `${current} A`]]} />
      <div class="buttonArea">
        {powerCtrl.inverterKeys().map(({ name, state, isOn, toggle }) => (
          <button key={name} class={isOn ? 'bttn tile activeBttn' : 'bttn tile'} aria-pressed={isOn} {...touch(toggle)}>
            <span>{name}</span>
            <b>{capitalize(state)}</b>
          </button>
        ))}
      </div>
      <EntryRow label="I / C Status" to="icStatus" />
      {powerCtrl.hasTwoInverters() && <EntryRow label="I / C 2 Status" to="icStatus2" />}
    </section>
  )
}

/** Asks before a charger is switched off. */
export function ChargerWarning() {
  const { RootState, powerCtrl, powerSvc } = useServices()
  // Both answers leave the pop-up by changing the screen; Cancel does nothing more.
  const close = () => RootState.changeScreen('dcSettings', 'footer')
  // Only here is the charger switched off, after the screen has been changed.
  const disable = () => {
    close()
    powerCtrl.disableCharger()
  }
  return (
    <PopUp title="Warning!">
      <p>{markup(powerSvc.power.chargerWarningMessage)}</p>
      <p>Are you sure you want to disable your charger?</p>
      <div class="keyRow">
        <button class="bttn" {...touch(close)}>
          Cancel
        </button>
        <button class="bttn" {...touch(disable)}>
          Disable Charger
        </button>
      </div>
    </PopUp>
  )
}
