import { pictureStore } from '../files/browser_file_store'
import type { FileStore } from '../files/file_store'
import { imageDirectory, type ShownPicture } from './image_index'

/** A network picture for an `<img>`. Release it when the view is gone. */
export interface NetworkImage {
  readonly src: string
  release(): void
}

/** Pictures that no view shows stay open, so that a list that scrolls back draws them at once. */
const OPEN_LIMIT = 100
const PLAIN_MS = 60_000

interface OpenPicture {
  readonly src: Promise<string>
  views: number
}

export class ImageCache {
  /** Longest unused first. */
  readonly #open = new Map<string, OpenPicture>()
  /** Hosts that let pages show their pictures but not read them, and until when that is believed. */
  readonly #plainHosts = new Map<string, number>()

  constructor(
    private readonly files: FileStore,
    private readonly tellKeeper: (shown: ShownPicture) => void,
  ) {}

  async load(url: string): Promise<NetworkImage> {
    const picture = this.#open.get(url) ?? { src: this.#find(url), views: 0 }
    picture.views++
    this.#touch(url, picture)
    let isReleased = false
    return {
      src: await picture.src,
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
    const path = `${imageDirectory}/${encodeURIComponent(url)}`
    const kept = await this.files.read(path)
    const picture = kept ?? (await this.#fetch(url))
    if (!picture) return url
    // A full device keeps no more pictures, and still shows them.
    if (!kept) this.files.write(path, picture).catch(() => {})
    this.tellKeeper({ path, size: picture.size })
    return URL.createObjectURL(picture)
  }

  /** Nothing when the picture can't be read here; the view may still be able to show it. */
  async #fetch(url: string): Promise<Blob | undefined> {
    const { host } = new URL(url)
    if ((this.#plainHosts.get(host) ?? 0) > Date.now()) return undefined
    try {
      const reply = await fetch(url, { credentials: 'omit' })
      const picture = await reply.blob()
      return reply.ok && picture.type.startsWith('image/') ? picture : undefined
    } catch {
      this.#plainHosts.set(host, Date.now() + PLAIN_MS)
      return undefined
    }
  }
}

let keeper: Worker | undefined
let shown: ShownPicture[] = []

/** The keeper comes with a database engine, so it starts only after the first pictures are on the screen. */
function tellKeeper(picture: ShownPicture): void {
  shown.push(picture)
  if (shown.length > 1) return
  setTimeout(() => {
    keeper ??= new Worker(new URL('./image_keeper_worker.ts', import.meta.url), { type: 'module' })
    keeper.postMessage(shown)
    shown = []
  }, 1000)
}

const cache = new ImageCache(pictureStore, tellKeeper)

/**
 * The picture at a web address, from the device when it was shown before. It never fails: when there is no picture,
 * loading `src` gives the view its error event.
 */
export const loadNetworkImage = (url: string): Promise<NetworkImage> => cache.load(url)
