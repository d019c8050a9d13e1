/*
 * Checks when the automatic start of a generator or engine may be switched, by comparing the
 * commands that reach the main controller with the flags the owner sees. Tests press the key with
 * startAgs and confirm its warning with startAGSEnable. The helper written turns matching frames
 * into pairs such as "01=1", drops other frames and empties the record, so each look shows only
 * what is new.
 */
import { expect, test } from 'vitest'
import type { Power } from '../../classes/Power/Power'
import type { Circuit } from '../../common/circuit'
import { aCoach, type Coach } from '../coach'

/** A coach whose generator can start by itself, or its engine (AES). */
function withGenerator(power: Power = {}) {
  const coach = aCoach()
  Object.assign(coach.powerSvc.power, power)
  return coach
}

/** What the panel has written to the main controller since the last look: "01=1". */
const written = ({ sent }: Coach) =>
  sent.splice(0).flatMap(
    frame =>
      frame
        .match(/^19FED900 FF 96 (..) 0F 0(.) 00 D1 EA$/)
        ?.slice(1)
        .join('=') ?? [],
  )

test('the automatic start is switched on only after its warning, and off at once', () => {
  const coach = withGenerator()
  const { powerSvc, sideBarCtrl } = coach
  sideBarCtrl.startAgs()
  expect([sideBarCtrl.covers().at(-1), written(coach)]).toEqual(['agsWarning', []])
  sideBarCtrl.startAGSEnable()
  expect([sideBarCtrl.agsWarning, powerSvc.power.ags, written(coach)]).toEqual([false, true, ['00=1', '01=1']])
  // The same key, pressed while the start is on, needs no warning and writes the zeros at once.
  sideBarCtrl.startAgs()
  expect([sideBarCtrl.agsWarning, powerSvc.power.ags, written(coach)]).toEqual([false, false, ['00=0', '01=0']])
})

test('a finger that leaves the key after its page is gone switches nothing on', () => {
  const coach = withGenerator()
  const { RootState, sideBarCtrl } = coach
  sideBarCtrl.startAgs()
  sideBarCtrl.agsEnableStatus()
  // The page changes between the warning and its confirmation, so the late confirmation must find
  // nothing left to confirm.
  RootState.changeScreen('home', 'footer')
  sideBarCtrl.startAGSEnable()
  expect(written(coach)).toEqual([])
})

test('another phone that was faster is not undone', () => {
  const coach = withGenerator()
  coach.sideBarCtrl.startAgs()
  // This message sets the flag to on while the warning is open. A confirmation that merely toggled
  // would now write zeros and switch it off.
  coach.receive('15FCE', [1, 0, 1])
  coach.sideBarCtrl.startAGSEnable()
  expect([coach.powerSvc.power.ags, written(coach)]).toEqual([true, []])
})

test('on the remote link neither way to switch it on does', () => {
  const coach = withGenerator()
  const { SocketSvc, powerSvc, sideBarCtrl } = coach
  sideBarCtrl.startAgs()
  // The link changes after the warning was opened, so the confirmation has to check the link again
  // and not rely on the check made by startAgs.
  SocketSvc.setActiveSocket('remote')
  sideBarCtrl.startAGSEnable()
  expect([powerSvc.power.ags ?? false, powerSvc.remoteConfirm]).toEqual([false, true])
  // Resets the remote notice, so that the true expected below comes from the second way, startAgs.
  powerSvc.resetRemoteWarning()
  sideBarCtrl.startAgs()
  expect([sideBarCtrl.agsWarning, powerSvc.remoteConfirm]).toEqual([false, true])
})

test('the engine is made ready first, and the owner told how', () => {
  const coach = withGenerator({ acPower: { ags: { hasAes: true } } })
  coach.sideBarCtrl.startAgs()
  expect(coach.sideBarCtrl.covers().slice(-2)).toEqual(['agsWarning', 'aesNotice'])
  coach.sideBarCtrl.startAGSEnable()
  expect([coach.powerSvc.aesNotice, written(coach)]).toEqual([false, ['00=1', '01=1']])
  coach.sideBarCtrl.startAgs()
  // With an engine, switching off writes other instances than for a generator: 00 is not among
  // them, and four more follow 01.
  expect(written(coach)).toEqual(['01=0', '06=0', '58=0', '4F=0', 'B8=0'])
})

test('a coach that asks for a cycle of the ignition gets a whole one', () => {
  const { receive, sideBarCtrl } = withGenerator({ agsIgnition: true })
  const turn = (ignition: number) => {
    receive('1FFF4', [0, 255, 255, 255, 255, ignition])
    return [sideBarCtrl.agsIgnition, sideBarCtrl.agsWarning]
  }
  // This on and off happens before the key is pressed and must not count as the cycle that is
  // asked for.
  turn(1)
  turn(0)
  sideBarCtrl.startAgs()
  // Off, on and still on leave the panel waiting. Only the off that follows an on completes the
  // cycle and opens the warning.
  expect([0, 1, 1].map(turn)).toEqual(Array(3).fill([true, false]))
  expect(turn(0)).toEqual([false, true])
})

test('on shore power it is switched off, whatever the panel knows of it', () => {
  const coach = withGenerator({ agsIgnition: true })
  const { RootState, sideBarCtrl } = coach
  const shoreSense: Circuit = { refName: 'shoreSense', state: 7 }
  RootState.circuits.shoreSense = shoreSense
  sideBarCtrl.startAgs()
  // The power state never said that the start was on, yet the zeros are written. No cycle of the
  // ignition is asked for either.
  expect([sideBarCtrl.agsWarning, written(coach)]).toEqual([false, ['00=0', '01=0', 'AE=0']])
  shoreSense.state = 0
  sideBarCtrl.startAgs()
  expect([sideBarCtrl.agsIgnition, sideBarCtrl.agsWarning]).toEqual([false, true])
})
