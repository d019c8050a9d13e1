import type { CanCommand, CommandList } from '../../common/can'
import type { ConfigRecord } from '../../common/circuit'

/** Slide rooms with inflatable seals. So far it only keeps them and what they will send by. */
export class ValidSystem {
  constructor(
    readonly slides: ConfigRecord[],
    readonly sendCAN: (command: CanCommand) => void,
    readonly canHandler: (commands: CommandList | undefined) => void,
    readonly hide = false,
  ) {}
}
