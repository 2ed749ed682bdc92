import { fileStore } from '../../../platform/files/browser_file_store'
import { editPicture } from '../../../platform/image_edit/image_edit'
import { fitWithin, type PictureSize } from '../../../platform/image_edit/picture_edit'
import { sizeOfPicture } from '../../../platform/image_edit/picture_size'

/** A picture in an editor. What the user moves is a copy, so that a large photo follows the finger too. */
export interface EditedPicture {
  readonly source: Blob
  readonly sourceSize: PictureSize
  readonly shown: Blob
  readonly shownSize: PictureSize
}

/** Throws when the file can't be read as a picture. */
export async function openEditedPicture(path: string, maxSide: number): Promise<EditedPicture> {
  const source = await fileStore.read(path)
  if (!source) throw new Error('there is no such file')
  const sourceSize = await sizeOfPicture(source)
  const size = fitWithin(sourceSize, maxSide)
  const copy = size.width < sourceSize.width ? await editPicture(source, { size, quality: 96 }) : undefined
  return copy
    ? { source, sourceSize, shown: copy, shownSize: size }
    : { source, sourceSize, shown: source, shownSize: sourceSize }
}
