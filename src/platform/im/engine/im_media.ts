import { toBase64 } from '../../../lib_base/util/base64'
import { extensionOf } from '../../../lib_base/util/file_name'
import { nextMicros } from '../../clock/clock'
import type { FileStore } from '../../files/file_store'
import { fetchEngine, type HttpEngine } from '../../http/http_engine'
import { lightPhoto } from '../../image_edit/light_photo'
import type { ImConversationId } from '../im_conversation'
import { type ImMediaMessage, type ImMessage, newMessage } from '../im_message'

const thumbnailSide = 240
/** So much of a user's pictures and voices stays on this device. */
const mostBytes = 200_000_000

interface PictureInfo {
  readonly width: number
  readonly height: number
  readonly thumbnailBase64: string
}

/** The files of a user's messages on this device. */
export class ImMedia {
  constructor(
    private readonly files: FileStore,
    private readonly userId: () => string,
    private readonly http: HttpEngine = fetchEngine,
  ) {}

  get #folder(): string {
    return `/im/${this.userId()}`
  }

  /** Undefined when there is no such file. */
  async createVoice(id: ImConversationId, path: string, duration: number): Promise<ImMessage | undefined> {
    const file = await this.files.read(path)
    return file && { ...newMessage(id), messageType: 'voice', local: await this.#keep(file, path), duration }
  }

  /** Undefined when the file is no picture. */
  async createImage(id: ImConversationId, path: string): Promise<ImMessage | undefined> {
    const file = await this.files.read(path)
    const picture = file && (await describePicture(file))
    if (!picture) return undefined
    const { width: thumbnailWidth, height: thumbnailHeight, thumbnailBase64 } = picture
    return {
      ...newMessage(id),
      messageType: 'image',
      local: await this.#keep(file, path),
      thumbnailWidth,
      thumbnailHeight,
      thumbnailBase64,
    }
  }

  async createGif(id: ImConversationId, path: string): Promise<ImMessage | undefined> {
    const file = await this.files.read(path)
    const picture = file && (await describePicture(file))
    if (!picture) return undefined
    const { width, height } = picture
    return { ...newMessage(id), messageType: 'gif', local: await this.#keep(file, path), width, height }
  }

  /** The message's own copy. What was picked or recorded goes after a day, and the message may fail for longer. */
  async #keep(file: Blob, path: string): Promise<string> {
    const own = `${this.#folder}/sent/${nextMicros()}.${extensionOf(path)}`
    await this.files.write(own, file)
    return own
  }

  /** Deletes the oldest files of which there are too many. The service has them still, but for the unsent ones. */
  async makeRoom(unsent: ReadonlySet<string | undefined>, most = mostBytes): Promise<void> {
    const files = (await this.files.list(this.#folder)).toSorted((a, b) => b.modifiedAt - a.modifiedAt)
    let bytes = 0
    for (const { path, size } of files) {
      bytes += size
      if (bytes > most && !unsent.has(path)) await this.files.delete(path)
    }
  }

  /** A message's file as it is sent. */
  async outgoing(path: string): Promise<Blob | undefined> {
    const file = await this.files.read(path)
    return file && ((await lightPhoto(file)) ?? file)
  }

  /** Brings a message's file onto this device. */
  async download({ remote = '' }: ImMediaMessage): Promise<string | undefined> {
    const path = `${this.#folder}/${remote.split('/').at(-1)}`
    try {
      const { status, body } = await this.http.download({ method: 'GET', url: remote, headers: {} })
      if (status !== 200) return undefined
      await this.files.write(path, body)
      return path
    } catch {
      return undefined
    }
  }
}

/** A small version of the picture, with its size. */
async function describePicture(blob: Blob): Promise<PictureInfo | undefined> {
  try {
    const picture = await createImageBitmap(blob)
    const scale = Math.min(1, thumbnailSide / Math.max(picture.width, picture.height))
    const width = Math.max(1, Math.round(picture.width * scale))
    const height = Math.max(1, Math.round(picture.height * scale))
    const canvas = new OffscreenCanvas(width, height)
    const context = canvas.getContext('2d')
    if (context) {
      // Small versions have no transparency.
      context.fillStyle = '#fff'
      context.fillRect(0, 0, width, height)
      context.drawImage(picture, 0, 0, width, height)
    }
    picture.close()
    const thumbnail = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.6 })
    return { width, height, thumbnailBase64: await toBase64(thumbnail) }
  } catch {
    return undefined
  }
}
