import { drawPicture } from './draw_picture'
import type { PictureEdit } from './picture_edit'

self.onmessage = async ({ data }: MessageEvent<{ picture: Blob; edit: PictureEdit }>) => {
  self.postMessage(await editPicture(data.picture, data.edit).catch(() => undefined))
}

async function editPicture(picture: Blob, edit: PictureEdit): Promise<Blob> {
  const bitmap = await createImageBitmap(picture)
  const size = { width: bitmap.width, height: bitmap.height }
  const canvas = drawPicture(bitmap, size, edit, ({ width, height }) => new OffscreenCanvas(width, height))
  bitmap.close()
  return canvas.convertToBlob({ type: 'image/jpeg', quality: edit.quality / 100 })
}
