import { BoxHead } from '../parts/boxHead'
import { JumpToPage } from '../parts/jumpToPage'
import { useServices } from '../useServices'
import { ShadeSides } from './shadeSides'

/** What the home screen shows of the shades: the master of them all. */
export function ShadeWidget() {
  const { backendSvc } = useServices()
  return (
    <>
      <BoxHead icon={`img/${backendSvc.icons.shades}`} title="Shade Master">
        <JumpToPage to="shades">Shades</JumpToPage>
      </BoxHead>
      <ShadeSides name="shadeMaster" title="Shade Master" />
    </>
  )
}
