import { Icon } from '../parts/icon'
import { JumpToPage } from '../parts/jumpToPage'
import { useServices } from '../useServices'
import { ShadeSides } from './shadeSides'

/** What the home screen shows of the shades: the master of them all. */
export function ShadeWidget() {
  const { backendSvc } = useServices()
  return (
    <>
      <header>
        <Icon path={`img/${backendSvc.icons.shades}`} />
        Shade Master
        <JumpToPage to="shades">Shades</JumpToPage>
      </header>
      <ShadeSides name="shadeMaster" title="Shade Master" />
    </>
  )
}
