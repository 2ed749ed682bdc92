import { RtcQuality } from '../rtc_engine'
import type { RtcLine } from './rtc_line'

/** By the share of packets that don't arrive. */
function qualityOf(loss: number): RtcQuality {
  if (loss >= 0.25) return RtcQuality.qualityVbad
  if (loss >= 0.12) return RtcQuality.qualityBad
  if (loss >= 0.05) return RtcQuality.qualityPoor
  return loss >= 0.01 ? RtcQuality.qualityGood : RtcQuality.qualityExcellent
}

/** Judges this user's own network by all its lines together. */
export class LineQuality {
  #received = 0
  #lost = 0

  /** The quality since the last call. */
  async read(lines: readonly RtcLine[]): Promise<{ readonly tx: RtcQuality; readonly rx: RtcQuality }> {
    const all = await Promise.all(lines.map((line) => line.traffic()))
    if (lines.length > 0 && lines.every((line) => line.isBroken))
      return { tx: RtcQuality.qualityDown, rx: RtcQuality.qualityDown }
    const received = all.reduce((sum, each) => sum + each.received, 0)
    const lost = all.reduce((sum, each) => sum + each.lost, 0)
    // A line that was made anew counts from nothing.
    const newlyReceived = Math.max(0, received - this.#received)
    const newlyLost = Math.max(0, lost - this.#lost)
    this.#received = received
    this.#lost = lost
    return {
      tx: qualityOf(Math.max(0, ...all.map((each) => each.lostOnTheWay))),
      rx: qualityOf(newlyLost / Math.max(1, newlyLost + newlyReceived)),
    }
  }
}
