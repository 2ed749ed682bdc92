import { GlPainter } from './gl_painter'
import { PixelPainter } from './pixel_painter'
import type { VapLayout } from './vap_layout'

/** Draws video frames on a canvas with the transparency that they carry. */
export interface VapPainter {
  readonly element: HTMLCanvasElement
  setLayout(layout: VapLayout): void
  /** How many pixels of the screen the picture will cover. */
  resize(width: number, height: number): void
  draw(video: HTMLVideoElement): void
  clear(): void
  dispose(): void
}

let hasFastGl = true

/**
 * Without a graphics processor the browser imitates one, which takes half a second for a frame. Plain arithmetic in a
 * worker then keeps up with the video.
 */
export function createVapPainter(): VapPainter {
  try {
    if (hasFastGl) return new GlPainter()
  } catch {
    hasFastGl = false
  }
  return new PixelPainter()
}
