import { logger } from '../../lib_base/log/x_log'
import { Turns } from '../../lib_base/util/turns'
import { pictureStore } from '../files/browser_file_store'
import type { FileStore } from '../files/file_store'
import { scrollingEnded } from '../motion/scrolling'
import { imageDirectory, type ShownPicture } from './image_index'

/** A network picture for an `<img>`. Release it when the view is gone. */
export interface NetworkImage {
  readonly src: string
  /** To be called when the view shows it: then it is worth a place on the device. */
  readonly keep?: () => void
  release(): void
}

/** Pictures that no view shows stay open, so that a list that scrolls back draws them at once. */
const OPEN_LIMIT = 100
const PAUSE_MS = 60_000

interface OpenPicture {
  readonly src: Promise<string>
  views: number
  /** A view has shown it, so that it is kept already, or will be. */
  isToKeep?: boolean
}

const pathOf = (url: string) => `${imageDirectory}/${encodeURIComponent(url)}`

export class ImageCache {
  /** Longest unused first. */
  readonly #open = new Map<string, OpenPicture>()
  readonly #turns = new Turns()
  /** Hosts whose pictures can't be kept, such as those that let pages show them but not read them, and until when. */
  readonly #paused = new Map<string, number>()

  constructor(
    private readonly files: FileStore,
    private readonly tellKeeper: (shown: ShownPicture) => void,
    private readonly quiet: () => Promise<void> = scrollingEnded,
  ) {}

  /** From the device or, for a new picture, its own address, which the browser shows soonest. */
  async load(url: string): Promise<NetworkImage> {
    const picture = this.#open.get(url) ?? { src: this.#find(url), views: 0 }
    picture.views++
    this.#touch(url, picture)
    const src = await picture.src
    let isReleased = false
    return {
      src,
      keep: src === url && !picture.isToKeep ? () => this.#keep(url, picture) : undefined,
      release: () => {
        if (isReleased) return
        isReleased = true
        picture.views--
        this.#touch(url, picture)
        this.#closeUnused()
      },
    }
  }

  #touch(url: string, picture: OpenPicture): void {
    this.#open.delete(url)
    this.#open.set(url, picture)
  }

  #closeUnused(): void {
    let unused = [...this.#open.values()].filter((picture) => picture.views === 0).length
    for (const [url, picture] of this.#open) {
      if (unused <= OPEN_LIMIT) return
      if (picture.views > 0) continue
      this.#open.delete(url)
      picture.src.then((src) => src !== url && URL.revokeObjectURL(src))
      unused--
    }
  }

  async #find(url: string): Promise<string> {
    const path = pathOf(url)
    const kept = await this.files.read(path).catch(() => undefined)
    if (!kept) return url
    this.tellKeeper({ path, size: kept.size })
    return URL.createObjectURL(kept)
  }

  #keep(url: string, picture: OpenPicture): void {
    if (picture.isToKeep) return
    picture.isToKeep = true
    void this.#turns.run(async () => {
      await this.quiet()
      picture.isToKeep = await this.#store(url)
    })
  }

  async #store(url: string): Promise<boolean> {
    const { host } = new URL(url)
    if ((this.#paused.get(host) ?? 0) > Date.now()) return false
    try {
      // The browser still has the picture, as it has just shown it.
      const reply = await fetch(url, { cache: 'force-cache', priority: 'low' })
      const picture = await reply.blob()
      if (!reply.ok || !picture.type.startsWith('image/')) return false
      await this.files.write(pathOf(url), picture)
      this.tellKeeper({ path: pathOf(url), size: picture.size })
      return true
    } catch {
      this.#paused.set(host, Date.now() + PAUSE_MS)
      return false
    }
  }
}

/** The keeper brings a database engine, so it is left alone until no picture has been shown for so long. */
const KEEPER_MS = 60_000

let keeper: Worker | undefined
let keeperTimer: ReturnType<typeof setTimeout> | undefined
const shown = new Map<string, ShownPicture>()

function openKeeper(): Worker {
  const worker = new Worker(new URL('./image_keeper_worker.ts', import.meta.url), { type: 'module' })
  worker.onmessage = ({ data: error }) => logger.warning(`图片缓存清理失败: ${error}`)
  return worker
}

function tellKeeper(picture: ShownPicture): void {
  // Moves the picture to the end: those seen last are told last.
  shown.delete(picture.path)
  shown.set(picture.path, picture)
  clearTimeout(keeperTimer)
  keeperTimer = setTimeout(() => {
    keeper ??= openKeeper()
    keeper.postMessage([...shown.values()])
    shown.clear()
  }, KEEPER_MS)
}

const cache = new ImageCache(pictureStore, tellKeeper)

/**
 * The picture at a web address, from the device when it was shown before. It never fails: when there is no picture,
 * loading `src` gives the view its error event.
 */
export const loadNetworkImage = (url: string): Promise<NetworkImage> => cache.load(url)
