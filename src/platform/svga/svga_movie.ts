import { ProtobufReader } from './protobuf_reader'

/** What an SVGA file holds: sprites that move over a stage, frame by frame. */
export interface SvgaMovie {
  readonly width: number
  readonly height: number
  readonly framesPerSecond: number
  readonly frameCount: number
  /** Pictures and sounds, as they lie in the file. */
  readonly media: ReadonlyMap<string, Uint8Array>
  readonly sprites: readonly SvgaSprite[]
  readonly sounds: readonly SvgaSound[]
}

export interface SvgaSprite {
  readonly imageKey: string
  /** The sprite whose shape this one is cut to; empty when there is none. */
  readonly matteKey: string
  readonly frames: readonly SvgaFrame[]
}

export interface SvgaFrame {
  readonly alpha: number
  readonly layout: Rect
  readonly transform: Matrix
  /** An outline as in SVG; empty when nothing is cut off. */
  readonly clipPath: string
  readonly shapes: readonly SvgaShape[]
}

export interface SvgaSound {
  readonly audioKey: string
  readonly startFrame: number
  readonly endFrame: number
  /** Where in the sound it begins. */
  readonly startTimeMs: number
}

export interface SvgaShape {
  readonly outline: SvgaOutline
  readonly style: SvgaStyle
  readonly transform: Matrix
}

type SvgaOutline =
  | { readonly type: 'path'; readonly d: string }
  | ({ readonly type: 'rect'; readonly cornerRadius: number } & Rect)
  | {
      readonly type: 'ellipse'
      readonly x: number
      readonly y: number
      readonly radiusX: number
      readonly radiusY: number
    }

interface SvgaStyle {
  readonly fill: string | undefined
  readonly stroke: string | undefined
  readonly strokeWidth: number
  readonly lineCap: CanvasLineCap
  readonly lineJoin: CanvasLineJoin
  readonly miterLimit: number
  readonly dash: readonly [length: number, gap: number, offset: number]
}

interface Rect {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

/** As canvases take it: a, b, c, d, x, y. */
export type Matrix = readonly [number, number, number, number, number, number]

const identity: Matrix = [1, 0, 0, 1, 0, 0]

/** Throws when the bytes are no movie that can be shown. */
export function readSvgaMovie(bytes: Uint8Array): SvgaMovie {
  let params: readonly number[] = []
  const media = new Map<string, Uint8Array>()
  const sprites: SvgaSprite[] = []
  const sounds: SvgaSound[] = []
  const file = new ProtobufReader(bytes)
  file.readFields((field) => {
    if (field === 2) params = readParams(file.message())
    if (field === 3) media.set(...readMedia(file.message()))
    if (field === 4) sprites.push(readSprite(file.message()))
    if (field === 5) sounds.push(readSound(file.message()))
  })
  const [width = 0, height = 0, framesPerSecond = 0, frameCount = 0] = params
  if (!(width > 0 && height > 0 && framesPerSecond > 0 && frameCount > 0)) throw new Error('no SVGA movie')
  return { width, height, framesPerSecond, frameCount, media, sprites, sounds }
}

function readParams(reader: ProtobufReader): readonly number[] {
  const params = [0, 0, 0, 0]
  reader.readFields((field) => {
    if (field <= 2) params[field - 1] = reader.float()
    else if (field <= 4) params[field - 1] = reader.integer()
  })
  return params
}

function readMedia(reader: ProtobufReader): [string, Uint8Array] {
  let key = ''
  let bytes = new Uint8Array()
  reader.readFields((field) => {
    if (field === 1) key = reader.text()
    if (field === 2) bytes = reader.bytes() as Uint8Array<ArrayBuffer>
  })
  return [key, bytes]
}

function readSound(reader: ProtobufReader): SvgaSound {
  let audioKey = ''
  const numbers: number[] = []
  reader.readFields((field) => {
    if (field === 1) audioKey = reader.text()
    else if (field <= 5) numbers[field] = reader.integer()
  })
  const [, , startFrame = 0, endFrame = 0, startTimeMs = 0] = numbers
  return { audioKey, startFrame, endFrame, startTimeMs }
}

function readSprite(reader: ProtobufReader): SvgaSprite {
  let imageKey = ''
  let matteKey = ''
  const frames: SvgaFrame[] = []
  reader.readFields((field) => {
    if (field === 1) imageKey = reader.text()
    if (field === 2) frames.push(readFrame(reader.message(), frames.at(-1)))
    if (field === 3) matteKey = reader.text()
  })
  return { imageKey, matteKey, frames }
}

function readFrame(reader: ProtobufReader, before: SvgaFrame | undefined): SvgaFrame {
  let alpha = 0
  let layout: Rect = { x: 0, y: 0, width: 0, height: 0 }
  let transform = identity
  let clipPath = ''
  let shapes: SvgaShape[] = []
  reader.readFields((field) => {
    if (field === 1) alpha = reader.float()
    if (field === 2) layout = toRect(readFloats(reader.message(), 4))
    if (field === 3) transform = readFloats(reader.message(), 6) as unknown as Matrix
    if (field === 4) clipPath = reader.text()
    if (field === 5) {
      const shape = readShape(reader.message())
      if (shape === 'keep') shapes = [...(before?.shapes ?? [])]
      else shapes.push(shape)
    }
  })
  return { alpha, layout, transform, clipPath, shapes }
}

function readShape(reader: ProtobufReader): SvgaShape | 'keep' {
  let isKeep = false
  let outline: SvgaOutline = { type: 'path', d: '' }
  let style = readStyle(new ProtobufReader(new Uint8Array()))
  let transform = identity
  reader.readFields((field) => {
    if (field === 1) isKeep = reader.integer() === 3
    if (field === 2) outline = { type: 'path', d: readPath(reader.message()) }
    if (field === 3) {
      const sides = readFloats(reader.message(), 5)
      outline = { type: 'rect', ...toRect(sides), cornerRadius: sides[4] ?? 0 }
    }
    if (field === 4) {
      const [x = 0, y = 0, radiusX = 0, radiusY = 0] = readFloats(reader.message(), 4)
      outline = { type: 'ellipse', x, y, radiusX, radiusY }
    }
    if (field === 10) style = readStyle(reader.message())
    if (field === 11) transform = readFloats(reader.message(), 6) as unknown as Matrix
  })
  return isKeep ? 'keep' : { outline, style, transform }
}

function readPath(reader: ProtobufReader): string {
  let d = ''
  reader.readFields((field) => {
    if (field === 1) d = reader.text()
  })
  return d
}

const lineCaps: readonly CanvasLineCap[] = ['butt', 'round', 'square']
const lineJoins: readonly CanvasLineJoin[] = ['miter', 'round', 'bevel']

function readStyle(reader: ProtobufReader): SvgaStyle {
  let fill: string | undefined
  let stroke: string | undefined
  const values: number[] = []
  reader.readFields((field) => {
    if (field === 1) fill = toColor(readFloats(reader.message(), 4))
    else if (field === 2) stroke = toColor(readFloats(reader.message(), 4))
    else if (field === 4 || field === 5) values[field] = reader.integer()
    else if (field <= 9) values[field] = reader.float()
  })
  const [, , , strokeWidth = 0, cap = 0, join = 0, miterLimit = 0, length = 0, gap = 0, offset = 0] = values
  return {
    fill,
    stroke,
    strokeWidth,
    lineCap: lineCaps[cap] ?? 'butt',
    lineJoin: lineJoins[join] ?? 'miter',
    miterLimit,
    dash: [length, gap, offset],
  }
}

/** The values of the fields 1 to `count`. A value of 0 isn't written. */
function readFloats(reader: ProtobufReader, count: number): readonly number[] {
  const values = new Array<number>(count).fill(0)
  reader.readFields((field) => {
    if (field <= count) values[field - 1] = reader.float()
  })
  return values
}

const toRect = ([x = 0, y = 0, width = 0, height = 0]: readonly number[]): Rect => ({ x, y, width, height })

/** Undefined for a colour that can't be seen. Parts go to 1, in files of some editors to 255. */
function toColor([red = 0, green = 0, blue = 0, alpha = 0]: readonly number[]): string | undefined {
  if (alpha <= 0) return undefined
  const scale = Math.max(red, green, blue) > 1 ? 1 : 255
  return `rgb(${red * scale} ${green * scale} ${blue * scale} / ${alpha > 1 ? alpha / 255 : alpha})`
}
