import type { PictureSize } from '../../platform/image_edit/picture_edit'
import type { PixelBounds } from '../../platform/image_edit/picture_pixels'
import type { ChatBubbleNinePatchConfig } from './chat_bubble_snapshot'
import { type EdgeInsets, mapEdges } from './edge_insets'

/** Clockwise. */
export const chatBubbleCorners = ['top_left', 'top_right', 'bottom_right', 'bottom_left'] as const
export type ChatBubbleCornerPosition = (typeof chatBubbleCorners)[number]

/** How a bubble's picture is cut: what lies within the cuts stretches, the corners keep their size. */
export interface NinePatch {
  /** How far the cuts lie from the edges of what can be seen, in the picture's pixels. */
  readonly cuts: EdgeInsets
  /** How far they lie from these edges on the screen, in design points. */
  readonly caps: EdgeInsets
}

const pixelsPerPoint = 3

/** Undefined when nothing is left to stretch. */
export function ninePatchOf(
  visible: PixelBounds,
  config: ChatBubbleNinePatchConfig | undefined,
): NinePatch | undefined {
  const { sourceScale = pixelsPerPoint } = config ?? {}
  const scale = Number.isFinite(sourceScale) && sourceScale > 0 ? sourceScale : 1
  const middle = within(visible, givenMiddle(config) ?? middleOf(visible))
  if (isEmpty(middle)) return undefined
  const whole = mapEdges(middle, Math.round)
  const stretch = isEmpty(whole) ? middle : whole
  const cuts = {
    left: stretch.left - visible.left,
    top: stretch.top - visible.top,
    right: visible.right - stretch.right,
    bottom: visible.bottom - stretch.bottom,
  }
  return { cuts, caps: mapEdges(cuts, (cut) => cut / scale) }
}

function givenMiddle(config: ChatBubbleNinePatchConfig | undefined): PixelBounds | undefined {
  const { stretchXStart: left, stretchXEnd: right, stretchYStart: top, stretchYEnd: bottom } = config ?? {}
  if (left === undefined || right === undefined || top === undefined || bottom === undefined) return undefined
  return isEmpty({ left, top, right, bottom }) ? undefined : { left, top, right, bottom }
}

function middleOf({ left, top, right, bottom }: PixelBounds): PixelBounds {
  const [x, y] = [(left + right) / 2, (top + bottom) / 2]
  return { left: x - 1, top: y - 1, right: x + 1, bottom: y + 1 }
}

const isEmpty = ({ left, top, right, bottom }: PixelBounds) => left >= right || top >= bottom

function within(outer: PixelBounds, { left, top, right, bottom }: PixelBounds): PixelBounds {
  const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most)
  return {
    left: clamp(left, outer.left, outer.right),
    top: clamp(top, outer.top, outer.bottom),
    right: clamp(right, outer.left, outer.right),
    bottom: clamp(bottom, outer.top, outer.bottom),
  }
}

/**
 * How far a picture that fills a square is moved for what can be seen of it to touch the square's corner, as shares of
 * the square's side.
 */
export function cornerShift(
  { width, height }: PictureSize,
  visible: PixelBounds,
  corner: ChatBubbleCornerPosition,
) {
  const side = Math.max(width, height)
  const [aside, above] = [(side - width) / 2, (side - height) / 2]
  const x = corner.endsWith('left') ? -(aside + visible.left) : side - aside - visible.right
  const y = corner.startsWith('top') ? -(above + visible.top) : side - above - visible.bottom
  return { x: x / side, y: y / side }
}
