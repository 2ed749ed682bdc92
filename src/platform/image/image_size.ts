export interface ImageSize {
  readonly width: number
  readonly height: number
}

/** A picture's size as it is shown. Fails when the browser can't read the picture. */
export async function imageSize(picture: Blob): Promise<ImageSize> {
  const bitmap = await createImageBitmap(picture)
  const { width, height } = bitmap
  bitmap.close()
  return { width, height }
}
