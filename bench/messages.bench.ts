/*
 * Checks that raising and releasing the same message over and over does not make the heap grow.
 */
import { createServices } from '../app/services'
import { MemoryPlatform } from '../platform/memory'
import { type Measure, memoryInUse } from './measure'

const TIMES = 10_000

export default function* (): Generator<Measure> {
  const { messageCenterSvc } = createServices({ platform: new MemoryPlatform() })
  // Both are called without their object, so they must not depend on "this".
  const { raiseError, releaseError } = messageCenterSvc
  messageCenterSvc.addNotificationGroup('tanks', {})
  messageCenterSvc.addNotification('tanks', 'blackWarning', {
    title: 'Black tank is full',
    messageCenterDisplay: false,
  })
  const raiseAndRelease = () => {
    for (let count = 0; count < TIMES; count++) {
      raiseError('tanks', 'blackWarning')
      releaseError('tanks', 'blackWarning')
    }
    return memoryInUse()
  }
  // What the first runs leave behind is code that has been compiled.
  const [, , before, after] = [1, 2, 3, 4].map(raiseAndRelease)
  // The difference between the third run and the fourth, thus of one run of 10,000, from MB to KB:
  // 0.005 becomes 5.
  const value = (after - before) * 1000
  yield { name: 'Memory kept after a message was raised and released 10,000 times', value, unit: 'KB', atMost: 10 }
}
