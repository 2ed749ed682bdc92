import type { PaintOrder } from './pixel_painter_worker'
import type { VapLayout } from './vap_layout'
import type { VapPainter } from './vap_painter'

/** Workers whose file a bad line has lost. */
const lost = new WeakSet<Worker>()

function startWorker(): Worker {
  const worker = new Worker(new URL('./pixel_painter_worker.ts', import.meta.url), { type: 'module' })
  worker.onerror = () => lost.add(worker)
  return worker
}

/** One is kept for the next effect, because a new one is slow at first. */
let spare: Worker | undefined

/** Has a worker compute the pixels, so that the page stays free. */
export class PixelPainter implements VapPainter {
  readonly element = document.createElement('canvas')
  readonly #worker = spare ?? startWorker()
  #isBusy = false

  constructor() {
    spare = undefined
    const canvas = this.element.transferControlToOffscreen()
    this.#order({ canvas }, [canvas])
    this.#worker.onmessage = () => {
      this.#isBusy = false
    }
  }

  setLayout(layout: VapLayout): void {
    this.#order({ layout })
  }

  /** The browser scales a finished picture at no cost. */
  resize(): void {}

  draw(video: HTMLVideoElement): void {
    // A decoder has few frames to give away; one that can't be drawn in time is left out.
    if (this.#isBusy) return
    this.#isBusy = true
    const frame = new VideoFrame(video)
    this.#order({ frame }, [frame])
  }

  clear(): void {
    this.#order({ clear: true })
  }

  dispose(): void {
    this.element.remove()
    this.#order({ rest: true })
    this.#worker.onmessage = null
    if (spare || lost.has(this.#worker)) this.#worker.terminate()
    else spare = this.#worker
  }

  #order(order: PaintOrder, transfer: Transferable[] = []): void {
    this.#worker.postMessage(order, transfer)
  }
}
