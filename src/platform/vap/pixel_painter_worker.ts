import type { VapLayout } from './vap_layout'
import { cutPixels, type Plane, toPixels } from './yuv_pixels'

export interface PaintOrder {
  readonly canvas?: OffscreenCanvas
  readonly layout?: VapLayout
  readonly frame?: VideoFrame
  readonly clear?: true
  /** The effect is over; nothing of it is kept. */
  readonly rest?: true
}

let context: OffscreenCanvasRenderingContext2D | null = null
let layout: VapLayout | undefined
let picture = new ImageData(1, 1)
let planes = new Uint8Array()
/** How often the canvas was wiped. A frame that was under way meanwhile isn't drawn any more. */
let wipes = 0

self.onmessage = async ({ data: order }: MessageEvent<PaintOrder>) => {
  if (order.canvas) context = order.canvas.getContext('2d', { willReadFrequently: true })
  if (order.layout) setLayout(order.layout)
  if (order.clear) clear()
  if (order.rest) rest()
  if (order.frame) {
    await paint(order.frame)
    self.postMessage('painted')
  }
}

function clear(): void {
  wipes++
  context?.clearRect(0, 0, context.canvas.width, context.canvas.height)
}

function rest(): void {
  wipes++
  context = null
  layout = undefined
  picture = new ImageData(1, 1)
  planes = new Uint8Array()
}

function setLayout(next: VapLayout): void {
  layout = next
  picture = new ImageData(next.colors.width, next.colors.height)
  if (!context) return
  context.canvas.width = next.colors.width
  context.canvas.height = next.colors.height
}

async function paint(frame: VideoFrame): Promise<void> {
  const size = frame.allocationSize()
  if (planes.length !== size) planes = new Uint8Array(size)
  const wipesBefore = wipes
  const [light, blue, red]: readonly Plane[] = await frame.copyTo(planes)
  const { colorSpace, format } = frame
  frame.close()
  if (!layout || !light || wipes !== wipesBefore) return
  if (blue && red) toPixels(planes, [light, blue, red], layout, colorSpace.matrix === 'bt709', picture.data)
  // Firefox gives pixels already.
  else if (!blue) cutPixels(planes, light, layout, format?.startsWith('BGR') ? 'blue' : 'red', picture.data)
  context?.putImageData(picture, 0, 0)
}
