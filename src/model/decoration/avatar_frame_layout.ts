import type { FrameMetrics } from '../../platform/image_edit/frame_hole'
import { type EdgeInsets, mapEdges } from './edge_insets'

/** Where the round avatar sits in a frame whose own hole isn't known. */
export const fallbackFrameInsets = (side: number): EdgeInsets => ({
  left: side / 9,
  top: side / 7,
  right: side / 9,
  bottom: (side * 5) / 63,
})

/** Where the avatar sits in the hole of a frame that is drawn as large as `side`. */
export function frameInsets(frame: FrameMetrics, side: number): EdgeInsets {
  const { hole, size } = frame
  const fallback = fallbackFrameInsets(side)
  const [scaleX, scaleY] = [side / size.width, side / size.height]
  const room = Math.min((hole.right - hole.left) * scaleX, (hole.bottom - hole.top) * scaleY)
  const radius = Math.min(room - side * 0.012, (side * 7 * 1.12) / 12) / 2
  if (radius <= 0) return fallback
  const x = ((hole.left + hole.right) / 2) * scaleX
  const y = ((hole.top + hole.bottom) / 2) * scaleY
  const edges = { left: x - radius, top: y - radius, right: side - x - radius, bottom: side - y - radius }
  const insets = mapEdges(edges, (inset) => Math.min(Math.max(inset, 0), side))
  if (isLargeAndDecorative(frame) || isCentred(insets, side)) return insets
  // A hole that is off the middle never makes the avatar smaller than it would be otherwise.
  return mapEdges(insets, (inset, edge) => Math.min(inset, fallback[edge]))
}

const isCentred = ({ left, top, right, bottom }: EdgeInsets, side: number) =>
  Math.abs(left - right) <= side * 0.025 && Math.abs(top - bottom) <= side * 0.025

function isLargeAndDecorative({ hole, size: { width, height }, visible }: FrameMetrics): boolean {
  const shorter = Math.min(width, height)
  const margin = Math.min(visible.left, visible.top, width - visible.right, height - visible.bottom)
  return (
    (visible.right - visible.left) / width >= 0.84 &&
    (visible.bottom - visible.top) / height >= 0.84 &&
    Math.min(hole.right - hole.left, hole.bottom - hole.top) / shorter <= 0.62 &&
    margin / shorter <= 0.08
  )
}
