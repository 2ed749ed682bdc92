import { PlatformError } from '../platform_error'
import { drawPicture } from './draw_picture'
import type { PictureEdit } from './picture_edit'
import { openImage, sizeOf } from './picture_size'

/** Edits in a worker of its own, so that the page goes on meanwhile. Nothing when that fails. */
export function editPicture(picture: Blob, edit: PictureEdit): Promise<Blob | undefined> {
  const worker = new Worker(new URL('./image_edit_worker.ts', import.meta.url), { type: 'module' })
  return new Promise<Blob | undefined>((done) => {
    worker.onmessage = ({ data }) => done(data)
    worker.onerror = () => done(undefined)
    worker.postMessage({ picture, edit })
  }).finally(() => worker.terminate())
}

/** The same in the page, for web views whose workers can't draw. Throws when the picture can't be read. */
export async function editPictureInPage(picture: Blob, edit: PictureEdit): Promise<Blob> {
  const image = await openImage(picture)
  const canvas = drawPicture(image, sizeOf(image), edit, (size) =>
    Object.assign(document.createElement('canvas'), size),
  )
  return new Promise((done, fail) =>
    canvas.toBlob(
      (edited) => (edited ? done(edited) : fail(new PlatformError('pictureTooLarge'))),
      'image/jpeg',
      edit.quality / 100,
    ),
  )
}
