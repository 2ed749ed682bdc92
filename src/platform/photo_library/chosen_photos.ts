import { extensionOf } from '../../lib_base/util/file_name'
import { fileStore } from '../files/browser_file_store'
import { type FileStore, temporaryDirectory } from '../files/file_store'
import { editPicture } from '../image_edit/image_edit'
import { sizeAt, sizeOfPicture } from '../image_edit/picture_size'
import { type PickImages, pickImages } from '../image_picker/image_picker'
import { PlatformError } from '../platform_error'
import { BrowserVideoPlayer } from '../video/video_player'
import type { PhotoAccess, PhotoAsset, PhotoKind, PhotoLibrary, PhotoPage, VideoFacts } from './photo_library'

const thumbnailSide = 240

/**
 * A browser shows no page the user's photos, only those that they hand over. These are the library, until the
 * window closes. A photo is copied to a file of the app only when somebody asks for that.
 */
class ChosenPhotos implements PhotoLibrary {
  readonly #assets: Record<PhotoKind, readonly PhotoAsset[]> = { image: [], video: [] }
  readonly #readings = new FewAtOnce()

  constructor(
    private readonly pick: PickImages = pickImages,
    private readonly files: Pick<FileStore, 'write'> = fileStore,
  ) {}

  async getAccess(): Promise<PhotoAccess> {
    return 'limited'
  }

  async loadPage(kind: PhotoKind, page: number, size: number): Promise<PhotoPage> {
    const assets = this.#assets[kind]
    return { assets: assets.slice(page * size, (page + 1) * size), total: assets.length }
  }

  async extendAccess(kind: PhotoKind): Promise<readonly string[]> {
    const chosen = await this.pick({ multiple: true, videos: kind === 'video' })
    const added = new Map<string, PhotoAsset>()
    for (const file of chosen) {
      const asset = await this.#assetOf(file, kind)
      added.set(asset.id, asset)
    }
    this.#assets[kind] = [...added.values(), ...this.#assets[kind].filter(({ id }) => !added.has(id))]
    return [...added.keys()]
  }

  async #assetOf(file: File, kind: PhotoKind): Promise<PhotoAsset> {
    // The same photo, chosen again, is the same asset.
    const id = `${file.name}/${file.size}/${file.lastModified}`
    const address = URL.createObjectURL(file)
    const isVideo = kind === 'video'
    let thumbnail: Promise<Blob> | undefined
    const make = () => {
      thumbnail ??= this.#readings.run(() =>
        (isVideo ? firstFrame(address) : Promise.resolve(file)).then(shrink),
      )
      return thumbnail
    }
    return {
      id,
      title: file.name,
      mimeType: file.type,
      thumbnail: { kind: 'made', id, make },
      picture: isVideo ? undefined : { kind: 'memory', address },
      video: isVideo ? await factsOf(address) : undefined,
      openFile: async () =>
        isVideo || (await isPicture(file, address)) ? keepFile(file, this.files) : undefined,
    }
  }
}

/** Whether it is a picture, whatever its name says. But for HEIC, which not every browser can show. */
const isPicture = ({ name }: File, address: string): Promise<boolean> =>
  sizeAt(address).then(
    () => true,
    () => ['heic', 'heif'].includes(extensionOf(name)),
  )

/** A large photo takes much memory while it is read, so a hundred of them wait for their turn. */
class FewAtOnce {
  #free = 3
  readonly #waiting: (() => void)[] = []

  async run<T>(read: () => Promise<T>): Promise<T> {
    if (this.#free > 0) this.#free--
    else await new Promise<void>((go) => this.#waiting.push(go))
    try {
      return await read()
    } finally {
      const next = this.#waiting.shift()
      if (next) next()
      else this.#free++
    }
  }
}

/** No name at all, or what browsers call a JPEG that they save: back ends don't know it. */
const oddExtensions = ['', 'jfif', 'pjpeg', 'pjp']

/** Gives what the user picked a path: the same file gets the same one again. */
export async function keepFile(file: File, files: Pick<FileStore, 'write'> = fileStore): Promise<string> {
  const isOdd = oddExtensions.includes(extensionOf(file.name))
  const extension = isOdd ? `.${file.type.split('/')[1] || 'jpg'}` : ''
  const folder = `${temporaryDirectory}/photos/${file.lastModified}-${file.size}`
  const path = `${folder}/${file.name}${extension}`
  await files.write(path, file)
  return path
}

async function shrink(picture: Blob): Promise<Blob> {
  const { width, height } = await sizeOfPicture(picture)
  const side = Math.min(width, height)
  const area = { left: (width - side) / 2, top: (height - side) / 2, width: side, height: side }
  const size = { width: thumbnailSide, height: thumbnailSide }
  const thumbnail = await editPicture(picture, { area, size, quality: 80 })
  if (!thumbnail) throw new PlatformError('pictureUnreadable')
  return thumbnail
}

async function withVideo<T>(
  address: string,
  work: (video: BrowserVideoPlayer) => T | Promise<T>,
): Promise<T> {
  const video = new BrowserVideoPlayer({ type: 'network', path: address }, { muted: true })
  try {
    await video.initialize()
    return await work(video)
  } finally {
    await video.dispose()
  }
}

async function firstFrame(address: string): Promise<Blob> {
  const frame = await withVideo(address, (video) => video.takePicture('image/jpeg', 0.9))
  if (!frame) throw new PlatformError('videoWithoutPicture')
  return frame
}

const factsOf = (address: string): Promise<VideoFacts> =>
  withVideo(address, ({ value: { width, height, durationMs } }) => ({ width, height, durationMs })).catch(
    () => ({
      width: 0,
      height: 0,
      durationMs: 0,
    }),
  )

export const photoLibrary: PhotoLibrary = new ChosenPhotos()
