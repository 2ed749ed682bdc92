/** Quieter than this is silence. */
const SILENCE_DB = -50
const LOUDEST = 255

/** A level from 0 to 1 as a volume from 0 to 255, by how loud it seems. */
export function volumeOf(level: number): number {
  const decibels = 20 * Math.log10(Math.max(level, 1e-6))
  return Math.round(LOUDEST * Math.min(1, Math.max(0, 1 - decibels / SILENCE_DB)))
}

/** How loud a member is, by what the browser counts of the sound that has arrived. */
export class SoundLevel {
  #energy = 0
  #seconds = 0

  /** The level since the last call, from 0 to 1. */
  read({ energy, seconds }: { readonly energy: number; readonly seconds: number }): number {
    const level = Math.sqrt(Math.max(0, energy - this.#energy) / Math.max(0.001, seconds - this.#seconds))
    this.#energy = energy
    this.#seconds = seconds
    return level
  }
}

/** Listens to a track that plays nowhere, such as the microphone's. */
export class LevelMeter {
  readonly #context = new AudioContext({
    latencyHint: 'playback',
    sinkId: { type: 'none' },
  } as AudioContextOptions)
  readonly #analyser = this.#context.createAnalyser()
  readonly #samples: Float32Array<ArrayBuffer>

  constructor(readonly track: MediaStreamTrack) {
    // So many samples last a third of a second.
    this.#analyser.fftSize = 16_384
    this.#samples = new Float32Array(this.#analyser.fftSize)
    this.#context.createMediaStreamSource(new MediaStream([track])).connect(this.#analyser)
    void this.#context.resume()
  }

  /** The level of the last moments, from 0 to 1. */
  get level(): number {
    this.#analyser.getFloatTimeDomainData(this.#samples)
    return Math.sqrt(this.#samples.reduce((sum, sample) => sum + sample * sample, 0) / this.#samples.length)
  }

  close(): void {
    void this.#context.close()
  }
}
