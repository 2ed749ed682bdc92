/*
 * Turns a compressed file into a movie and plays it by the clock, with canvas and sounds in step.
 * Inflating, reading and decoding the pictures all finish before an animation exists. Playing sets
 * up a tick that derives the frame from the time played, while visibility decides whether that
 * tick is requested; a run started out of sight therefore waits for its first frame. At most one
 * animation frame request is pending at a time.
 */
import { followSight } from '../motion/follow_sight'
import { prefersReducedMotion } from '../motion/reduced_motion'
import { SvgaCanvas } from './svga_canvas'
import { readSvgaMovie, type SvgaMovie } from './svga_movie'
import { SvgaSounds } from './svga_sounds'

export interface SvgaRun {
  readonly loop: boolean
  readonly onFirstFrame: () => void
  /** Never for a loop. The last frame stays. */
  readonly onCompleted: () => void
}

/** A decoded movie that plays on its own canvas. */
export class SvgaAnimation {
  readonly #movie: SvgaMovie
  readonly #canvas: SvgaCanvas
  readonly #sounds: SvgaSounds
  #nextTick = 0
  /** Draws the next frame of the run; undefined when that is over. */
  #tick: FrameRequestCallback | undefined
  #lastTickAt: number | undefined
  #isSeen = true

  private constructor(movie: SvgaMovie, pictures: ReadonlyMap<string, ImageBitmap>) {
    this.#movie = movie
    this.#canvas = new SvgaCanvas(movie, pictures)
    this.#sounds = new SvgaSounds(movie)
  }

  /** Throws for a file that is no movie. */
  static async decode(file: Blob): Promise<SvgaAnimation> {
    const inflated = file.stream().pipeThrough(new DecompressionStream('deflate'))
    const movie = readSvgaMovie(new Uint8Array(await new Response(inflated).arrayBuffer()))
    return new SvgaAnimation(movie, await decodePictures(movie))
  }

  /** Puts the picture into an element, which sizes it. It stands still while it can't be seen. The result takes it out. */
  show(box: Element): () => void {
    const { element } = this.#canvas
    box.append(element)
    const size = new ResizeObserver(([entry]) => {
      const { width = 0, height = 0 } = entry?.contentRect ?? {}
      // A box without a size, such as a hidden one, leaves the canvas as it was.
      if (width > 0 && height > 0) this.#canvas.resize(width * devicePixelRatio, height * devicePixelRatio)
    })
    size.observe(box)
    const leave = followSight(box, (isSeen) => this.#follow(isSeen))
    return () => {
      leave()
      size.disconnect()
      element.remove()
    }
  }

  set muted(muted: boolean) {
    this.#sounds.muted = muted
  }

  /** Plays from the beginning. A run that is going on is forgotten. */
  play({ loop, onFirstFrame, onCompleted }: SvgaRun): void {
    this.#sounds.rewind()
    const { frameCount, framesPerSecond } = this.#movie
    const isStill = prefersReducedMotion()
    let playedMs = 0
    let shown = -1
    const tick = (now: number) => {
      // The first tick after a start or a pause has no predecessor and adds nothing, so time out
      // of sight doesn't count.
      playedMs += now - (this.#lastTickAt ?? now)
      this.#lastTickAt = now
      // At 20 frames a second, 1,520 ms make 30 passed frames. With 30 frames in the movie, a loop
      // is back at frame 0, while a single run is over and holds frame 29.
      const passed = Math.floor((playedMs / 1000) * framesPerSecond)
      const isOver = !loop && passed >= frameCount
      // Both branches come before the callbacks below: one that calls play() replaces the tick and
      // cancels the request made here.
      if (isOver) this.#tick = undefined
      else this.#nextTick = requestAnimationFrame(tick)
      // With reduced motion the middle frame stands still, but time runs on, so a single run still
      // completes after its usual duration.
      const frame = isStill ? frameCount >> 1 : isOver ? frameCount - 1 : passed % frameCount
      // A frame number that falls means that the loop has begun again.
      if (frame < shown) this.#sounds.rewind()
      if (frame !== shown) this.#canvas.draw(frame)
      if (!isStill) this.#sounds.follow(isOver ? frameCount : frame)
      const isFirst = shown < 0
      shown = frame
      if (isFirst) onFirstFrame()
      if (isOver) onCompleted()
    }
    this.#tick = tick
    this.#follow(this.#isSeen)
  }

  #follow(isSeen: boolean): void {
    this.#isSeen = isSeen
    cancelAnimationFrame(this.#nextTick)
    this.#lastTickAt = undefined
    if (!isSeen) this.#sounds.pause()
    else if (this.#tick) this.#nextTick = requestAnimationFrame(this.#tick)
  }

  dispose(): void {
    cancelAnimationFrame(this.#nextTick)
    this.#canvas.dispose()
    this.#sounds.dispose()
  }
}

async function decodePictures({ media, sprites }: SvgaMovie): Promise<ReadonlyMap<string, ImageBitmap>> {
  // A mask shares the picture of its plain name: "a.matte" and "a" both lead to "a", which is
  // decoded once.
  const keys = new Set(sprites.map(({ imageKey }) => imageKey.replace(/\.matte$/, '')))
  const pictures = new Map<string, ImageBitmap>()
  const decode = async (key: string) => {
    const bytes = media.get(key) as Uint8Array<ArrayBuffer> | undefined
    // A key without bytes gets no picture, whereas bytes that the browser can't decode make the
    // whole decoding fail.
    if (bytes) pictures.set(key, await createImageBitmap(new Blob([bytes])))
  }
  await Promise.all([...keys].map(decode))
  return pictures
}
