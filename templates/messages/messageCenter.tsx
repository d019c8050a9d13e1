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
          <Message key={`${message.group.groupName}/${message.notification.refName}`} {...message} />
        ))}
      </section>
    </div>
  )
}

/** What to do, or else what is the matter; a touch shows both in full. */
function Message({ group, notification, level }: ShownMessage) {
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

/** The time, or after a day the date. A format that was kept would stay in the time zone that the coach has left. */
function when(raisedAt: Date): string {
  const isNew = Date.now() - raisedAt.getTime() < DAY
  return isNew
    ? raisedAt.toLocaleTimeString([], { hour: 'numeric', minute: '2-digit' })
    : raisedAt.toLocaleDateString([], { day: 'numeric', month: 'short' })
}
