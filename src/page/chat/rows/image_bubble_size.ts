import type { PictureSize } from '../../../platform/image_edit/picture_edit'

const most: PictureSize = { width: 150, height: 210 }
const least = 72

/** How large a picture with that ratio of width to height stands in a chat, in design points. */
export function imageBubbleSize(ratio: number): PictureSize {
  const height = most.width / ratio
  const size =
    height > most.height ? { width: most.height * ratio, height: most.height } : { ...most, height }
  return { width: Math.max(least, size.width), height: Math.max(least, size.height) }
}
