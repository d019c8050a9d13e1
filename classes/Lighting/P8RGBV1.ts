/*
 * Fits the shared zone logic to 16-bit colours and seven fixed speeds.
 */
import { P8RGB, type Rgb } from './P8RGB'
import type { Parts } from './rgbColors'

/** A zone on the first version of the controller. */
export class P8RGBV1 extends P8RGB {
  readonly freqArr = ['1/2 sec', '1 sec', '2 sec', '4 sec', '8 sec', '16 sec', '32 sec']
  /**
   * Matches freqArr index by index: '4 sec' is sent as 8.
   */
  protected readonly halfSeconds = [1, 2, 4, 8, 16, 32, 64]
  protected readonly depths: Rgb = [5, 6, 5]
  protected readonly codeBit = 2
  frequency = 6

  /**
   * All three sliders follow the colour here.
   */
  protected slidersFor({ rgb, lightened, darkened }: Parts): P8RGB['sliders'] {
    return { rgb, saturation: darkened, brightness: lightened }
  }
}
