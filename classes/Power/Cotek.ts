/*
 * Gives the inverter a name; all messages and commands are handled as in the base class.
 */
import { Inverter } from './Inverter'

export class Cotek extends Inverter {
  override readonly name = 'Cotek'
}
