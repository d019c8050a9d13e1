/*
 * Holds the help for a failed scan and the key that opens it. HelpKey calls showHelp and ScanHelp
 * calls closeHelp on sideBarCtrl; Pairing decides between help and the other pages.
 */
import { touch } from '../../app/core/gestures'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { Cover } from './cover'

/**
 * Used in the title of several pairing covers, so help is in reach while connecting and while the
 * PIN is asked for.
 */
export function HelpKey() {
  const { sideBarCtrl } = useServices()
  return (
    <button class="bttn jumpToPage" {...touch(() => sideBarCtrl.showHelp())}>
      Help
    </button>
  )
}

/** What to look at when a scan doesn't find the module, and whom to ask. */
export function ScanHelp() {
  // The contact details come from build, so they aren't fixed in this text.
  const { build, sideBarCtrl } = useServices()
  return (
    <Cover title="Help">
      <p>Turn on Bluetooth and location on this device, and allow the app to use both.</p>
      <p class="picture">
        <Icon path="img/connection/module.svg" />
      </p>
      <p>Check that the cable is clicked into the module and that the status LED is on.</p>
      <p>Give the module 30 seconds to boot, then scan again. It may take several scans to find it.</p>
      <p class="helpText">
        {build.supportFirm}
        <br />
        {build.supportAddress}
        <br />
        {build.supportTelephone}
      </p>
      <button class="bttn activeBttn" {...touch(() => sideBarCtrl.closeHelp())}>
        Close
      </button>
    </Cover>
  )
}
