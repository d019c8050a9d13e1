/*
 * Switches a simulated coach to one link, sends a lamp command and reads what console.debug
 * printed, once with remote help off and once with it on.
 */
import { expect, test, vi } from 'vitest'
import { aSimulatedCoach, eventually } from '../simulator/aSimulatedCoach'

test.each([
  ['local', {}],
  ['local', { plain: true }],
  ['remote', {}],
] as const)(
  'support sees every frame of the %s link of a module %j, and the log of others only those sent',
  async (kind, options) => {
    const { panel } = aSimulatedCoach(options)
    await eventually(() => expect(panel.SocketSvc.configDataReady && panel.SocketSvc.isReady()).toBe(true))
    panel.SocketSvc.setActiveSocket(kind)
    await eventually(() => expect(panel.SocketSvc.isReady()).toBe(true))
    const linesOfATouch = async () => {
      // Lines of an earlier touch must not count for the second one.
      vi.mocked(console.debug).mockClear()
      panel.dgnSvc.configCan('frontCeilingLight', 'pressRelease')
      await vi.advanceTimersByTimeAsync(2000)
      return vi.mocked(console.debug).mock.calls.flat()
    }
    // A sent line needs 1FEDB and the address 00, while a received one needs 1FEDA and may carry
    // any two hex digits there.
    const sent = expect.stringMatching(/^1FEDB:00:01 FF( [\dA-F]{2}){6}$/)
    const received = expect.stringMatching(/^1FEDA:[\dA-F]{2}:01 FF( [\dA-F]{2}){6}$/)
    const lines = await linesOfATouch()
    expect(lines).toContainEqual(sent)
    expect(lines).not.toContainEqual(received)
    panel.remoteHelp.remoteHelpOn = true
    expect(await linesOfATouch()).toEqual(expect.arrayContaining([sent, received]))
  },
)
