/*
 * Checks when machinery may move and what the owner is told if it may not. Received frames and
 * battery values set the state of the coach, exteriorSvc.conditionMet judges a configured
 * condition against it, and exteriorCtrl.processSlideLockout provides the reason for a locked
 * slide. The texts come from a file that is loaded asynchronously, so tests that read them wait
 * for settle() first.
 */
import { expect, test } from 'vitest'
import texts from '../../../app/json/exteriorOperationMessages.json'
import { aCoach } from '../../coach'
import { settle } from '../../settle'

const plug = { refName: 'truckPlugStatus', type: 'status' }

// Without a condition the answer is no, while an empty one is met. Where there are several
// entries, one that fails is enough: with the brake set and the ignition off, asking for the
// ignition fails the pair. The voltage is a minimum, so 13.2 passes and 13.1 does not, but a
// reading of dashes blocks nothing, nor does a name that is not known.
test.each<[condition: object | undefined, isMet: boolean, given?: { volts?: number | string; plug?: number }]>([
  [undefined, false],
  [{}, true],
  [{ ignitionSwitchStatus: 0, parkBrakeStatus: true }, true],
  [{ ignitionSwitchStatus: true, parkBrakeStatus: true }, false],
  [{ batteryVoltage: 13.2 }, true, { volts: '13.2' }],
  [{ batteryVoltage: 13.2 }, false, { volts: '13.1' }],
  [{ batteryVoltage: 13.2 }, true, { volts: '----' }],
  [{ genericMonitor: true }, false],
  [{ slideLockoutStatus: true }, false],
  [{ nothingOfThatName: true }, true],
  [{ truckPlugStatus: false }, false, { plug: 200 }],
  [{ truckPlugStatus: false }, true, { plug: 0 }],
  [{ truckPlugStatus: true }, true, { plug: 200 }],
])(
  'machinery with a text and the condition %j may move: %s (%j)',
  (condition, isMet, { volts, plug: level = 0 } = {}) => {
    const { exteriorSvc, powerSvc, receive } = aCoach({ circuits: { dcDim: { circuits: { 3: plug } } } })
    receive('1FFF4', [0, 255, 255, 255, 0xfd, 0xfc])
    receive('1FEDA', [3, 0, level])
    Object.assign(powerSvc.batteries, { chassis: { outVoltage: volts } })
    expect(exteriorSvc.conditionMet({ message: 'locked', condition: condition as Record<string, unknown> })).toBe(isMet)
  },
)

test('a truck plug of which a digital input tells locks machinery as well', () => {
  const { exteriorSvc, receive } = aCoach({ circuits: { dummyPGN: { circuits: { 7: plug } } } })
  receive('1FFB8', [7, 1])
  expect(exteriorSvc.conditionMet({ condition: { truckPlugStatus: false } })).toBe(false)
})

test('the truck plug has a text of its own', () => {
  const { exteriorSvc, receive } = aCoach({ circuits: { dcDim: { circuits: { 3: plug } } } })
  receive('1FEDA', [3, 0, 200])
  // The result is not needed here. The call comes first because the text is read after the
  // condition has been judged.
  exteriorSvc.conditionMet({ condition: { truckPlugStatus: false } })
  expect(exteriorSvc.truckPlugMessage).toContain('locked by Truck Plug.')
})

// The maker is found whatever the case of its name, and its texts go before the general ones. A
// customPopupWarning is shown word for word, while userWarning names one of the maker's texts.
test.each([
  ['Nobody', {}, texts.userWarning.genericWarning, texts.slide.genericMessage],
  ['Nobody', { customPopupWarning: 'Mind the dog.' }, 'Mind the dog.', texts.slide.genericMessage],
  ['BREK', {}, texts.brek.userWarning.brekGenericWarning, texts.brek.slide.ignitionOnExtend],
  ['Brek', { userWarning: 'drovantaV2' }, texts.brek.userWarning.drovantaV2, texts.brek.slide.ignitionOnExtend],
])('in a coach by %s with %j the owner reads the right warnings', async (manufacturer, chosen, warning, slides) => {
  const { exteriorSvc } = aCoach(
    {
      coach: { manufacturer, make: '', model: '' },
      warningMessages: { slide: { type: 'slide', message: 'ignitionOnExtend' }, ...chosen },
    },
    { files: { 'exteriorOperationMessages.json': texts } },
  )
  await settle()
  expect([exteriorSvc.userWarningMessage, exteriorSvc.slideMessage]).toEqual([warning, slides])
  expect(exteriorSvc.remoteOperatorWarningMessage).toBe(texts.remoteUserWarning.genericWarning)
})

test('a locked slide tells the reason, as long as there is one', async () => {
  const { exteriorCtrl, exteriorSvc, receive } = aCoach(
    {
      circuits: {
        dcDim: {
          circuits: {
            1: { refName: 'sofaExtend', type: 'slide', lockOut: true },
            2: { refName: 'frontLock', name: 'Front Lock', type: 'slideLock' },
            3: { refName: 'frontLockStatus', type: 'status' },
            4: { refName: 'frontLockIndicator', type: 'status', lock: true, target: 'sofaExtend' },
          },
        },
      },
      warningMessages: { slide: { message: 'off', condition: { ignitionSwitchStatus: false } } },
    },
    { files: { 'exteriorOperationMessages.json': { slide: { off: 'Ignition must be OFF' } } } },
  )
  await settle()
  exteriorCtrl.processSlideLockout('sofaExtend')
  // The changes add up, as each one starts from the state that the one before has left. With the
  // ignition on and the lock closed, the ignition is the reason given, and the lock shows once the
  // ignition is off. When both are gone the text says so, until the locked output brings a new
  // reason. The lockout is processed once, before the first change, and the text has to keep up
  // from there.
  const reasons = [
    () => receive('1FFF4', [0, 255, 255, 255, 255, 0xfd]),
    () => receive('1FEDA', [4, 0, 200]),
    () => receive('1FFF4', [0, 255, 255, 255, 255, 0xfc]),
    () => receive('1FEDA', [4, 0, 0]),
    () => receive('1FEDA', [1, 0, 0, 253]),
  ].map(change => {
    change()
    return exteriorCtrl.lockoutText
  })
  expect(reasons).toEqual([
    'Ignition must be OFF',
    'Ignition must be OFF',
    'Locked by Front Lock',
    'It can be used again.',
    'Locked by the coach',
  ])
  expect(exteriorSvc.slideMessage).toBe('Ignition must be OFF')
})

// The lockOutMessage is a key into the texts of the maker. The first row finds its entry there,
// and the second does not, so the text that warningMessages names for slides is used.
test.each([
  ['of its maker', 'slideSafety', 'Close the door first.'],
  ['of all slides, where its maker has none', 'other', 'Locked by Ignition'],
])('the lock of a slide is explained by the text %s', async (_, lockOutMessage, expected) => {
  const messages = {
    rover: { lockOutMessage: { slideSafety: 'Close the door first.' } },
    slide: { ignition: 'Locked by Ignition' },
  }
  const { exteriorCtrl } = aCoach(
    {
      coach: { manufacturer: 'Rover', make: '', model: '' },
      circuits: { dcDim: { circuits: { 3: { refName: 'sofaExtend', type: 'slide', lockOutMessage } } } },
      warningMessages: { slide: { type: 'slide', message: 'ignition' } },
    },
    { files: { 'exteriorOperationMessages.json': messages } },
  )
  await settle()
  exteriorCtrl.processSlideLockout('sofaExtend')
  expect(exteriorCtrl.lockoutText).toBe(expected)
})
