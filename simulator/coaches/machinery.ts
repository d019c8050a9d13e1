import type { CoachFile } from '../coach/CoachFile'
import { Indicators, indicatorsOf } from '../coach/Indicators'
import { drives, restsWhileDriving } from '../coach/keys'
import { Machinery } from '../coach/Machinery'

/** The first output of each, which drives it out or up; the next one drives it back. */
const [SOFA, KITCHEN, BED, AWNING, LIFT, BUNK, LOCK] = [110, 112, 114, 116, 118, 120, 122]
const [LOCK_STATUS, LOCK_INDICATOR, BED_LIFT] = [124, 125, 126]
const names: Record<string, string> = { Ext: 'Extend', Ret: 'Retract' }

/** What a key drives out, and another one back. Those of an awning lock each other for a moment. */
function pair(number: number, type: string, refName: string, name: string, fields = {}, ways = ['Extend', 'Retract']) {
  return ways.map((way, i) => {
    const partner = type === 'awning' && { lockedBy: refName + ways[1 - i] }
    const circuit = {
      refName: refName + way,
      name: `${name} ${way}`,
      displayName: names[way] ?? way,
      type,
      lockOut: true,
    }
    return [number + i, { ...circuit, ...partner, ...drives(number + i), ...fields }]
  })
}

export default {
  about: 'Has slides, an awning, lifts and a bunk that move while the ignition is off.',
  families: [Indicators, Machinery],
  configuration: {
    views: { exterior: true },
    warningMessages: restsWhileDriving('slide', 'awning', 'lift', 'machine'),
    circuits: {
      dcDim: {
        circuits: {
          ...Object.fromEntries([
            ...pair(SOFA, 'slide', 'sofaSlide', 'Sofa Slide'),
            ...pair(KITCHEN, 'slide', 'kitchenSlide', 'Kitchen Slide'),
            ...pair(BED, 'slide', 'bedSlide', 'Bed Slide', { dmBedRaisedStatus: true }),
            ...pair(AWNING, 'awning', 'doorAwning', 'Door Awning', {}, ['Ext', 'Ret']),
            ...pair(LIFT, 'lift', 'cargoLift', 'Cargo Lift', {}, ['Ext', 'Ret']),
            // By this name it is on the home screen, too.
            ...pair(BED_LIFT, 'lift', 'bedLift', 'Bed Lift', {}, ['Raise', 'Lower']),
            ...pair(BUNK, 'machine', 'bunk', 'Bunk', { machineObj: true }),
          ]),
          // Its output ends by itself: the end of a short tap may come before the coach has looked.
          [LOCK]: { refName: 'slideLock', name: 'Slide Lock', type: 'slideLock', press: drives(LOCK).press },
          [LOCK + 1]: {
            refName: 'slideUnlock',
            name: 'Slide Unlock',
            type: 'slideLock',
            press: drives(LOCK + 1).press,
          },
          [LOCK_STATUS]: { refName: 'slideLockStatus', type: 'status' },
          [LOCK_INDICATOR]: {
            refName: 'slideLockIndicator',
            type: 'status',
            lock: true,
            target: ['sofaSlideExtend', 'kitchenSlideExtend', 'bedSlideExtend'],
          },
        },
      },
      dummyPGN: indicatorsOf({
        11: { refName: 'dmBedRaisedStatus', name: 'Bed', system: ['bedSlide'] },
        12: {
          refName: 'kitchenSlideFault',
          name: 'Kitchen Slide',
          exteriorPageSlideFault: 'Motor overload',
          slideFaultTarget: ['kitchenSlide'],
        },
      }),
    },
  },
} satisfies CoachFile
