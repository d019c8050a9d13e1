/*
 * Checks when the shade service holds a shade back, what it reads from status frames, and which
 * room its screen opens on. In the lock tests `underWay` starts with the ignition on and the brake
 * released, so shades with a lock flag are held; setting the brake then frees them. The same press
 * is repeated after each change, because the lock is judged at the touch. The last test closes the
 * lock while a finger is still down.
 */
import { expect, test, vi } from 'vitest'
import { type CircuitEvent, circuitTouch, type Touches } from '../../../app/core/gestures'
import { aCoach } from '../../coach'
import { touchKey } from '../../finger'

/** May move while the park brake is set or the ignition is off. */
const warningMessages = {
  shade: { type: 'shade', message: 'x', condition: { parkBrakeStatus: true, ignitionSwitchStatus: false } },
}

/** The instances that a press moves, in a coach whose ignition is on and whose brake is released. */
function underWay(shades: Record<string, object>) {
  const coach = aCoach({ shades, shadeButtons: ['front', 'masterBedroom'], warningMessages })
  const { RootState, sent, shadeSvc } = coach
  // With the brake not set either, neither condition of the warning holds, so the locks are closed
  // from the start.
  RootState.ignitionSwitchStatus = true
  return {
    ...coach,
    sent,
    moved(name: string, way: 'up' | 'down' | 'stop', touch: CircuitEvent = 'press') {
      // Empties the shared list, so that the answer covers this touch alone. The first byte after
      // the id is the number moved: `19FEDF00 03 ...` gives 3.
      sent.length = 0
      shadeSvc.shadeCanMessages(name, way, 'dayCircuit', touch)
      return sent.map(frame => Number.parseInt(frame.split(' ')[1], 16))
    },
  }
}

test('the interlock is judged at each touch', () => {
  const shade = { location: 'joggable', dayCircuit: { joggable: [3, 4] }, lockOutCircuits: [3], lockOutShadeDown: true }
  const { RootState, SocketSvc, moved } = underWay({ shade })
  // `lockOutCircuits` limits the lock to 3, so 4 still goes down, and up is free for both.
  expect([moved('shade', 'down'), moved('shade', 'up')]).toEqual([[4], [3, 4]])
  RootState.parkBrakeStatus = true
  expect(moved('shade', 'down')).toEqual([3, 4])
  // While `waitForStatus` is set, a set brake does not open the lock, unless `dummyParkBrakeRan`
  // is set as well. From a remote socket the lock closes again in spite of both.
  RootState.waitForStatus = true
  expect(moved('shade', 'down')).toEqual([4])
  RootState.dummyParkBrakeRan = true
  expect(moved('shade', 'down')).toEqual([3, 4])
  vi.spyOn(SocketSvc, 'activeSocket').mockReturnValue('remote')
  expect(moved('shade', 'down')).toEqual([4])
})

test('what never moves one way has no lock for it, but keeps that of the other', () => {
  const shade = {
    location: 'joggable',
    dayCircuit: { joggable: [3, 4] },
    ignoreUp: [3],
    lockOutShadeUp: true,
    lockOutShadeDown: true,
  }
  const { moved } = underWay({ shade })
  // `ignoreUp` lifts the upward lock from the whole shade: 3 stays still because it is ignored,
  // but 4 moves although `lockOutShadeUp` is set. Downward both are held.
  expect([moved('shade', 'up'), moved('shade', 'down')]).toEqual([[4], []])
})

test.each<[what: string, master: object]>([
  ['texts', { dayCircuit: [3, 4, 5], canMessages: { down: ['can,0x19FEDF00,{shadeCircuits},0,0,0,0,0,0,0'] } }],
  ['frames', { dayCircuit: [3, 4, 5] }],
  ['outputs', { location: 'masterJog', dayCircuit: { z4: { down: [3, 4, 5] } } }],
  [
    'group commands',
    {
      hasGroupCommands: true,
      dayCircuit: {
        canMessages: {
          downMessages: {
            press: { all: { messages: [3, 4, 5].map(number => `can,0x19FEDF00,0x0${number},0,0,0,0,0,0,0`) } },
          },
        },
      },
    },
  ],
])('a master that sends %s leaves out the shades that are locked', (what, master) => {
  // Outputs are nested under `z4`, so the single shades need the same shape as the master for
  // their numbers to match.
  const numbers = (...circuits: number[]) => (what === 'outputs' ? { z4: { down: circuits } } : circuits)
  // The master reaches 3, 4 and 5, of which only 3 is free. Number 5 belongs to a shade of another
  // room, on its night side, and must be left out all the same.
  const { RootState, moved } = underWay({
    front: { room: 'Front Master', ...master },
    free: { room: 'front', dayCircuit: numbers(3) },
    locked: { room: 'front', dayCircuit: numbers(4), lockOutShadeDown: true },
    bed: { room: 'masterBedroom', dayCircuit: 0, nightCircuit: numbers(5), lockOutShadeDown: true },
  })
  expect(moved('front', 'down')).toEqual([3])
  // The release must not end on a locked shade either. A master that sends nothing at the release
  // also meets this.
  expect([4, 5]).not.toContain(moved('front', 'stop', 'pressRelease').at(-1))
  RootState.parkBrakeStatus = true
  expect(moved('front', 'down')).toEqual([3, 4, 5])
})

test('each kind of status tells which way a shade moves', () => {
  const P8 = { 6: { refName: 'bunkShade', type: 'shades', shade: 'bunk', revPol: true } }
  const { receive, shadeSvc } = aCoach({
    DGN: { status: { P8_DC_LOAD_STATUS: '63' } },
    circuits: {
      P8DcLoad: { circuits: P8 },
      dcDim: { circuits: { 9: { refName: 'galleyNightDown', type: 'shadeIndicator', shade: 'galley' } } },
    },
    shades: {
      label: ['dayNight'],
      door: { dayCircuit: [4, 5], nightCircuit: [6] },
      inverted: { dayCircuit: 0, nightCircuit: [4], invertShadeState: false },
      window: { location: 'joggable', dayCircuit: { joggable: [4] } },
      galley: { location: 'z4' },
      bunk: { dayCircuit: [6] },
    },
  })
  const { door, inverted, window, galley, bunk } = shadeSvc.shades
  // 0x14 reads as up and 0x44 as down. `door` goes by the first byte, 4. `inverted` has
  // `invertShadeState` set to false and reads the same frame the other way round. The joggable
  // `window` goes by the second byte, here 9, so it stays untouched; with 0xff there it goes by
  // the first.
  receive('1FEDE', [4, 9, 200, 0x14])
  expect(door).toMatchObject({ dayUpState: true, dayDownState: false })
  expect(inverted).toMatchObject({ nightUpState: false, nightDownState: true })
  expect([door.nightUpState, window.dayUpState]).toEqual([undefined, undefined])
  receive('1FEDE', [4, 0xff, 0, 0x30])
  expect(door).toMatchObject({ dayUpState: false, dayDownState: false })
  receive('1FEDE', [9, 4, 200, 0x44])
  expect(window).toMatchObject({ dayUpState: false, dayDownState: true })
  receive('1FEDE', [4, 0xff, 200, 0x14])
  expect(window).toMatchObject({ dayUpState: true, dayDownState: false })

  // The circuit's name, `galleyNightDown`, tells which state it sets. 200 counts as moving and 100
  // does not.
  receive('1FEDA', [9, 0xff, 200])
  expect(galley).toMatchObject({ nightDownState: true })
  receive('1FEDA', [9, 0xff, 100])
  expect(galley).toMatchObject({ nightDownState: false })

  // For this circuit with `revPol`, 01 is up and 00 is down; the other two values mean neither.
  const states = [0b01, 0b00, 0b10, 0b11].map(bits => {
    receive('16300', [0, 6, bits])
    return [bunk.dayUpState, bunk.dayDownState]
  })
  expect(states).toEqual([
    [true, false],
    [false, true],
    [false, false],
    [false, false],
  ])
})

test('the screen opens on the first room that has a shade to show', () => {
  const shades = { a: { room: 'front' }, b: { room: 'rear' }, rear: { room: 'Rear Master' } }
  const { navSvc, shadeSvc } = aCoach({ shades, shadeButtons: ['front', 'rear', 'bath'] })
  const opened = () => {
    navSvc.changeScreen('shades')
    return shadeSvc.currentShadeZone
  }
  expect(opened()).toBe('front')
  shadeSvc.shades.a.hide = true
  shadeSvc.currentShadeZone = 'bath'
  // The list is read from left to right: the zone is still 'bath' before `opened()` changes it.
  // Hiding its only shade takes 'front' off the buttons, whereas 'bath', with no shades, keeps its
  // button but is passed over on opening.
  expect([shadeSvc.roomButtons, shadeSvc.currentShadeZone, opened()]).toEqual([['rear', 'bath'], 'bath', 'rear'])
})

test.each<[string, (coach: ReturnType<typeof underWay>) => Touches]>([
  [
    'the pair of keys on the home screen',
    ({ exteriorCtrl, shadeSvc }) =>
      exteriorCtrl.machineryTouch({ drives: 'shadeDown', isLocked: () => shadeSvc.isPairLocked('shadeDown') }),
  ],
  [
    'a master that tells all at once',
    ({ shadeSvc }) =>
      circuitTouch(
        { press: ['down'], hold: ['down'] },
        event => shadeSvc.shadeCanMessages('master', event === 'press' ? 'down' : 'stop', 'dayCircuit', event),
        {
          // A function, so that the lock can be asked again during the touch and not only at its
          // start.
          isLocked: () => !shadeSvc.passed,
        },
      ),
  ],
])('%s moves no locked shade, and stops one whose lock closes', (_, key) => {
  const command = (code: string) => [`can,0x19FEDB00,0x04,0xFF,0xC8,0x${code},0xFF,0x00,0xFF,0xFF`]
  const lists = { press: command('A0'), pressRelease: command('B0') }
  const coach = underWay({
    bed: { location: 'joggable', dayCircuit: { joggable: [4] }, lockOutShadeDown: true },
    door: { location: 'z4', dayCircuit: { z4: { close: [4] } }, lockOutShadeDown: true },
    master: { room: 'Master', hasGroupCommands: true, dayCircuit: { canMessages: { downMessages: lists } } },
  })
  const { RootState, sent } = coach
  RootState.circuits.shadeDown = { refName: 'shadeDown', ...lists }
  touchKey(coach, key(coach)).lift()
  // Neither the press nor the release of a locked key reaches the bus.
  expect(sent).toEqual([])
  RootState.parkBrakeStatus = true
  touchKey(coach, key(coach))
  vi.advanceTimersByTime(300)
  RootState.parkBrakeStatus = false
  // The finger stays down, so B0 can only come from the lock that closes.
  RootState.apply()
  expect(sent.map(frame => frame.split(' ')[4])).toEqual(['A0', 'B0'])
})
