/** Distances from the edges of a box, in design points. */
export interface EdgeInsets {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export const noInsets: EdgeInsets = { left: 0, top: 0, right: 0, bottom: 0 }

/**
 * Compares edge by edge, since two objects with equal distances still differ under `===`.
 */
export const isSameInsets = (a: EdgeInsets, b: EdgeInsets): boolean =>
  a.left === b.left && a.top === b.top && a.right === b.right && a.bottom === b.bottom

/**
 * `change` also gets the edge's name, so it can treat sides differently. The result is a new
 * object; the given one stays as it is.
 */
export const mapEdges = (
  { left, top, right, bottom }: EdgeInsets,
  change: (length: number, edge: keyof EdgeInsets) => number,
): EdgeInsets => ({
  left: change(left, 'left'),
  top: change(top, 'top'),
  right: change(right, 'right'),
  bottom: change(bottom, 'bottom'),
})
