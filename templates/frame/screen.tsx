import type { FunctionComponent } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import type { ScreenName } from '../../app/core/navSvc'
import { Home } from '../home/home'
import { FaultGuard } from '../parts/faultGuard'
import { SideBar } from '../sideBar/sideBar'
import { useServices } from '../useServices'
import { Banner } from './banner'
import { Footer } from './footer'
import { WheelPicker } from './wheelPicker'

type Pages = Partial<Record<ScreenName, FunctionComponent>>

/** The layout: the page on view and the frame around it. At first there is only the home screen. */
export function Screen({ pages = { home: Home }, helpPages = {} }: { pages?: Pages; helpPages?: Pages }) {
  const { SocketSvc, backendSvc, bleSocketSvc, navSvc } = useServices()
  const { removingDevices } = backendSvc
  const { tooManyDevices } = bleSocketSvc
  const { currentScreen, page } = navSvc
  const Page = pages[page]
  const Question = currentScreen === page ? undefined : pages[currentScreen]
  const Help = helpPages[page]
  return (
    <>
      {(!tooManyDevices || removingDevices) && (
        <>
          <main>
            <FaultGuard>{Page && <Page />}</FaultGuard>
            <FaultGuard>{Question && <Question />}</FaultGuard>
          </main>
          {navSvc.showHelp && Help && <Help />}
          {!removingDevices && <Banner />}
          {!tooManyDevices && SocketSvc.isAuthenticated() && <Footer hasHelp={Help !== undefined} />}
        </>
      )}
      <FaultGuard>
        <SideBar />
      </FaultGuard>
      <WheelPicker />
      <PageTitle />
    </>
  )
}

/** Tells a screen reader which page has come on view, by its first heading. The focus stays: moving it would end a held key. */
function PageTitle() {
  const line = useRef<HTMLParagraphElement>(null)
  useLayoutEffect(() => {
    const title = document.querySelector('main h2')?.textContent ?? ''
    if (line.current && line.current.textContent !== title) line.current.textContent = title
  })
  return <p ref={line} class="onlyHeard" role="status" />
}
