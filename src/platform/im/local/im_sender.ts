import { logger } from '../../../lib_base/log/x_log'
import { randomUuid } from '../../../lib_base/util/digest'
import type { Clock } from '../../clock/clock'
import { type ImMessage, isImMediaMessage } from '../im_message'
import type { ImSendCallback } from '../im_sdk'
import { keyOf } from './im_arrivals'
import type { ImKinds } from './im_kinds'
import { noAnswer } from './im_link'
import type { ImMedia } from './im_media'
import type { ImSession } from './im_session'
import type { ImStore } from './im_store'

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
    session: ImSession | undefined,
    callback: ImSendCallback,
  ): Promise<void> {
    const isKept = this.kinds.isKept(message)
    const { sentTime = this.clock.now() } = message
    const open: ImMessage = { ...message, direction: 'send', sentTime, sentStatus: 'sending' }
    const saved = (isKept && (await stored(store.saveUnsent(open)))) || open
    callback.onSaved(saved)

    // The key stays with a message that is sent again, so that it arrives once.
    const key = isKept && (saved.localExtra || saved.messageId) ? keyOf(store.deviceId, saved) : randomUuid()
    const { code, stamp } = await this.#carry(saved, key, isKept ? undefined : signalLimitMs, session)
    const result: ImMessage = { ...saved, ...stamp, sentStatus: code === 0 ? 'sent' : 'failed' }
    if (saved.messageId) await stored(store.update(result))
    callback.onSent(code, result)
  }

  async #carry(
    message: ImMessage,
    key: string,
    limitMs: number | undefined,
    session: ImSession | undefined,
  ): Promise<{ readonly code: number; readonly stamp?: object }> {
    if (!session) return { code: noAnswer }
    let file = {}
    if (isImMediaMessage(message) && !message.remote) {
      const remote = await this.#upload(message.local ?? '', session)
      if (!remote) return { code: uploadFailed }
      file = { remote }
    }
    const { targetId } = message
    const frame = { targetId, key, message: { ...this.kinds.encode(message), ...file } }
    const { code, messageUId, sentTime } = await session.link.ask('send', frame, limitMs)
    return code === 0 ? { code, stamp: { ...file, messageUId, sentTime } } : { code }
  }

  async #upload(path: string, session: ImSession): Promise<string | undefined> {
    for (let attempt = 0; attempt < uploadAttempts; attempt++) {
      try {
        return await this.media.upload(path, session.token)
      } catch {
        // The answer comes when the service can be reached again.
        const { code } = await session.link.ask('ping')
        if (code === noAnswer) return undefined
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
