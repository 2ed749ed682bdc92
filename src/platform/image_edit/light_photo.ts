import { editPicture } from './image_edit'
import { sizeOfPicture } from './picture_size'

/** A photo of more bytes than this is sent no larger than phones show it. */
const lightBytes = 1_048_576
/** Cameras take up to twice as many, and a plain picture may have few bytes. No phone should draw that. */
const mostPixels = 50_000_000
/** The most pixels of the shorter side: what is written on a long screenshot stays legible. */
const screenSide = 1440

/**
 * The photo as it is sent, a JPEG; undefined when it goes as it is. WebP and GIF may move, and other files are no photo.
 * No service takes the rarer kinds of pictures, such as AVIF, or one that doesn't say its kind.
 */
export async function lightPhoto(file: Blob): Promise<Blob | undefined> {
  const { type } = file
  if (['image/webp', 'image/gif'].includes(type) || !/^(image\/.*)?$/.test(type)) return undefined
  const isRare = !['image/jpeg', 'image/png'].includes(type)
  try {
    const { width, height } = await sizeOfPicture(file)
    const mustChange = isRare || width * height > mostPixels
    if (!mustChange && file.size <= lightBytes) return undefined
    const scale = Math.min(1, screenSide / Math.min(width, height))
    const size = { width: Math.round(width * scale), height: Math.round(height * scale) }
    const light = await editPicture(file, { size, quality: 85 })
    return light && (mustChange || light.size < file.size) ? light : undefined
  } catch {
    return undefined
  }
}
