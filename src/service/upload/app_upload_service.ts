/*
 * Uploads a local file in two steps: the back end signs an address, then the bytes are PUT
 * straight to it. uploadLocalFile reads the file and settles its extension and content type, and
 * #uploadBytes asks for the address, sends through #put and judges the reply. The local checks
 * come first, so a bad path, a missing file or an empty one costs no request. Trace id, scene and
 * path travel along so that the log lines of one upload can be matched.
 */
import { ApiPaths } from '../../config/api_paths'
import { logLine, stopwatch } from '../../lib_base/log/log_line'
import { logger } from '../../lib_base/log/x_log'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { extensionOf } from '../../lib_base/util/file_name'
import { hostOf } from '../../lib_base/util/url'
import { fileStore } from '../../platform/files/browser_file_store'
import type { FileStore } from '../../platform/files/file_store'
import { fetchEngine, type HttpEngine, type HttpReply } from '../../platform/http/http_engine'
import { lightPhoto } from '../../platform/image_edit/light_photo'
import {
  type PresignedUploadUrlReq,
  type PresignedUploadUrlResp,
  readPresignedUploadUrl,
  type UploadedFileResult,
  UploadScene,
} from './upload_records'

export interface AppUploadOptions {
  /** Where an upload goes; the back end is asked when left out. */
  readonly requestPresignedUrl?: (request: PresignedUploadUrlReq) => Promise<PresignedUploadUrlResp>
  readonly files?: Pick<FileStore, 'read'>
  readonly http?: Pick<HttpEngine, 'send'>
  readonly api?: ApiClient
}

/** What each log line of an upload names. */
interface Trail {
  readonly traceId: string
  readonly scene: string
  readonly sourcePath: string
}

const contentTypes: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
  mp4: 'video/mp4',
  mov: 'video/quicktime',
}

/**
 * Hands files on this device to the back end's storage. It has no state, so whoever uploads makes one of its own.
 * Failures carry a text for the user; nothing is retried, and the file stays where it is.
 */
export class AppUploadService {
  readonly #requestPresignedUrl: NonNullable<AppUploadOptions['requestPresignedUrl']>
  readonly #files: Pick<FileStore, 'read'>
  readonly #http: Pick<HttpEngine, 'send'>

  constructor(options: AppUploadOptions = {}) {
    // A given requestPresignedUrl wins, and options.api is then not consulted.
    this.#requestPresignedUrl = options.requestPresignedUrl ?? askBackEnd(options.api ?? ApiClient.instance)
    this.#files = options.files ?? fileStore
    this.#http = options.http ?? fetchEngine
  }

  async uploadLocalFile(
    localPath: string,
    scene: UploadScene,
    options: { readonly mimeType?: string; readonly traceId?: string } = {},
  ): Promise<UploadedFileResult> {
    const elapsedMs = stopwatch()
    const path = localPath.trim()
    if (path === '') throw new Error('上传文件路径不能为空')
    // A trace id that is missing or blank is logged as '-', hence || and not ??.
    const upload = { traceId: options.traceId?.trim() || '-', scene: UploadScene[scene] }
    const trail = { ...upload, localPath: path }
    log('local file started', trail)
    const original = await this.#files.read(path)
    if (!original) throw new Error('上传文件不存在')
    // Checked after the read, so a path that has no extension and no file is reported as missing.
    if (extensionOf(path) === '') throw new Error('无法识别上传文件格式')
    // When lightPhoto returns a picture, it replaces the original, and extension and type must
    // change with it. A converted '/a.png' is signed as jpg and sent with the new blob's type; the
    // caller's mimeType then no longer counts. Without a result the original goes out under its
    // own extension.
    const light = await lightPhoto(original)
    const file = light ?? original
    const extension = light ? 'jpg' : extensionOf(path)
    const given = light ? light.type : options.mimeType?.trim()
    // The type comes from the blob or the caller, then from the table, then the generic one. The
    // || lets a blank type fall through: 'jpg' with ' ' gives image/jpeg, and 'heic' without a
    // type gives application/octet-stream.
    const contentType = given || (contentTypes[extension] ?? 'application/octet-stream')
    log('local file prepared', { ...trail, extension, contentType, bytes: file.size, elapsedMs: elapsedMs() })
    const result = await this.#uploadBytes(
      file,
      contentType,
      { scene, extension },
      { ...upload, sourcePath: path },
    )
    log('local file finished', { ...trail, accessUrl: result.accessUrl, totalElapsedMs: elapsedMs() })
    return result
  }

  async #uploadBytes(
    file: Blob,
    contentType: string,
    request: PresignedUploadUrlReq,
    trail: Trail,
  ): Promise<UploadedFileResult> {
    const elapsedMs = stopwatch()
    // Stands before the signing request, and measures the file as it will be sent, after any
    // conversion.
    if (file.size === 0) throw new Error('上传文件内容不能为空')
    const { extension } = request
    log('bytes started', { ...trail, extension, contentType, bytes: file.size })
    const presignedMs = stopwatch()
    // An error from the signing request passes through unchanged, and no bytes are sent.
    const { uploadUrl, accessUrl } = await this.#requestPresignedUrl(request)
    log('bytes presigned finished', { ...trail, extension, bytes: file.size, elapsedMs: presignedMs() })
    const reply = await this.#put(uploadUrl, file, contentType, trail)
    // Just 200 and 204 count as stored; even a 201 is reported as a failure.
    if (reply.status !== 200 && reply.status !== 204) throw new Error(putFailure(reply))
    const address = accessUrl.trim()
    // Found out only after the PUT has succeeded, so the bytes are already stored when this
    // throws.
    if (address === '') throw new Error('文件访问地址为空，请稍后重试')
    log('bytes finished', { ...trail, accessUrl: address, totalElapsedMs: elapsedMs() })
    return { accessUrl: address }
  }

  /** The address carries its own right to write, so no token goes along, and logs name no more than its host. */
  async #put(url: string, file: Blob, contentType: string, trail: Trail): Promise<HttpReply> {
    const elapsedMs = stopwatch()
    const uploadHost = hostOf(url) || '-'
    log('raw put started', { ...trail, uploadHost, contentType, bytes: file.size })
    const headers = { 'content-type': contentType }
    const reply = await this.#http.send({ method: 'PUT', url, headers, body: file, timeoutMs: 0 })
    // Logged for whatever status comes back; "finished" means that a reply arrived, and
    // #uploadBytes decides whether it is a success.
    log('raw put finished', { ...trail, uploadHost, statusCode: reply.status, elapsedMs: elapsedMs() })
    return reply
  }
}

/**
 * Turns the scene's key into the back end's word on the way out, so 'liveRoomCover' is sent as
 * 'LIVE_ROOM_COVER'. The result has the same shape as AppUploadOptions.requestPresignedUrl, which
 * lets either fill the same field.
 */
const askBackEnd =
  (api: ApiClient) =>
  ({ scene, extension }: PresignedUploadUrlReq): Promise<PresignedUploadUrlResp> =>
    answerOf(api, {
      method: 'post',
      name: '上传签名请求',
      path: ApiPaths.uploads.presignedUrl,
      data: { scene: UploadScene[scene], extension },
      parser: readPresignedUploadUrl,
      fallback: '签名失败，请重试',
    })

/**
 * Tells a refused permission from other failures by the reply's body, in either case of letters. A
 * 403 with '<Code>accessDENIED' names the permission, while a 403 with 'expired' gets the general
 * text.
 */
const putFailure = ({ status, body }: HttpReply): string =>
  status === 403 && body.toLowerCase().includes('accessdenied')
    ? '上传通道未授权，请联系管理员检查 TOS PutObject 权限'
    : '上传失败，请稍后重试'

const log = (what: string, fields: Readonly<Record<string, unknown>>) =>
  logger.info(logLine(`app upload ${what}`, fields))
