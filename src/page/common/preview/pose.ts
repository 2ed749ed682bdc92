import type { PictureSize } from '../../../platform/image_edit/picture_edit'

export interface Point {
  readonly x: number
  readonly y: number
}

/** How a picture lies on its page: moved from the middle, and enlarged from the size at which all of it shows. */
export interface Pose extends Point {
  readonly scale: number
}

export const atRest: Pose = { x: 0, y: 0, scale: 1 }

/** The size at which all of a picture shows in a box; the box itself while the picture's size isn't known. */
export function containedSize(picture: PictureSize | undefined, box: PictureSize): PictureSize {
  if (!picture || Math.min(picture.width, picture.height, box.width, box.height) <= 0) return box
  const scale = Math.min(box.width / picture.width, box.height / picture.height)
  return { width: picture.width * scale, height: picture.height * scale }
}

/** What a picture may do on its page. Both sizes are in points, the picture's as it lies at rest. */
export class PoseLimits {
  /** The scale at which the picture covers the page. */
  readonly cover: number
  readonly most: number

  constructor(
    private readonly picture: PictureSize,
    private readonly page: PictureSize,
  ) {
    this.cover = Math.max(page.width / picture.width, page.height / picture.height)
    this.most = this.cover * 4
  }

  /** How far an enlarged picture can be moved before its edge shows. */
  reach(scale: number): Point {
    return {
      x: Math.max(0, (this.picture.width * scale - this.page.width) / 2),
      y: Math.max(0, (this.picture.height * scale - this.page.height) / 2),
    }
  }

  /** The allowed pose next to this one. */
  nearest(pose: Pose): Pose {
    const scale = Math.min(Math.max(pose.scale, 1), this.most)
    const { x, y } = zoomedAround(atRest, pose, scale)
    const reach = this.reach(scale)
    return { x: clamp(x, reach.x), y: clamp(y, reach.y), scale }
  }
}

/** The pose at another scale, with what lies at the point staying there. */
export function zoomedAround(point: Point, pose: Pose, scale: number): Pose {
  const factor = scale / pose.scale
  return { x: point.x - (point.x - pose.x) * factor, y: point.y - (point.y - pose.y) * factor, scale }
}

const clamp = (value: number, most: number): number => Math.min(Math.max(value, -most), most)
