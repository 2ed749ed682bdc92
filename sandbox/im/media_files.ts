import { randomUUID } from 'node:crypto'
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { join } from 'node:path'
import { ApiError, FileReply, RawReply } from '../core/api'
import { forever } from '../core/files'
import { isDrawable } from '../core/picture_size'
import { readBody } from '../core/read_body'
import type { Sandbox } from '../core/sandbox'

const SIZE_LIMIT = 20 * 1024 * 1024

/** Pictures and voices only: a page or a drawing with a script would run as part of the app. */
const endings = new Map([
  ['image/jpeg', 'jpg'],
  ['image/png', 'png'],
  ['image/webp', 'webp'],
  ['image/gif', 'gif'],
  ['audio/mp4', 'm4a'],
  ['audio/webm', 'webm'],
  ['audio/ogg', 'ogg'],
  ['audio/mpeg', 'mp3'],
])

/** The files that messages point to. */
export class MediaFiles {
  readonly #folder: string | undefined
  /** Where the world keeps nothing, neither do the files. */
  readonly #inMemory = new Map<string, RawReply>()

  constructor(sandbox: Sandbox) {
    this.#folder = sandbox.folder && join(sandbox.folder, 'im')
    if (this.#folder) mkdirSync(this.#folder, { recursive: true })
  }

  /** The path under which the request's body can be fetched from now on. */
  async save(request: IncomingMessage): Promise<string> {
    const type = request.headers['content-type']?.split(';')[0] ?? ''
    const ending = endings.get(type)
    if (!ending) throw new ApiError(415, '不支持的文件类型')
    const content = await readBody(request, SIZE_LIMIT, '文件过大')
    if (!isDrawable(content)) throw new ApiError(413, '图片过大')
    const name = `${randomUUID()}.${ending}`
    if (this.#folder) this.#keep(join(this.#folder, name), content)
    else this.#inMemory.set(name, new RawReply(content, { 'Content-Type': type, ...forever }))
    return `/media/im/${name}`
  }

  /** The whole file or, on a full disk, nothing of it. */
  #keep(path: string, content: Uint8Array): void {
    try {
      writeFileSync(path, content)
    } catch (error) {
      rmSync(path, { force: true })
      throw error
    }
  }

  read(name: string): FileReply | RawReply {
    if (!/^[\w-]+\.\w+$/.test(name)) throw new ApiError(404, '文件不存在')
    if (this.#folder) return new FileReply(join(this.#folder, name), forever)
    const file = this.#inMemory.get(name)
    if (!file) throw new ApiError(404, '文件不存在')
    return file
  }
}
