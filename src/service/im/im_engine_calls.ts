import { logger } from '../../lib_base/log/x_log'
import type { ImConversationId } from '../../platform/im/im_conversation'
import type { ImMessage } from '../../platform/im/im_message'
import type {
  ImCodeCallback,
  ImMediaSendCallback,
  ImRoomCallback,
  ImSdk,
  ImSendCallback,
  ImValueCallback,
} from '../../platform/im/im_sdk'
import type { ImEngineHost } from './im_engine_host'

const roomLimitMs = 30_000

/** What the log lines and the error of an operation say. */
export interface ImCallTexts {
  readonly name: string
  /** Where the warning of a failed callback reads differently. */
  readonly callbackWarning?: string
  readonly error?: (code: number) => string
  /** Follows the code in the warnings. */
  readonly detail?: string
  readonly limitMs?: number
}

/** Names a conversation in log lines. */
export const conversationLogKey = ({ conversationType, targetId, channelId }: ImConversationId): string =>
  `conversationType=${conversationType} targetId=${targetId} channelId=${channelId ?? ''}`

/** An operation that is refused at once with a code, or answered through a callback. */
export function ask<T>(
  host: ImEngineHost,
  texts: ImCallTexts,
  start: (engine: ImSdk, callback: ImValueCallback<T>) => Promise<number>,
): Promise<T | undefined> {
  const { name, callbackWarning = `${name}回调失败`, error = (code) => `${name}失败(code=${code})` } = texts
  return host.wait(async (engine, call) => {
    const refuse = (warning: string, code: number) => {
      if (!call.isOpen) return
      logger.warning(`IM SDK ${warning}: code=${code}${texts.detail ?? ''}`)
      call.fail(new Error(error(code)))
    }
    if (texts.limitMs) call.limit(texts.limitMs, timedOut())
    const code = await start(engine, {
      onSuccess: call.done,
      onError: (code) => refuse(callbackWarning, code ?? -1),
    })
    if (code !== 0) refuse(`${name}调用失败`, code)
  })
}

const timedOut = () => new Error('聊天服务响应超时，请稍后重试')

interface ChangeTexts {
  readonly name: string
  /** Where the error that reaches the user names the operation differently. */
  readonly errorName?: string
  /** The values that the log lines give after the conversation. */
  readonly values?: string
  /** The beginning and the success of the operation stand in the log. */
  readonly isAnnounced?: boolean
}

/** Changes something about a conversation. */
export async function changeConversation(
  host: ImEngineHost,
  conversation: ImConversationId,
  { name, errorName = name, values = '', isAnnounced = false }: ChangeTexts,
  start: (engine: ImSdk, callback: ImCodeCallback) => Promise<number>,
): Promise<void> {
  const about = `${conversationLogKey(conversation)}${values}`
  if (isAnnounced) logger.info(`IM SDK ${name}开始: ${about}`)
  await ask<void>(
    host,
    { name, error: (code) => `${errorName}失败(code=${code})`, detail: ` ${about}` },
    (engine, { onSuccess, onError }) =>
      start(engine, (code) => (code === 0 ? onSuccess(undefined) : onError(code))),
  )
  if (isAnnounced) logger.info(`IM SDK ${name}成功: ${about}`)
}

/** Enters or leaves a chatroom. A late refusal names the room that the engine names. */
export async function changeRoom(
  host: ImEngineHost,
  name: string,
  roomId: string,
  start: (engine: ImSdk, callback: ImRoomCallback) => Promise<number>,
): Promise<void> {
  await host.wait<void>(async (engine, call) => {
    const refuse = (how: string, code: number, target: string) => {
      if (!call.isOpen) return
      logger.warning(`IM SDK ${name}${how}失败: code=${code} targetId=${target}`)
      call.fail(new Error(`${name}失败(${code}): ${target}`))
    }
    call.limit(roomLimitMs, timedOut())
    const code = await start(engine, (code = -1, target = '') =>
      code === 0 ? call.done() : refuse('回调', code, target),
    )
    if (code !== 0) refuse('调用', code, roomId)
  })
  logger.info(`IM SDK ${name}成功: targetId=${roomId}`)
}

export type ImSavedCallback = ImSendCallback['onSaved']
export type ImResultCallback = ImSendCallback['onSent']

/** Sends a message. Only a refusal at once and the end of the engine are errors; `onResult` hears of the others. */
export function send(
  host: ImEngineHost,
  message: ImMessage,
  onSaved: ImSavedCallback,
  onResult: ImResultCallback,
  start: (engine: ImSdk, callback: ImMediaSendCallback) => Promise<number>,
  refusal: (code: number) => string,
): Promise<void> {
  /** The message with its number, once it is stored: whoever sends it again then sends the same one. */
  let newest = message
  return host.wait<void>(
    async (engine, call) => {
      const end = (code: number | undefined, sent: ImMessage | undefined) => {
        if (!call.isOpen) return
        onResult(code, sent)
        call.done()
      }
      const code = await start(engine, {
        onSaved(saved) {
          if (!call.isOpen) return
          newest = saved ?? message
          onSaved(saved)
        },
        onSent: end,
        onCanceled: (canceled = message) => end(-1, canceled),
      })
      if (code !== 0 && call.isOpen) call.fail(new Error(refusal(code)))
    },
    () => onResult(-1, newest),
  )
}
