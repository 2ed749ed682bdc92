import type { Clock } from '../clock/clock'
import type { RtcSpeaker, RtcVolumeIndication } from './rtc_engine'
import { LevelMeter, volumeOf } from './sound_level'

const TALKING_FROM = 50

interface Sources {
  microphone(): MediaStreamTrack | undefined
  others(): readonly { readonly uid: number; readonly level: number }[]
  report(speakers: readonly RtcSpeaker[], totalVolume: number): void
}

/** Says again and again how loud everyone is. One report is the mean of several readings. */
export class VolumeReports {
  #stop = () => {}
  #meter: LevelMeter | undefined

  constructor(private readonly clock: Clock) {}

  start({ intervalMs, smooth, reportVad }: RtcVolumeIndication, sources: Sources): void {
    this.close()
    if (intervalMs <= 0) return
    const readings = Math.max(1, smooth)
    let sums = new Map<number, number>()
    let count = 0
    this.#stop = this.clock.every(intervalMs / readings, () => {
      for (const { uid, level } of this.#read(sources)) sums.set(uid, (sums.get(uid) ?? 0) + volumeOf(level))
      if (++count < readings) return
      const speakers = [...sums].map(([uid, sum]) => {
        const volume = Math.round(sum / readings)
        return { uid, volume, isTalking: reportVad && uid === 0 && volume >= TALKING_FROM }
      })
      sums = new Map()
      count = 0
      if (speakers.length > 0) sources.report(speakers, Math.max(...speakers.map(({ volume }) => volume)))
    })
  }

  close(): void {
    this.#stop()
    this.#listenTo(undefined)
  }

  #read(sources: Sources): readonly { readonly uid: number; readonly level: number }[] {
    this.#listenTo(sources.microphone())
    return this.#meter ? [{ uid: 0, level: this.#meter.level }, ...sources.others()] : sources.others()
  }

  #listenTo(microphone: MediaStreamTrack | undefined): void {
    if (this.#meter?.track === microphone) return
    this.#meter?.close()
    this.#meter = microphone && new LevelMeter(microphone)
  }
}
