type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>

/** The items by their index, as they lay when one of them was lifted. */
export type Boxes = ReadonlyMap<number, Box>

/** In a list an item changes places when the dragged one covers half of it. */
export function targetInList(boxes: Boxes, from: number, ownTop: number, ownHeight: number): number {
  let target = from
  for (const [index, { top, height }] of boxes) {
    const middle = top + height / 2
    if (index < from && ownTop < middle) target = Math.min(target, index)
    if (index > from && ownTop + ownHeight > middle) target = Math.max(target, index)
  }
  return target
}

/** In a grid it changes places with the tile below the finger. */
export function targetInGrid(boxes: Boxes, from: number, x: number, y: number): number {
  for (const [index, { left, top, width, height }] of boxes) {
    if (x >= left && x < left + width && y >= top && y < top + height) return index
  }
  return from
}

/** How far the others in a list move to make room. */
export function shiftInList(boxes: Boxes, from: number, target: number, index: number): number {
  const own = boxes.get(from)!
  const [above, below] = boxes.has(from + 1) ? [own, boxes.get(from + 1)!] : [boxes.get(from - 1)!, own]
  const room = own.height + below.top - above.top - above.height
  if (index > from && index <= target) return -room
  return index < from && index >= target ? room : 0
}

/** Where the dragged item comes to rest. */
export function restAt(
  boxes: Boxes,
  from: number,
  target: number,
): { readonly left: number; readonly top: number } {
  const { left, top, height } = boxes.get(target)!
  return { left, top: target > from ? top + height - boxes.get(from)!.height : top }
}
