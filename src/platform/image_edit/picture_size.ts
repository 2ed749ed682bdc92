import { PlatformError } from '../platform_error'
import type { PictureSize } from './picture_edit'

/** Loads the picture at an address, which then shows at once. Throws when it can't be read. */
export async function loadImage(address: string): Promise<HTMLImageElement> {
  const image = new Image()
  await new Promise((done, fail) => {
    image.onload = done
    image.onerror = () => fail(new PlatformError('pictureUnreadable'))
    image.src = address
  })
  return image
}

export async function openImage(picture: Blob): Promise<HTMLImageElement> {
  const address = URL.createObjectURL(picture)
  return loadImage(address).finally(() => URL.revokeObjectURL(address))
}

export const sizeOf = ({ naturalWidth, naturalHeight }: HTMLImageElement): PictureSize => ({
  width: naturalWidth,
  height: naturalHeight,
})

/** Throws when the picture can't be read. */
export const sizeOfPicture = async (picture: Blob): Promise<PictureSize> => sizeOf(await openImage(picture))

/** The same of a picture at an address. */
export const sizeAt = async (address: string): Promise<PictureSize> => sizeOf(await loadImage(address))
