/*
 * Draws one frame at a time, sprite by sprite in the movie's order, so that later ones lie on top.
 * Sprites without a mask go straight to the visible canvas; masked ones are gathered on a hidden
 * layer, cut by their mask on a second layer and then copied over. The layers have the same pixel
 * size as the visible canvas, and resizing keeps them equal. The current frame number is shared
 * state: drawing sets it, each sprite looks up its own frame with it, and resizing draws it again.
 */
import type { Matrix, SvgaFrame, SvgaMovie, SvgaShape, SvgaSprite } from './svga_movie'

type Context = CanvasRenderingContext2D
type Pictures = ReadonlyMap<string, ImageBitmap>

const MATTE = '.matte'
/** More would only cost time: what moves is never looked at that closely. */
const MAX_PIXELS = 2_000_000

/** Draws a movie's frames. */
export class SvgaCanvas {
  readonly element = document.createElement('canvas')
  readonly #movie: SvgaMovie
  readonly #pictures: Pictures
  readonly #context: Context
  /**
   * Parsed paths by their text, since the same outline may return in many frames.
   */
  readonly #outlines = new Map<string, Path2D>()
  readonly #mattes: ReadonlyMap<string, SvgaSprite>
  /** Where masked sprites and their masks are put together. */
  readonly #layers: Context[] = []
  #frame = 0

  constructor(movie: SvgaMovie, pictures: Pictures) {
    this.#movie = movie
    this.#pictures = pictures
    this.#context = contextOf(this.element)
    const mattes = movie.sprites.filter(({ imageKey }) => imageKey.endsWith(MATTE))
    this.#mattes = new Map(mattes.map((sprite) => [sprite.imageKey, sprite]))
    this.resize(movie.width, movie.height)
  }

  /** Fits the movie into this many pixels. */
  resize(width: number, height: number): void {
    const { width: stageWidth, height: stageHeight } = this.#movie
    const wanted = Math.min(width / stageWidth, height / stageHeight)
    // A stage of 1000 by 500 may grow by the root of 2,000,000 / 500,000, which is 2. In a box of
    // 3000 by 3000 the wanted scale is 3, so the canvas becomes 2000 by 1000.
    const scale = Math.min(wanted, Math.sqrt(MAX_PIXELS / (stageWidth * stageHeight)))
    const [w, h] = [Math.max(1, Math.round(stageWidth * scale)), Math.max(1, Math.round(stageHeight * scale))]
    // Setting a canvas size wipes it even when the size is the same, so an unchanged one stops
    // here.
    if (this.element.width === w && this.element.height === h) return
    for (const { canvas } of [this.#context, ...this.#layers]) {
      canvas.width = w
      canvas.height = h
    }
    // The new size has emptied the canvas, and a still or finished movie would draw nothing by
    // itself.
    this.draw(this.#frame)
  }

  draw(frame: number): void {
    this.#frame = frame
    clear(this.#context)
    const { sprites } = this.#movie
    for (let at = 0; at < sprites.length; at++) {
      const { matteKey, imageKey } = sprites[at]!
      // A key that names no mask finds nothing here, and its sprite is drawn uncut.
      const matte = this.#mattes.get(matteKey)
      // A mask is never drawn for itself, only through the sprites that refer to it.
      if (imageKey.endsWith(MATTE)) continue
      if (!matte) {
        this.#drawSprite(this.#context, sprites[at]!)
        continue
      }
      // Neighbours under one mask are cut together.
      const [masked, mask] = [this.#layer(0), this.#layer(1)]
      this.#drawSprite(masked, sprites[at]!)
      // This moves the outer loop's position too, so the gathered neighbours aren't drawn a second
      // time. Sprites under the same mask with another one between them form separate groups,
      // which keeps the stacking order.
      while (sprites[at + 1]?.matteKey === matteKey) this.#drawSprite(masked, sprites[++at]!)
      this.#drawSprite(mask, matte)
      masked.setTransform(1, 0, 0, 1, 0, 0)
      // What is already on the layer stays only where the mask is opaque, and fades with the
      // mask's alpha. The mode must go back to normal afterwards, as the layer is used again for
      // the next group.
      masked.globalCompositeOperation = 'destination-in'
      masked.drawImage(mask.canvas, 0, 0)
      masked.globalCompositeOperation = 'source-over'
      this.#context.setTransform(1, 0, 0, 1, 0, 0)
      this.#context.drawImage(masked.canvas, 0, 0)
    }
  }

  dispose(): void {
    this.element.remove()
    // A canvas of no size holds no memory, even while something still points at it.
    for (const { canvas } of [this.#context, ...this.#layers]) canvas.width = 0
    // A closed bitmap can't be drawn any more, so nothing may be drawn after this.
    for (const picture of this.#pictures.values()) picture.close()
  }

  #drawSprite(context: Context, { imageKey, frames }: SvgaSprite): void {
    const frame = frames[this.#frame]
    // A sprite may have fewer frames than the movie; past its end it is simply absent.
    if (!frame || frame.alpha <= 0) return
    context.save()
    const scale = this.element.width / this.#movie.width
    // From here on coordinates are in the movie's units. The sprite's own transform multiplies
    // onto this scale, so the order of the two matters.
    context.setTransform(scale, 0, 0, this.element.height / this.#movie.height, 0, 0)
    context.transform(...frame.transform)
    context.globalAlpha = Math.min(1, frame.alpha)
    // The clip follows the sprite's transform, as that is already set, and holds for picture and
    // shapes until the state is restored.
    if (frame.clipPath !== '') context.clip(this.#outline(frame.clipPath))
    const picture = this.#pictures.get(imageKey.replace(MATTE, ''))
    if (picture) drawPicture(context, picture, frame)
    for (const shape of frame.shapes) this.#drawShape(context, shape)
    context.restore()
  }

  #drawShape(context: Context, { outline, style, transform }: SvgaShape): void {
    context.save()
    // A shape's transform comes on top of its sprite's, and the save and restore around it keep it
    // from the next shape.
    context.transform(...(transform as Matrix))
    // Only a path comes from the shared cache. Rectangles and ellipses are added to a fresh one,
    // since adding to a cached path would change it for every later use.
    const path = outline.type === 'path' ? this.#outline(outline.d) : new Path2D()
    if (outline.type === 'rect') {
      path.roundRect(outline.x, outline.y, outline.width, outline.height, outline.cornerRadius)
    }
    if (outline.type === 'ellipse') {
      path.ellipse(outline.x, outline.y, outline.radiusX, outline.radiusY, 0, 0, Math.PI * 2)
    }
    if (style.fill) {
      context.fillStyle = style.fill
      context.fill(path)
    }
    if (style.stroke && style.strokeWidth > 0) {
      const [length, gap, offset] = style.dash
      context.strokeStyle = style.stroke
      context.lineWidth = style.strokeWidth
      context.lineCap = style.lineCap
      context.lineJoin = style.lineJoin
      // A canvas ignores a miter limit of zero, so the default holds then.
      if (style.miterLimit > 0) context.miterLimit = style.miterLimit
      if (length > 0 || gap > 0) context.setLineDash([length, gap])
      context.lineDashOffset = offset
      context.stroke(path)
    }
    context.restore()
  }

  #outline(d: string): Path2D {
    let path = this.#outlines.get(d)
    if (!path) {
      path = new Path2D(d)
      this.#outlines.set(d, path)
    }
    return path
  }

  #layer(index: number): Context {
    let layer = this.#layers[index]
    if (!layer) {
      const canvas = document.createElement('canvas')
      // A layer made after a resize takes the present size; later resizes reach it through the
      // list.
      canvas.width = this.element.width
      canvas.height = this.element.height
      layer = contextOf(canvas)
      this.#layers[index] = layer
    }
    // Each request empties the layer, so what it holds lasts only until the same index is asked
    // for again.
    clear(layer)
    return layer
  }
}

function drawPicture(context: Context, picture: ImageBitmap, { layout }: SvgaFrame): void {
  const { x, y, width, height } = layout
  if (width > 0 && height > 0) context.drawImage(picture, x, y, width, height)
}

function clear(context: Context): void {
  // The transform applies to clearing as well; without the reset only a part of the canvas might
  // be wiped.
  context.setTransform(1, 0, 0, 1, 0, 0)
  context.clearRect(0, 0, context.canvas.width, context.canvas.height)
}

function contextOf(canvas: HTMLCanvasElement): Context {
  const context = canvas.getContext('2d')
  if (!context) throw new Error('the canvas can not be drawn on')
  return context
}
