import { LevelBar } from '../parts/levelBar'
import { useServices } from '../useServices'
import { Waiting } from './cover'

/** Devices of the AV screen are being switched on or over. On a slow link it takes seconds until they hear of it. */
export function AvProgress() {
  const { loadBar, loadMsg } = useServices().RootState
  return (
    <Waiting title={loadMsg}>
      <LevelBar percent={loadBar} />
    </Waiting>
  )
}
