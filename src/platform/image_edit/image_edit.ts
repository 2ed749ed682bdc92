import { PlatformError } from '../platform_error'
import { drawPicture } from './draw_picture'
import type { FrameMetrics } from './frame_hole'
import type { PictureEdit } from './picture_edit'
import { openImage, sizeOf } from './picture_size'

/** Edits in a worker of its own, so that the page goes on meanwhile. Nothing when that fails. */
export const editPicture = (picture: Blob, edit: PictureEdit): Promise<Blob | undefined> =>
  answerOf(new Worker(new URL('./image_edit_worker.ts', import.meta.url), { type: 'module' }), {
    picture,
    edit,
  })

/** Measures the frame at an address in the same way. */
export const measureFrameAt = (address: string): Promise<FrameMetrics | undefined> =>
  answerOf(new Worker(new URL('./frame_hole_worker.ts', import.meta.url), { type: 'module' }), address)

/** What a worker makes of its one task. */
function answerOf<Answer>(worker: Worker, task: unknown): Promise<Answer | undefined> {
  return new Promise<Answer | undefined>((done) => {
    worker.onmessage = ({ data }) => done(data)
    worker.onerror = () => done(undefined)
    worker.postMessage(task)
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
