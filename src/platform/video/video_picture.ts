/** What a video shows now, at its own size. Undefined when it has no picture. */
export async function takeVideoPicture(
  video: HTMLVideoElement,
  type: string,
  quality: number,
): Promise<Blob | undefined> {
  if (video.videoWidth === 0 || video.videoHeight === 0) return undefined
  const canvas = document.createElement('canvas')
  canvas.width = video.videoWidth
  canvas.height = video.videoHeight
  canvas.getContext('2d')?.drawImage(video, 0, 0)
  return new Promise((done) => canvas.toBlob((picture) => done(picture ?? undefined), type, quality))
}
