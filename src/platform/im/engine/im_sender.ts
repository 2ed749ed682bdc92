import { logger } from '../../../lib_base/log/x_log'
import { randomUuid } from '../../../lib_base/util/digest'
import type { Clock } from '../../clock/clock'
import { type ImMessage, isImMediaMessage } from '../im_message'
import type { ImSendCallback } from '../im_sdk'
import { keyOf } from './im_arrivals'
import type { ImKinds } from './im_kinds'
import type { ImMedia } from './im_media'
import type { ImStore } from './im_store'
import { type ImParcel, type ImSent, type ImTransport, noAnswer } from './im_transport'

/** A signal that comes this late is worse than none. Other messages wait until the service can be reached. */
const signalLimitMs = 10_000
const uploadAttempts = 3
/** The code of a message whose file the service didn't take. */
const uploadFailed = 30020

/** Sends messages: first each is stored, if the device has room, then its file is uploaded, then it goes out. */
export class ImSender {
  constructor(
    private readonly kinds: ImKinds,
    private readonly media: ImMedia,
    private readonly clock: Clock,
  ) {}

  async send(
    message: ImMessage,
    store: ImStore,
    transport: ImTransport | undefined,
    callback: ImSendCallback,
  ): Promise<void> {
    const isKept = this.kinds.isKept(message)
    const { sentTime = this.clock.now() } = message
    const open: ImMessage = { ...message, direction: 'send', sentTime, sentStatus: 'sending' }
    const { message: saved, isAgain } = (isKept && (await stored(store.saveUnsent(open)))) || {
      message: open,
      isAgain: false,
    }
    callback.onSaved(saved)

    // The key stays with a message that is sent again, so that it arrives once.
    const key = isKept && (saved.localExtra || saved.messageId) ? keyOf(store.deviceId, saved) : randomUuid()
    const parcel = { key, message: saved, content: this.kinds.encode(saved), isKept, isAgain }
    const { code, ...stamp } = await this.#carry(parcel, transport)
    const result: ImMessage = {
      ...saved,
      ...(code === 0 && stamp),
      sentStatus: code === 0 ? 'sent' : 'failed',
    }
    if (isKept) await stored(saved.messageId ? store.update(result) : store.noteLack())
    callback.onSent(code, result)
  }

  async #carry(
    parcel: ImParcel,
    transport: ImTransport | undefined,
  ): Promise<ImSent & { readonly remote?: string }> {
    if (!transport) return { code: noAnswer }
    const { message, content, isKept } = parcel
    const limitMs = isKept ? undefined : signalLimitMs
    if (!isImMediaMessage(message) || message.remote) return transport.send(parcel, limitMs)
    const remote = await this.#upload(message.local ?? '', transport)
    if (!remote) return { code: uploadFailed }
    return { remote, ...(await transport.send({ ...parcel, content: { ...content, remote } }, limitMs)) }
  }

  async #upload(path: string, transport: ImTransport): Promise<string | undefined> {
    const file = await this.media.outgoing(path)
    if (!file) return undefined
    for (let attempt = 0; attempt < uploadAttempts; attempt++) {
      try {
        return await transport.upload(file)
      } catch {
        if (!(await transport.reach())) return undefined
      }
    }
    return undefined
  }
}

async function stored<T>(writing: Promise<T>): Promise<T | undefined> {
  try {
    return await writing
  } catch (error) {
    logger.warning(`IM 消息存储失败: ${error}`)
    return undefined
  }
}
