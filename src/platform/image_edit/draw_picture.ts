import { PlatformError } from '../platform_error'
import type { PictureArea, PictureEdit, PictureSize } from './picture_edit'

type AnyCanvas = HTMLCanvasElement | OffscreenCanvas

/** Draws what the edit asks for on a new canvas. A JPEG knows no transparency, so that turns white. */
export function drawPicture<Canvas extends AnyCanvas>(
  picture: ImageBitmap | HTMLImageElement,
  pictureSize: PictureSize,
  edit: PictureEdit,
  newCanvas: (size: PictureSize) => Canvas,
): Canvas {
  const area = withinPicture(edit.area ?? { left: 0, top: 0, ...pictureSize }, pictureSize)
  const { width, height } = edit.size ?? area
  const canvas = newCanvas({ width, height })
  const context = canvas.getContext('2d') as
    | CanvasRenderingContext2D
    | OffscreenCanvasRenderingContext2D
    | null
  if (!context) throw new PlatformError('noCanvas')
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, area.left, area.top, area.width, area.height, 0, 0, width, height)
  return canvas
}

function withinPicture(area: PictureArea, picture: PictureSize): PictureArea {
  const clamp = (value: number, least: number, most: number) =>
    Math.min(Math.max(Math.round(value), least), most)
  const left = clamp(area.left, 0, picture.width - 1)
  const top = clamp(area.top, 0, picture.height - 1)
  return {
    left,
    top,
    width: clamp(area.left + area.width, left + 1, picture.width) - left,
    height: clamp(area.top + area.height, top + 1, picture.height) - top,
  }
}
