import type { CanRxFrame, CanTxFrame } from '../../common/can'
import { Utilities } from '../../common/Utilities'
import { frameBytes } from './frameBytes'

/**
 * Puts a frame into the log as support reads it, "1FEDA:80:03 FF C8 FC 00 00 00 00": what it is, who has sent it, and its
 * data. Only frames are logged this way: what else a link carries may hold a PIN or a passphrase.
 */
export function logFrame({ DGN, SA, data }: Pick<CanRxFrame, 'DGN' | 'SA' | 'data'>): void {
  log(DGN, SA === undefined ? [] : [SA], hex(data))
}

/** The same of one that leaves. The module fills in its own source address. */
export function logSentFrame(frame: Pick<CanTxFrame, 'id' | 'data' | 'isSecret'>): void {
  const [low, middle, high, ...data] = frameBytes(frame)
  log(`${high & 1}${hex([middle, low], '')}`, [0], frame.isSecret ? '***' : hex(data))
}

function log(DGN: string, SA: number[], data: string): void {
  console.debug(`${DGN}:${hex(SA)}:${data}`)
}

const hex = (bytes: number[], between = ' ') => Utilities.intToHex(bytes).join(between).toUpperCase()
