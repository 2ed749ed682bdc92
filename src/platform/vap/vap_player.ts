import { Attempts } from '../../lib_base/util/attempts'
import { EventStream } from '../../lib_base/util/event_stream'
import { followSight } from '../motion/follow_sight'
import type { VapFiles } from './vap_files'
import type { VapEvent, VapPlayParams } from './vap_host'
import { readVapLayout } from './vap_layout'
import { createVapPainter } from './vap_painter'
import { VapPlayback } from './vap_playback'

/** Plays one video with transparency after another on one canvas. */
export class VapPlayer {
  readonly canvas = createVapPainter()
  readonly events = new EventStream<VapEvent>()
  readonly #files: VapFiles
  readonly #attempts = new Attempts()
  #params: VapPlayParams | undefined
  #playback: VapPlayback | undefined
  #isSeen = true

  constructor(files: VapFiles) {
    this.#files = files
    this.canvas.element.addEventListener('webglcontextlost', () => this.events.emit({ type: 'error' }))
  }

  /** What goes wrong is told by an event. */
  async play(params: VapPlayParams): Promise<void> {
    if (params.playbackKey === this.#params?.playbackKey) {
      this.#params = params
      this.#playback?.configure(params)
      return
    }
    this.stop()
    this.#params = params
    const attempt = this.#attempts.begin()
    const emit = (event: VapEvent) => {
      // What can't be played may have come broken.
      if (event.type === 'error') void this.#files.forget(params)
      if (attempt.isCurrent) this.events.emit(event)
    }
    const start = async () => {
      const file = await this.#files.load(params)
      const layout = await readVapLayout(file)
      if (!attempt.isCurrent) return
      this.canvas.setLayout(layout)
      this.#playback?.close()
      this.#playback = new VapPlayback(file, this.canvas, emit)
      this.#playback.configure(this.#params ?? params)
      this.#playback.follow(this.#isSeen)
      await this.#playback.start()
    }
    try {
      await start().catch(async () => {
        await this.#files.forget(params)
        await start()
      })
    } catch (error) {
      emit({ type: 'error', message: error instanceof Error ? error.message : undefined })
    }
  }

  /** Puts the picture into an element, which sizes it. The result takes it out. */
  show(box: Element): () => void {
    const { element } = this.canvas
    box.append(element)
    const leave = followSight(box, (isSeen) => {
      this.#isSeen = isSeen
      this.#playback?.follow(isSeen)
    })
    return () => {
      leave()
      element.remove()
    }
  }

  resize(width: number, height: number): void {
    this.canvas.resize(width, height)
    this.#playback?.redraw()
  }

  stop(): void {
    this.#attempts.cancel()
    this.#params = undefined
    this.#playback?.close()
    this.#playback = undefined
    this.canvas.clear()
  }

  dispose(): void {
    this.stop()
    this.canvas.dispose()
  }
}
