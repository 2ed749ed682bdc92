import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import {
  createWriteStream,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readFileSync,
  renameSync,
  rmSync,
} from 'node:fs'
import type { IncomingMessage } from 'node:http'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { readText } from '../../src/lib_base/util/record_reader'
import { ApiError } from '../core/api'
import { isDrawable } from '../core/picture_size'
import type { Sandbox } from '../core/sandbox'

const MB = 1024 * 1024
const VALID_MS = 15 * 60 * 1000

const images = ['jpg', 'jpeg', 'png', 'webp', 'gif']
const audio = ['m4a', 'mp3', 'aac', 'wav', 'webm', 'ogg']
const video = ['mp4', 'mov', 'webm']

/** What may be uploaded for what. Nothing in here is a kind of file that a browser runs. */
const scenes: Readonly<Record<string, { readonly extensions: readonly string[]; readonly limit: number }>> = {
  AVATAR: { extensions: images, limit: 20 * MB },
  VOICE_SIGNATURE: { extensions: audio, limit: 20 * MB },
  DYNAMIC_IMAGE: { extensions: images, limit: 20 * MB },
  DYNAMIC_VIDEO: { extensions: video, limit: 500 * MB },
  DYNAMIC_VIDEO_COVER: { extensions: images, limit: 20 * MB },
  FEEDBACK_IMAGE: { extensions: images, limit: 20 * MB },
  REPORT_IMAGE: { extensions: images, limit: 20 * MB },
  SKILL_LEVEL_SCREENSHOT: { extensions: images, limit: 20 * MB },
  ORDER_REFUND_EVIDENCE: { extensions: images, limit: 20 * MB },
  LIVE_ROOM_COVER: { extensions: images, limit: 20 * MB },
  USER_LOG_ARCHIVE: { extensions: ['zip'], limit: 100 * MB },
}

export interface PresignedUpload {
  readonly uploadUrl: string
  readonly accessUrl: string
  readonly expiresAt: number
}

/** The object storage: whoever holds an address that it signed may put one file there. */
export class Uploads {
  readonly #sandbox: Sandbox
  readonly #key: string
  readonly #folder: string

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#key = sandbox.world.value('uploads_key', () => randomBytes(32).toString('hex')).value
    this.#folder = sandbox.folder ? join(sandbox.folder, 'uploads') : mkdtempSync(join(tmpdir(), 'uploads-'))
    mkdirSync(this.#folder, { recursive: true })
    if (!sandbox.folder) sandbox.onClose(() => rmSync(this.#folder, { recursive: true, force: true }))
  }

  presign(scene: string, extension: string, origin: string): PresignedUpload {
    const rule = Object.hasOwn(scenes, scene) ? scenes[scene] : undefined
    if (!rule) throw new ApiError(400, '上传场景不正确')
    const kind = extension.trim().toLowerCase()
    if (!rule.extensions.includes(kind)) throw new ApiError(400, `不支持上传 ${kind} 格式的文件`)
    const name = `${randomUUID()}.${kind}`
    const expiresAt = this.#sandbox.now() + VALID_MS
    const query = new URLSearchParams({
      limit: String(rule.limit),
      expires: String(expiresAt),
      signature: this.#sign(name, rule.limit, expiresAt),
    })
    return {
      uploadUrl: `${origin}/uploads/${name}?${query}`,
      accessUrl: `${origin}/uploads/${name}`,
      expiresAt,
    }
  }

  /** Stores what a request sends. Gives the HTTP status. */
  async put(
    name: string,
    query: Readonly<Record<string, string>>,
    request: IncomingMessage,
  ): Promise<number> {
    const [limit, expires] = [Number(query.limit), Number(query.expires)]
    const expected = Buffer.from(this.#sign(name, limit, expires))
    const given = Buffer.from(query.signature ?? '')
    if (given.length !== expected.length || !timingSafeEqual(given, expected)) return 403
    if (expires < this.#sandbox.now()) return 403
    if (Number(request.headers['content-length']) > limit) return 413

    // Written aside, so that a broken transfer never shows as a file.
    const partial = join(this.#folder, `${randomUUID()}.part`)
    let size = 0
    try {
      await pipeline(
        request,
        async function* (chunks) {
          for await (const chunk of chunks) {
            size += chunk.length
            if (size > limit) throw new RangeError('too large')
            yield chunk
          }
        },
        createWriteStream(partial),
      )
      const isPicture = images.includes(name.split('.').at(-1) ?? '')
      if (isPicture && !isDrawable(readFileSync(partial))) throw new RangeError('too many pixels')
      renameSync(partial, this.path(name))
      return 200
    } catch (error) {
      rmSync(partial, { force: true })
      if (error instanceof RangeError) return 413
      throw error
    }
  }

  /** Whether somebody has uploaded what an address, "/uploads/…", names. */
  has(address: string): boolean {
    const [, name] = /^\/uploads\/([\w-]+\.\w+)$/.exec(address) ?? []
    return name !== undefined && existsSync(this.path(name))
  }

  /** An address that a form gives, once it is sure that the file is there. */
  uploaded(value: unknown): string {
    const address = readText(value)
    if (!this.has(address)) throw new ApiError(400, '图片或视频地址不正确，请重新上传')
    return address
  }

  path(name: string): string {
    return join(this.#folder, name)
  }

  #sign(name: string, limit: number, expires: number): string {
    return createHmac('sha256', this.#key).update(`${name}\n${limit}\n${expires}`).digest('hex')
  }
}
