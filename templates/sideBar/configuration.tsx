import { touch } from '../../app/core/gestures'
import { Refusal } from '../parts/refusal'
import { useServices } from '../useServices'
import { Cover, Progress, UnpairKey, Waiting } from './cover'

/** The module has not let the phone in yet, which has no configuration to show meanwhile. */
export function FloorPlan() {
  return (
    <Waiting title="Loading floorplan">
      <UnpairKey />
    </Waiting>
  )
}

/** The configuration is being brought in step with the module's. */
export function Configuration() {
  const { downloading, downloadingFailure, writeLocked, writingConfig } = useServices().configLoaderSvc
  if (writingConfig) return <Writing />
  if (writeLocked) return <OtherPhone />
  if (downloadingFailure) return <DownloadFailure />
  return (
    <Waiting title={downloading ? 'Downloading update...' : 'Finishing up....'}>
      <UnpairKey />
    </Waiting>
  )
}

function Writing() {
  const { configLoaderSvc, sideBarCtrl } = useServices()
  const percent = sideBarCtrl.calculateDownloadPercentage()
  if (percent > 100) return <Waiting title="Cleaning up old files..." />
  return (
    <Cover title={configLoaderSvc.writeLocked ? 'System updating....' : 'Installing update....'}>
      <Progress percent={percent} />
      <p>{percent}%</p>
    </Cover>
  )
}

/** Another phone gives the module its configuration. */
function OtherPhone() {
  const { secondUserTimer } = useServices().configLoaderSvc
  const dots = secondUserTimer > 30 ? '....' : '...'
  const text = secondUserTimer < 0 ? 'Finishing up...' : `Another device is updating the config. Please wait${dots}`
  return (
    <Waiting title={text}>
      <UnpairKey />
    </Waiting>
  )
}

function DownloadFailure() {
  const { sideBarCtrl } = useServices()
  return (
    <Cover title="Download failed.">
      <Refusal>Verify internet connectivity.</Refusal>
      <button class="bttn activeBttn" {...touch(() => sideBarCtrl.acknowledgeDownloadFailure())}>
        ACKNOWLEDGE
      </button>
      <DevelopmentSwitch />
    </Cover>
  )
}

/** Lets a panel that is not in production try the other file store. */
function DevelopmentSwitch() {
  const { RootState, backendSvc, configLoaderSvc } = useServices()
  if (RootState.production) return null
  const switchStore = () => {
    backendSvc.setDevMode(!backendSvc.devMode)
    configLoaderSvc.updateCheck()
  }
  return (
    <button class="bttn" {...touch(switchStore)}>
      {backendSvc.devMode ? 'SWITCH TO PRODUCTION' : 'SWITCH TO DEVELOP'}
    </button>
  )
}

/** The phone has no configuration yet, for which it must know the coach. */
export function Syncing() {
  const { RootState, SocketSvc, configLoaderSvc } = useServices()
  return (
    <Waiting title="Syncing....">
      <Refusal>{SocketSvc.showCoachIdError() && configLoaderSvc.coachIdError}</Refusal>
      {configLoaderSvc.downloadingFailure && <DevelopmentSwitch />}
      {configLoaderSvc.showMFPButton && (
        <button class="bttn" {...touch(() => RootState.changeScreen('manualFloorplanSelectionWarning', 'footer'))}>
          Select floor plan manually
        </button>
      )}
      <UnpairKey />
    </Waiting>
  )
}

/** The owner has said which coach this is, and the coach is to say so too. */
export function Telling() {
  return (
    <Waiting title="Telling the coach which one it is....">
      <UnpairKey />
    </Waiting>
  )
}
