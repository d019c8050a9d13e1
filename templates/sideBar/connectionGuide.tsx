/*
 * Shows a help guide for a broken connection as a list of sections that unfold into causes and
 * advice. The texts are fixed except for one title, which names the module. ConnectionGuide builds
 * the list from the services on each render, and each Troubleshooting keeps for itself whether it
 * is open. Closing is left to sideBarCtrl. Nothing here tests the connection, so all sections are
 * shown whatever the trouble is.
 */
import { useState } from 'preact/hooks'
import { touch } from '../../app/core/gestures'
import type { Services } from '../../app/services'
import { EntryRow } from '../parts/entryRow'
import { Icon } from '../parts/icon'
import { useServices } from '../useServices'
import { Cover } from './cover'

/**
 * The title also serves as the key of the section in the list, so no two sections may share one.
 * Likewise a cause is both heading and key, and the causes appear in the order in which they are
 * written.
 */
interface Section {
  title: string
  about: string
  /** What may be in the way, and what to do about it. */
  causes: Record<string, string>
}

/**
 * Shared by the phone's section and the module's, so a change of wording shows in both.
 */
const outage = 'Other pages and apps do not load either. Ask your provider, or wait until the service is back.'

/**
 * A function rather than a constant, because the fourth title needs the module's name as it is at
 * the time of drawing. BLEName comes first, and moduleName steps in only when that is null or
 * undefined.
 */
const sectionsFor = ({ RootState, bleSocketSvc }: Services): Section[] => [
  {
    title: "My Device's Internet Connection",
    about: 'Whether your phone or tablet reaches the internet.',
    causes: {
      'Mobile Device Settings': 'Turn off airplane mode, and turn on Wi-Fi or mobile data for this app.',
      'Modem and Router Issues': 'Restart your modem and router, and move closer to them.',
      'Internet Service Provider Outage': outage,
    },
  },
  {
    title: 'My Device Connected to Halvorn Cloud',
    about: 'Whether your phone or tablet is connected to our cloud service.',
    causes: {
      'Modem, Router, or Server Issues':
        'The network that you are on may keep the app from our servers. Try another one, such as mobile data.',
    },
  },
  {
    title: 'Halvorn Cloud Service',
    about: 'Whether our server is online, so that you can connect remotely.',
    causes: { Maintenance: 'Our server is being maintained. Down-times last no longer than 10 minutes.' },
  },
  {
    title: `${bleSocketSvc.BLEName ?? RootState.moduleName} Connected to Halvorn Cloud`,
    about: 'Whether the module in your coach reaches our cloud server.',
    causes: {
      'Modem and Router Issues': 'Restart the modem and router in your coach.',
      'Internet Service Provider Outage': outage,
      'Poor Module Location': 'Metal and distance weaken Wi-Fi. Move the module or the router closer to each other.',
      'Power Outage': 'Check that the module, the modem and the router have power.',
      'Bad Cables': 'Check that every cable is clicked in and not damaged.',
      "Module's Network Connection Not Set":
        'Go to Settings, then Network Connection, then Configure Wi-Fi, and choose your network.',
      'Module Corrupted':
        "With a pen, hold the reset button in the small hole next to the module's LED until the LED turns yellow, about 5 seconds. This resets the PIN to the factory default and clears the module's Wi-Fi connection.",
      'Outdated Module Firmware':
        'A red indicator beside "Module Firmware" means that the firmware is out of date, which can keep the module off the cloud service. Update it.',
    },
  },
]

/** What to do where the way from the phone to the module is interrupted. */
export function ConnectionGuide() {
  const services = useServices()
  const { settingsCtrl, sideBarCtrl } = services
  // The same handlers are spread on the sign in the title and on the key at the bottom, so both
  // ways out do the same.
  const close = touch(() => sideBarCtrl.closeConnectionGuide())
  return (
    <Cover
      title="Connection Help Guide"
      end={
        <button class="iconKey jumpToPage" aria-label="Close" {...close}>
          <Icon path="img/frame/close.svg" />
        </button>
      }
    >
      <p>Click on a section to show suggested troubleshooting steps.</p>
      {sectionsFor(services).map(section => (
        <Troubleshooting key={section.title} {...section} />
      ))}
      <p class="quiet">App Version: {settingsCtrl.appVersion()}</p>
      <button class="bttn" {...close}>
        CLOSE
      </button>
    </Cover>
  )
}

function Troubleshooting({ title, about, causes }: Section) {
  // Opening one section leaves the others as they are. The flag belongs to the component, so a
  // guide that is closed and opened again starts with every section folded.
  const [isOpen, setOpen] = useState(false)
  // The label is an element instead of a text, so that the description stays readable under the
  // title while the section is folded.
  const label = (
    <div>
      {title}
      <br />
      <small class="quiet">{about}</small>
    </div>
  )
  return (
    <>
      <EntryRow label={label} isOpen={isOpen} {...touch(() => setOpen(!isOpen))} />
      {isOpen &&
        Object.entries(causes).map(([cause, advice]) => (
          <p key={cause} class="helpText">
            <b>{cause}</b>
            <br />
            {advice}
          </p>
        ))}
    </>
  )
}
