import { prefersReducedMotion } from '../motion/reduced_motion'
import { BrowserVideoPlayer } from '../video/video_player'
import type { VapEvent } from './vap_host'
import type { VapPainter } from './vap_painter'

export interface VapPlaybackSettings {
  readonly muted: boolean
  readonly loop: boolean
}

/** One run of one file, drawn on a canvas that outlives it. */
export class VapPlayback {
  readonly #src: string
  readonly #video: BrowserVideoPlayer
  readonly #canvas: VapPainter
  readonly #emit: (event: VapEvent) => void
  #nextFrame = 0
  #stillTimer: ReturnType<typeof setTimeout> | undefined
  #isSeen = true
  #isClosed = false

  constructor(file: Blob, canvas: VapPainter, emit: (event: VapEvent) => void) {
    this.#src = URL.createObjectURL(file)
    this.#video = new BrowserVideoPlayer(
      { type: 'network', path: this.#src },
      { playsMutedWhenRefused: true },
    )
    this.#canvas = canvas
    this.#emit = emit
  }

  configure({ muted, loop }: VapPlaybackSettings): void {
    const { element } = this.#video
    element.muted = muted
    element.loop = loop
    if (loop && element.ended) void this.#video.play()
  }

  /** It stands still while it can't be seen. */
  follow(isSeen: boolean): void {
    this.#isSeen = isSeen
    if (!isSeen) void this.#video.pause()
    else if (this.#video.value.isInitialized && !this.#video.element.ended && !prefersReducedMotion())
      void this.#video.play()
  }

  /** Throws when the file can't be played. */
  async start(): Promise<void> {
    const { element } = this.#video
    await this.#video.initialize()
    if (this.#isClosed) return
    this.#emit({ type: 'ready' })
    element.addEventListener('ended', () => this.#emit({ type: 'completed' }))
    element.addEventListener('error', () => this.#emit({ type: 'error' }))
    this.#waitForFrame(() => this.#emit({ type: 'firstFrame' }))
    if (prefersReducedMotion()) this.#showStill()
    else this.follow(this.#isSeen)
  }

  /** Draws again what is on the screen. */
  redraw(): void {
    if (this.#video.element.readyState >= HTMLMediaElement.HAVE_CURRENT_DATA) {
      this.#canvas.draw(this.#video.element)
    }
  }

  close(): void {
    this.#isClosed = true
    this.#video.element.cancelVideoFrameCallback(this.#nextFrame)
    clearTimeout(this.#stillTimer)
    void this.#video.dispose()
    URL.revokeObjectURL(this.#src)
  }

  #waitForFrame(afterDrawing?: () => void): void {
    this.#nextFrame = this.#video.element.requestVideoFrameCallback(() => {
      this.#waitForFrame()
      this.#canvas.draw(this.#video.element)
      afterDrawing?.()
    })
  }

  #showStill(): void {
    const { durationMs } = this.#video.value
    void this.#video.seekTo(durationMs / 2)
    this.#stillTimer = setTimeout(() => this.#emit({ type: 'completed' }), durationMs)
  }
}
