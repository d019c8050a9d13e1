/*
 * Records which slider values get sent while time is moved by hand. Values that arrive while a
 * slider waits replace each other, so a2 and b1 are never sent.
 */
import { expect, test, vi } from 'vitest'
import { aPanel } from '../panel'

test('a slider sends its first value at once, then the latest one, as fast as the link takes them; two take turns', async () => {
  const { SocketSvc, bleSocketSvc, sliders } = aPanel()
  const sent: string[] = []
  const slide = (slider: string, ...values: number[]) => {
    for (const value of values) {
      sliders.slide(slider, () => {
        sent.push(slider + value)
        SocketSvc.sendCAN(['0x19FEDB00', value])
      })
    }
  }
  slide('a', 1, 2, 3)
  expect(sent).toEqual(['a1'])
  await vi.advanceTimersByTimeAsync(100)
  slide('a', 4)
  slide('b', 1, 2)
  expect(sent).toEqual(['a1', 'a3'])
  // The next command, a4, keeps the link busy for 450 ms, so b2 has still not been sent when 500
  // ms have passed.
  vi.mocked(bleSocketSvc.sendCAN).mockImplementationOnce(() => new Promise(left => setTimeout(left, 450)))
  await vi.advanceTimersByTimeAsync(500)
  expect(sent).toEqual(['a1', 'a3', 'a4'])
  await vi.advanceTimersByTimeAsync(1000)
  expect(sent).toEqual(['a1', 'a3', 'a4', 'b2'])
})
