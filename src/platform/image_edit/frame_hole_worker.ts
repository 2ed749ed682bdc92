import { measureFrame } from './frame_hole'

self.onmessage = async ({ data }: MessageEvent<string>) => {
  self.postMessage(await measure(data).catch(() => undefined))
}

async function measure(address: string) {
  const bitmap = await createImageBitmap(await (await fetch(address)).blob())
  const { width, height } = bitmap
  const context = new OffscreenCanvas(width, height).getContext('2d')
  context?.drawImage(bitmap, 0, 0)
  return context && measureFrame(context.getImageData(0, 0, width, height))
}
