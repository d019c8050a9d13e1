import { useState } from 'preact/hooks'
import { upperFirst } from '../../app/core/filters'
import { touch } from '../../app/core/gestures'
import { markup } from '../../app/core/markup'
import type { ShownMessage } from '../../app/state/messageCenterSvc'
import { BoxHead } from '../parts/boxHead'
import { Icon } from '../parts/icon'
import { JumpToPage } from '../parts/jumpToPage'
import { useServices } from '../useServices'

/** What is wrong with the coach, or soon will be. */
export function MessageCenter() {
  const { shown } = useServices().messageCenterSvc
  const when = timesOfDay()
  return (
    <div class="contentArea">
      <section class="contentBox">
        <BoxHead icon="img/vardane/messages.svg" title="Message Center">
          <JumpToPage to="notificationSettings" label="Notification Settings">
            Settings
          </JumpToPage>
        </BoxHead>
        {shown.length === 0 && <p class="helpText">No messages.</p>}
        {shown.map(message => (
          <Message key={`${message.group.groupName}/${message.notification.refName}`} {...message} when={when} />
        ))}
      </section>
    </div>
  )
}

/** What to do, or else what is the matter; a touch shows both in full. */
function Message({ group, notification, level, when }: ShownMessage & { when: (at: Date) => string }) {
  const [isOpen, setOpen] = useState(false)
  const { icon, title, message, remedy, raisedAt } = notification
  return (
    <button class={`message ${level}`} aria-expanded={isOpen} {...touch(() => setOpen(!isOpen))}>
      <Icon path={icon} name={level} />
      <span>
        <b>{upperFirst(title ?? '')}</b>
        {isOpen && <b>Issue</b>}
        {(isOpen || !remedy) && <span>{markup(message ?? '')}</span>}
        {isOpen && remedy && <b>Remedy</b>}
        {remedy && <span>{remedy}</span>}
        <small>
          {group.groupTitle} · {raisedAt && when(raisedAt)}
        </small>
      </span>
    </button>
  )
}

const DAY = 24 * 3600 * 1000

/** Gives the time of a message, or after a day its date, in the zone that the coach is in now. */
function timesOfDay() {
  const time = new Intl.DateTimeFormat([], { hour: 'numeric', minute: '2-digit' })
  const date = new Intl.DateTimeFormat([], { day: 'numeric', month: 'short' })
  return (at: Date) => (Date.now() - at.getTime() < DAY ? time : date).format(at)
}
