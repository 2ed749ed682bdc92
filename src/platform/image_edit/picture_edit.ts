/** In pixels, of the picture as it is seen: a photo that its camera turned counts as turned. */
export interface PictureSize {
  readonly width: number
  readonly height: number
}

export interface PictureArea extends PictureSize {
  readonly left: number
  readonly top: number
}

/** What becomes of a picture: a part of it, at a size, as a JPEG. */
export interface PictureEdit {
  /** All of it when left out. What lies outside the picture doesn't count, but at least one pixel stays. */
  readonly area?: PictureArea
  /** The area's own when left out. */
  readonly size?: PictureSize
  /** From 0 to 100. */
  readonly quality: number
}

/** The largest size of the same shape whose sides are no longer than that. It never enlarges. */
export function fitWithin({ width, height }: PictureSize, maxSide: number): PictureSize {
  const longest = Math.max(width, height)
  if (longest <= maxSide) return { width, height }
  const shorten = (side: number) => Math.max(1, Math.round((side * maxSide) / longest))
  return { width: shorten(width), height: shorten(height) }
}
