/*
 * Describes two zones of coloured light that are driven in different ways. The salon mixes a
 * colour from three dimmer outputs, so its colours are percentages, while the awning has a
 * controller that takes a numbered message, so its colours carry that message. The names salonRgb
 * and awningRgb stand both in the zones and under dcLoad2, and have to agree.
 */
import type { CoachFile } from '../coach/CoachFile'
import { output } from '../coach/keys'
import { RgbController } from '../coach/RgbController'

// The dimmer outputs of the zone in the salon
const [RED, GREEN, BLUE, POWER] = [101, 102, 103, 104]

const channel = (refName: string) => ({ refName, type: 'light', room: 'rgb', dimmable: true })
/**
 * Purple is red 50, green 0 and blue 100. The button's own colour is given apart and not worked
 * out from these.
 */
const levels = (buttonColor: string, red: number, green: number, blue: number) => ({
  buttonColor,
  rgbPercentage: { red, green, blue },
})

/** What the controller under the awning is told: 1 to 7 are its colours, 8 is the show, 9 switches it on or off. */
const tell = (color: number) => [`can,0x19ACE700,02,0${color},FF,FF,FF,FF,FF,FF`]
/**
 * Green, number 4, sends "02,04" and then six times FF. As `tell` writes the 0 itself, a number
 * may have one digit.
 */
const named = (buttonColor: string, color: number) => ({ buttonColor, message: tell(color) })

export default {
  about: 'Has coloured lights in the salon and under the awning.',
  families: [RgbController],
  configuration: {
    rgb: {
      zone1: {
        refName: 'salonRgb',
        name: 'Salon RGB',
        rgbCircuits: { red: RED, green: GREEN, blue: BLUE, power: POWER },
        power: [output(POWER, 'toggle')],
        colors: {
          white: levels('#ffffff', 100, 100, 100),
          red: levels('#e53935', 100, 0, 0),
          purple: levels('#8e24aa', 50, 0, 100),
          blue: levels('#1e88e5', 0, 0, 100),
        },
      },
      zone2: {
        refName: 'awningRgb',
        name: 'Awning RGB',
        power: tell(9),
        show: tell(8),
        colors: { white: named('#ffffff', 1), red: named('#e53935', 2), green: named('#43a047', 4) },
      },
    },
    circuits: {
      dcDim: {
        circuits: {
          [RED]: channel('salonRed'),
          [GREEN]: channel('salonGreen'),
          [BLUE]: channel('salonBlue'),
          [POWER]: channel('salonPower'),
        },
      },
      dcLoad2: { circuits: { 21: { refName: 'salonRgb' }, 22: { refName: 'awningRgb' } } },
    },
  },
} satisfies CoachFile
