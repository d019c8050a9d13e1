/*
 * Follows messages from the moment that something raises them until they leave the message center.
 * The first tests work on a center with two groups, where devices raise and release notifications
 * by group and name and the owner switches them off and on. The later ones build a coach from a
 * configuration whose messages carry a show expression; a status frame for the slide makes the
 * center evaluate it, and a timer does so again. In both cases the outcome is read from the shown
 * list, the error count and the highest level.
 */
import { expect, test, vi } from 'vitest'
import type { HvacZone } from '../../classes/Hvac/HvacZone'
import { aCoach } from '../coach'
import { aPanel } from '../panel'

type Center = ReturnType<typeof aPanel>['messageCenterSvc']

/**
 * A notification without this counts as soon as it is added, as 'Late' does in the last test.
 * Those that devices are to raise later must therefore start with it.
 */
const hidden = { messageCenterDisplay: false }
const titles = ({ shown }: Center) => shown.map(({ notification }) => notification.title)
const summary = ({ errorCount, currentHighestWarningIcon: level }: Center) => [errorCount, level]

function aCenter(given: Parameters<typeof aPanel>[0] = {}) {
  const panel = aPanel(given)
  const { messageCenterSvc: center } = panel
  // A group has to exist before its notifications: adding to an unknown one gives -1 and does
  // nothing.
  center.addNotificationGroup('tanks', { groupTitle: 'Tanks' })
  center.addNotificationGroup('batteries', {})
  center.addNotification('tanks', 'blackWarning', { title: 'Black is full', level: 2, ...hidden })
  center.addNotification('tanks', 'blackCaution', { title: 'Black fills up', level: 1, ...hidden })
  center.addNotification('batteries', 'houseCaution', { title: 'House is low', level: 1, ...hidden })
  return { center, panel, storage: panel.platform.storage }
}

test('what devices raise is counted and ranked, the worst first and then the newest, until they release it', () => {
  const { center } = aCenter()
  const { raiseError, releaseError } = center
  expect(summary(center)).toEqual([0, 'good'])
  raiseError('tanks', 'blackCaution')
  expect(summary(center)).toEqual([1, 'caution'])
  // Puts a second between the two cautions, so that 'House is low' is the newer one and sorts
  // above 'Black fills up'. The warning has level 2 and comes first whatever its time.
  vi.advanceTimersByTime(1000)
  raiseError('batteries', 'houseCaution')
  raiseError('tanks', 'blackWarning')
  // Raised again it is no newer.
  vi.advanceTimersByTime(1000)
  // If this renewed the time, 'Black fills up' would move above 'House is low'.
  raiseError('tanks', 'blackCaution')
  expect(titles(center)).toEqual(['Black is full', 'House is low', 'Black fills up'])
  expect(summary(center)).toEqual([3, 'warning'])
  releaseError('tanks', 'blackWarning')
  expect(summary(center)).toEqual([2, 'caution'])
})

test('a name that nobody has added raises nothing, and one that is taken keeps what it has', () => {
  const { center } = aCenter()
  center.raiseError('slides', 'stuck')
  // Every plain object inherits a constructor, so the name must not pass for a notification that
  // was added.
  center.raiseError('tanks', 'constructor')
  expect(center.errorCount).toBe(0)
  expect(center.addNotification('slides', 'stuck', {})).toBe(-1)
  expect(center.addNotificationGroup('tanks', { groupTitle: 'Others' })).toBe(-1)
  // A taken notification name answers 1 where a taken group answers -1; the old title stays in
  // both cases.
  expect(center.addNotification('tanks', 'blackWarning', { title: 'Other' })).toBe(1)
  expect(center.notificationGroupList.tanks).toMatchObject({
    groupTitle: 'Tanks',
    notifications: { blackWarning: { title: 'Black is full' } },
  })
})

test('standard notifications are copied once they have been read', async () => {
  const lpgWarning = { title: 'Gas is low', ...hidden }
  const { center } = aCenter({ files: { 'standardNotifications.json': { tanks: { notifications: { lpgWarning } } } } })
  center.initializeListOfNotifications()
  await center.addNotificationFromDefault('tanks', 'lpgWarning', 'tanks', 'gasWarning')
  // The file has no livewellWarning, so there is nothing to copy, and raising it below shows
  // nothing.
  await center.addNotificationFromDefault('tanks', 'livewellWarning', 'tanks', 'livewellWarning')
  center.raiseError('tanks', 'gasWarning')
  center.raiseError('tanks', 'livewellWarning')
  expect(titles(center)).toEqual(['Gas is low'])
})

test('what the owner has switched off stays silent, after a restart too, and is back once it is switched on', () => {
  const { center, storage } = aCenter()
  const { tanks } = center.notificationGroupList
  center.raiseError('tanks', 'blackWarning')
  // Switched off while it is raised, so the count has to fall at once and not just at the next
  // raise.
  center.toggleNotification(tanks, tanks.notifications.blackWarning, 'showInMessageCenter')
  expect(center.errorCount).toBe(0)
  // A release and a new raise must not get round the owner's switch.
  center.releaseError('tanks', 'blackWarning')
  center.raiseError('tanks', 'blackWarning')
  center.raiseError('tanks', 'blackCaution')
  expect(titles(center)).toEqual(['Black fills up'])
  center.toggleGroup(tanks, 'showInMessageCenter')
  expect(center.errorCount).toBe(0)

  // Only the stored switches pass to the second center, as after a restart; what was raised in the
  // first one is gone and has to be raised again.
  const stored = { notificationSwitches: storage.get('notificationSwitches') ?? '' }
  const { center: later } = aCenter({ stored })
  later.raiseError('tanks', 'blackWarning')
  later.raiseError('tanks', 'blackCaution')
  expect(later.errorCount).toBe(0)
  // 'Black fills up' was raised while its group was off and appears without a new raise. 'Black is
  // full' stays away because its own switch is still off.
  later.toggleGroup(later.notificationGroupList.tanks, 'showInMessageCenter')
  expect(titles(later)).toEqual(['Black fills up'])
})

const slide = { title: 'Slide is out', show: '$rootScope.circuits.slide.state' }

/** A coach whose slide, and whose door, reports by a dimmer status. */
function aCoachWith(additionalMessages: Record<string, unknown>, removeMessages?: string[]) {
  // The slide lists all the messages given, so a frame for circuit 3 has each of them looked at.
  const circuits = { 3: { refName: 'slide', type: 'status', processWarning: Object.keys(additionalMessages) } }
  return aCoach({
    circuits: { dcDim: { circuits } },
    messageCenter: { present: true, additionalMessages, removeMessages },
  })
}

/**
 * Circuit 3 at level 200 turns the state that slide.show reads to true, and at level 0 to false.
 */
const slideOut = [3, 255, 200]
const slideIn = [3, 255, 0]

// Most rows show nothing: a zone that the coach lacks, an expression that fails and a message that
// is null must each be passed over without stopping the center. A message without a title gets
// 'error msg'.
test.each([
  ['a warning', { warning: slide }, ['Slide is out']],
  [
    'a caution that holds beside a warning that does not',
    { caution: slide, warning: { show: false } },
    ['Slide is out'],
  ],
  ['one without texts', { warning: { show: slide.show } }, ['error msg']],
  ['one for climate zones that the coach lacks', { warning: { ...slide, hvacWarningZones: ['rear'] } }, []],
  ['one that fails', { warning: { show: 'missing.state' } }, []],
  ['one that is none', null, []],
])('a configured message: %s', (_, message, expected) => {
  const coach = aCoachWith({ message })
  expect(coach.messageCenterSvc.errorCount).toBe(0)
  coach.receive('1FEDA', slideOut)
  expect(titles(coach.messageCenterSvc)).toEqual(expected)
  coach.receive('1FEDA', slideIn)
  expect(coach.messageCenterSvc.errorCount).toBe(0)
})

test('configured messages are looked at again every 15 s, whatever else was asked in between', () => {
  const coach = aCoachWith({ rear: { warning: { ...slide, hvacWarningZones: ['rear'] } }, slide: { warning: slide } })
  const { messageCenterSvc: center, RootState } = coach
  // Asks for rear alone. If the timer repeated just the last request, slide would never be looked
  // at.
  center.processWarning(['rear'])
  // Set directly and without a frame, so that only the timer can find out.
  Object.assign(RootState.circuits.slide ?? {}, { state: true })
  vi.advanceTimersByTime(15_000)
  expect(titles(center)).toEqual(['Slide is out'])
})

test('a climate message may show on the climate screen only', () => {
  const { hvacSvc, messageCenterSvc, receive } = aCoachWith({
    hvac: {
      warning: { ...slide, hvacWarningZones: ['rear'], hvacWarningMessage: 'Slide!', hvacWarningZoneOnly: true },
    },
    other: { warning: { show: false } },
  })
  // The zone has to be known under both hvacButtons and climateZones, or the message would count
  // as one for a zone that the coach lacks.
  hvacSvc.hvacButtons = ['rear']
  hvacSvc.climateZones.rear = {} as HvacZone
  const shown = [slideOut, slideIn].map(data => {
    receive('1FEDA', data)
    // The text goes to the zone and is cleared to an empty string when the slide is in, while the
    // error count stays 0 throughout.
    return [hvacSvc.climateZones.rear.hvacWarningMessage, messageCenterSvc.errorCount]
  })
  expect(shown).toEqual([
    ['Slide!', 0],
    ['', 0],
  ])
})

test('another configuration takes its own messages along, and does without those that it removes', () => {
  const coach = aCoachWith({ slide: { warning: slide } }, ['lateWarning'])
  const { configLoaderSvc, messageCenterSvc: center } = coach
  center.addNotificationGroup('power', {})
  // Without messageCenterDisplay false this would count at once, but the configuration lists it
  // under removeMessages.
  center.addNotification('power', 'lateWarning', {})
  expect(center.errorCount).toBe(0)
  coach.receive('1FEDA', slideOut)
  expect(center.errorCount).toBe(1)

  const { inForce } = configLoaderSvc
  // The rest of the configuration stays the same, so what changes comes from the missing
  // messageCenter section alone.
  configLoaderSvc.populateData({ data: { ...inForce?.data, messageCenter: undefined } as never })
  // Longer than the 15 s after which messages are looked at again: the slide is still out, and its
  // message must not return.
  vi.advanceTimersByTime(20_000)
  expect(summary(center)).toEqual([0, 'good'])
  center.addNotificationGroup('power', {})
  // The new configuration removes nothing, so the same name now shows.
  center.addNotification('power', 'lateWarning', { title: 'Late' })
  expect(titles(center)).toEqual(['Late'])
})
