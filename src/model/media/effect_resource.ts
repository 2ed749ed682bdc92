import { record } from '../../lib_base/util/record'
import {
  byText,
  isMap,
  type JsonMap,
  pickKey,
  readInt,
  readText,
  readTruth,
} from '../../lib_base/util/record_reader'

export const EffectResourceFormat = {
  unknown: 'UNKNOWN',
  image: 'IMAGE',
  webp: 'WEBP',
  gif: 'GIF',
  lottie: 'LOTTIE',
  svga: 'SVGA',
  mp4: 'MP4',
  /** A video whose frames carry their own transparency. */
  vapMp4: 'VAP_MP4',
} as const
export type EffectResourceFormat = keyof typeof EffectResourceFormat

interface EffectFormatMeaning {
  /** The file may bring sound of its own. */
  readonly hasSound: boolean
  /** Its player tells when something can be seen. */
  readonly tellsFirstFrame: boolean
  /** Its player tells when it has come to the end; any other effect is shown for a fixed time. */
  readonly tellsEnd: boolean
  /** The mall's stage plays mounts in it. */
  readonly isForMounts: boolean
}

const plain: EffectFormatMeaning = {
  hasSound: false,
  tellsFirstFrame: false,
  tellsEnd: false,
  isForMounts: false,
}
const picture: EffectFormatMeaning = { ...plain, tellsFirstFrame: true, isForMounts: true }

/** What each format can do: whatever depends on an effect's format is read from here. */
export const effectFormats: Readonly<Record<EffectResourceFormat, EffectFormatMeaning>> = {
  unknown: plain,
  image: picture,
  webp: picture,
  gif: picture,
  lottie: plain,
  svga: { hasSound: true, tellsFirstFrame: true, tellsEnd: true, isForMounts: false },
  mp4: { ...plain, tellsEnd: true },
  vapMp4: { hasSound: true, tellsFirstFrame: true, tellsEnd: true, isForMounts: true },
}

export interface EffectResourceFields {
  /** A web address or an asset path; empty when there is no effect. */
  readonly url: string
  readonly format: EffectResourceFormat
  readonly fallbackImageUrl: string
  readonly thumbnailUrl: string
  readonly cacheKey: string
  /** In pixels, like the height; 0 when unknown. */
  readonly width: number
  readonly height: number
  readonly durationMillis: number
  readonly expectedBytes: number
  /** The server says that the phone holds the file already. */
  readonly cached: boolean
  readonly soundEnabled: boolean
  /** The object that this was read from. */
  readonly sourceFields: JsonMap
}

const nothing: EffectResourceFields = {
  url: '',
  format: 'unknown',
  fallbackImageUrl: '',
  thumbnailUrl: '',
  cacheKey: '',
  width: 0,
  height: 0,
  durationMillis: 0,
  expectedBytes: 0,
  cached: false,
  soundEnabled: false,
  sourceFields: Object.freeze({}),
}

/** An animation or picture that the app plays: of a gift, a mount, an entry banner, a decoration. */
export class EffectResource extends record<EffectResourceFields>() {
  static readonly empty = new EffectResource({})

  constructor(fields: Partial<EffectResourceFields>) {
    super({ ...nothing, ...fields })
  }

  /** Reads a bare address or an object; the fallback serves a source that names no address. */
  static fromJson(source: unknown, options: { readonly fallbackAnimationUrl?: string } = {}): EffectResource {
    const fallback = readText(options.fallbackAnimationUrl)
    if (!isMap(source)) {
      const url = readText(typeof source === 'string' ? source : undefined, fallback)
      return url === '' ? EffectResource.empty : new EffectResource({ url, format: formatOfUrl(url) })
    }
    const url = readText(pickKey(source, ...urlKeys), fallback)
    if (url === '') return EffectResource.empty
    const givenFormat = readText(pickKey(source, ...formatKeys))
    const format = givenFormat === '' ? formatOfUrl(url) : formatOfName(givenFormat)
    return new EffectResource({
      url,
      format,
      fallbackImageUrl: readText(pickKey(source, ...fallbackImageKeys)),
      thumbnailUrl: readText(pickKey(source, ...thumbnailKeys)),
      cacheKey: readText(pickKey(source, 'cacheKey', 'cache_key', 'md5')),
      width: readInt(pickKey(source, 'width', 'w')),
      height: readInt(pickKey(source, 'height', 'h')),
      durationMillis: readDurationMillis(source),
      expectedBytes: readInt(pickKey(source, ...expectedBytesKeys)),
      cached: readFlag(pickKey(source, ...cachedKeys)),
      soundEnabled: effectFormats[format].hasSound && readFlag(pickKey(source, ...soundKeys)),
      sourceFields: Object.freeze({ ...source }),
    })
  }

  toJson(): JsonMap {
    const json: Record<string, unknown> = { url: this.url, format: EffectResourceFormat[this.format] }
    for (const key of ['fallbackImageUrl', 'thumbnailUrl', 'cacheKey'] as const) {
      if (this[key].trim() !== '') json[key] = this[key]
    }
    for (const key of ['width', 'height', 'durationMillis', 'expectedBytes'] as const) {
      if (this[key] > 0) json[key] = this[key]
    }
    json.cached = this.cached
    json.soundEnabled = effectFormats[this.format].hasSound && this.soundEnabled
    return json
  }

  get isValid(): boolean {
    return this.url.trim() !== ''
  }

  /** The play time; 0 when unknown. */
  get durationMs(): number {
    return Math.max(0, this.durationMillis)
  }
}

const readFlag = (value: unknown) => readTruth(value, false, byText({ yes: ['true', '1', 'yes'] }))

/** Asked in this order; the first name that the text contains decides. */
const formatNames: readonly (readonly [string, EffectResourceFormat])[] = [
  ['VAP', 'vapMp4'],
  ['ALPHA', 'unknown'],
  ['WEBP', 'webp'],
  ['GIF', 'gif'],
  ['LOTTIE', 'lottie'],
  ['JSON', 'lottie'],
  ['SVGA', 'svga'],
  ['MP4', 'mp4'],
  ['VIDEO', 'mp4'],
  ['IMAGE', 'image'],
  ['PNG', 'image'],
  ['JPG', 'image'],
  ['JPEG', 'image'],
]

function formatOfName(text: string): EffectResourceFormat {
  const name = text.toUpperCase()
  return formatNames.find(([part]) => name.includes(part))?.[1] ?? 'unknown'
}

const formatEndings: readonly (readonly [RegExp, EffectResourceFormat])[] = [
  [/\.webp$/, 'webp'],
  [/\.gif$/, 'gif'],
  [/\.(json|lottie)$/, 'lottie'],
  [/\.svga$/, 'svga'],
  [/vap.*\.(mp4|m4v)$/, 'vapMp4'],
  [/\.(mp4|m4v)$/, 'mp4'],
  [/\.(png|jpg|jpeg|heic)$/, 'image'],
]

function formatOfUrl(url: string): EffectResourceFormat {
  const path = (URL.canParse(url, 'http://app') ? new URL(url, 'http://app').pathname : url).toLowerCase()
  return formatEndings.find(([ending]) => ending.test(path))?.[1] ?? 'unknown'
}

function readDurationMillis(source: JsonMap): number {
  const millis = readInt(pickKey(source, 'durationMillis', 'duration_millis'))
  if (millis > 0) return millis
  const seconds = readInt(pickKey(source, 'durationSeconds', 'duration_seconds'))
  if (seconds > 0) return seconds * 1000
  // A small number is meant in seconds, a larger one in milliseconds.
  const { duration } = source
  if (typeof duration === 'number' && duration > 0 && duration <= 120) return Math.round(duration * 1000)
  return readInt(duration)
}

const urlKeys = [
  'url',
  'resourceUrl',
  'resource_url',
  'effectUrl',
  'effect_url',
  'animationUrl',
  'animation_url',
  'webpUrl',
  'webp_url',
  'gifUrl',
  'gif_url',
  'mp4Url',
  'mp4_url',
]
const formatKeys = [
  'format',
  'type',
  'resourceType',
  'resource_type',
  'mediaType',
  'media_type',
  'mimeType',
  'mime_type',
  'renderMode',
  'render_mode',
  'playMode',
  'play_mode',
]
const fallbackImageKeys = ['fallbackImageUrl', 'fallback_image_url', 'fallbackUrl', 'fallback_url']
const thumbnailKeys = ['thumbnailUrl', 'thumbnail_url', 'coverUrl', 'cover_url', 'posterUrl', 'poster_url']
const expectedBytesKeys = [
  'expectedBytes',
  'expected_bytes',
  'fileSizeBytes',
  'file_size_bytes',
  'fileSize',
  'file_size',
  'contentLength',
  'content_length',
]
const cachedKeys = [
  'cached',
  'isCached',
  'is_cached',
  'cacheReady',
  'cache_ready',
  'localCached',
  'local_cached',
]
const soundKeys = [
  'soundEnabled',
  'sound_enabled',
  'audioEnabled',
  'audio_enabled',
  'enableSound',
  'enable_sound',
]
