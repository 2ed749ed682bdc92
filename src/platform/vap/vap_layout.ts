import { asList, asMap, readReal } from '../../lib_base/util/record_reader'

export interface Area {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** Where a video's frames hold the colours and, as shades of grey, their opacity. In pixels of the video. */
export interface VapLayout {
  readonly videoWidth: number
  readonly videoHeight: number
  readonly colors: Area
  readonly opacity: Area
}

/** Reads the layout that the file brings along. Throws when there is none. */
export async function readVapLayout(file: Blob): Promise<VapLayout> {
  const box = await findBox(file, 'vapc')
  const info = asMap(asMap(box && JSON.parse(await box.text())).info)
  const layout = {
    videoWidth: readReal(info.videoW),
    videoHeight: readReal(info.videoH),
    colors: readArea(info.rgbFrame),
    opacity: readArea(info.aFrame),
  }
  const sides = [layout.videoWidth, layout.videoHeight, layout.colors, layout.opacity]
  const isComplete = sides.every((side) => (typeof side === 'number' ? side : side.width * side.height) > 0)
  if (!isComplete) throw new Error('the video has no VAP layout')
  return layout
}

function readArea(value: unknown): Area {
  const [x = 0, y = 0, width = 0, height = 0] = asList(value).map((side) => readReal(side))
  return { x, y, width, height }
}

/** The content of an MP4 file's top box of this type. Only the boxes' heads are read on the way. */
async function findBox(file: Blob, type: string): Promise<Blob | undefined> {
  for (let at = 0; at + 8 <= file.size; ) {
    const head = await file.slice(at, at + 16).arrayBuffer()
    const view = new DataView(head)
    const name = String.fromCharCode(...new Uint8Array(head, 4, 4))
    // 1 announces a long size after the name, 0 a box that goes on to the end.
    const isLong = view.getUint32(0) === 1 && head.byteLength === 16
    const headSize = isLong ? 16 : 8
    const size = isLong ? Number(view.getBigUint64(8)) : view.getUint32(0) || file.size - at
    if (name === type) return file.slice(at + headSize, at + size)
    if (size < headSize) return undefined
    at += size
  }
  return undefined
}
