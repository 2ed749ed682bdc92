import type { SvgaMovie, SvgaSound } from './svga_movie'

interface Track extends SvgaSound {
  readonly player: HTMLAudioElement
}

/** A movie's own sounds, which follow its frames. */
export class SvgaSounds {
  readonly #tracks: readonly Track[]
  readonly #framesPerSecond: number

  constructor({ sounds, media, framesPerSecond }: SvgaMovie) {
    this.#framesPerSecond = framesPerSecond
    this.#tracks = sounds.flatMap((sound) => {
      const bytes = media.get(sound.audioKey) as Uint8Array<ArrayBuffer> | undefined
      if (!bytes) return []
      return [{ ...sound, player: new Audio(URL.createObjectURL(new Blob([bytes], { type: 'audio/mpeg' }))) }]
    })
  }

  set muted(muted: boolean) {
    for (const { player } of this.#tracks) player.muted = muted
  }

  /** Starts and ends what is due at this frame. */
  follow(frame: number): void {
    for (const { player, startFrame, endFrame, startTimeMs } of this.#tracks) {
      const isDue = frame >= startFrame && frame < endFrame && !player.muted
      if (!isDue) player.pause()
      else if (player.paused && !player.ended) {
        player.currentTime = startTimeMs / 1000 + (frame - startFrame) / this.#framesPerSecond
        // A browser plays sound only on pages that were touched; the effect then goes on without.
        player.play().catch(() => {
          player.muted = true
        })
      }
    }
  }

  /** Pauses the sounds until the next frame. */
  pause(): void {
    for (const { player } of this.#tracks) player.pause()
  }

  /** The movie begins again. */
  rewind(): void {
    this.pause()
    for (const { player } of this.#tracks) player.currentTime = 0
  }

  dispose(): void {
    for (const { player } of this.#tracks) {
      const { src } = player
      player.pause()
      player.removeAttribute('src')
      player.load()
      URL.revokeObjectURL(src)
    }
  }
}
