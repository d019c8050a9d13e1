import { useServices } from '../useServices'
import { Cover, Progress } from './cover'

/** Devices of the AV screen are being switched on or over. */
export function AvProgress() {
  const { loadBar, loadMsg } = useServices().RootState
  return (
    <Cover title={loadMsg}>
      <Progress percent={loadBar} />
    </Cover>
  )
}
