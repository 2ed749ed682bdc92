/*
 * Measures on a timer and reports a volume from 0 to 255 for each speaker, with the loudest one as
 * the total. The own microphone is metered here as uid 0, while the levels of the others come from
 * the sources. Each round is kept for the next, which lets a volume sink in steps instead of at
 * once. Starting anew first ends the earlier timer and meter.
 */
import type { Clock } from '../clock/clock'
import type { RtcSpeaker, RtcVolumeIndication } from './rtc_engine'
import type { MemberLevel } from './rtc_stay'
import { LevelMeter, volumeOf } from './sound_level'

const TALKING_FROM = 50

interface Sources {
  microphone(): MediaStreamTrack | undefined
  /** How loud the others have been since the last time, from 0 to 1. */
  others(): Promise<readonly MemberLevel[]>
  report(speakers: readonly RtcSpeaker[], totalVolume: number): void
}

/** Says again and again how loud everyone is. */
export class VolumeReports {
  #stop = () => {}
  #meter: LevelMeter | undefined

  constructor(private readonly clock: Clock) {}

  start({ intervalMs, smooth, reportVad }: RtcVolumeIndication, sources: Sources): void {
    this.close()
    if (intervalMs <= 0) return
    let volumes: ReadonlyMap<number, number> = new Map()
    let isReading = false
    this.#stop = this.clock.every(intervalMs, async () => {
      // On a busy device a reading may take longer than the interval.
      if (isReading) return
      isReading = true
      const levels = await this.#read(sources)
      isReading = false
      const before = volumes
      volumes = new Map(
        levels.map(({ uid, level }) => {
          // With smooth at 3, a volume of 200 followed by silence is reported as 60, then 18, then
          // 5. A louder new level wins at once.
          const remains = Math.round(((before.get(uid) ?? 0) * smooth) / 10)
          return [uid, Math.max(volumeOf(level), remains)]
        }),
      )
      const speakers = [...volumes].map(([uid, volume]) => ({
        uid,
        volume,
        isTalking: reportVad && uid === 0 && volume >= TALKING_FROM,
      }))
      // The maximum of no volumes would be -Infinity, so a round without speakers goes unreported.
      if (speakers.length > 0) sources.report(speakers, Math.max(...volumes.values()))
    })
  }

  close(): void {
    this.#stop()
    this.#listenTo(undefined)
  }

  async #read(sources: Sources) {
    this.#listenTo(sources.microphone())
    const own = this.#meter ? [{ uid: 0, level: this.#meter.level }] : []
    return [...own, ...(await sources.others())]
  }

  #listenTo(microphone: MediaStreamTrack | undefined): void {
    // A meter holds an audio context, so it is kept while the track stays the same and closed
    // before another replaces it.
    if (this.#meter?.track === microphone) return
    this.#meter?.close()
    this.#meter = microphone && new LevelMeter(microphone)
  }
}
