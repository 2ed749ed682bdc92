import { logger } from '../../lib_base/log/x_log'
import type { CallSignalContent } from '../../model/call/call_signal_content'
import type { ImCallMessageContent } from '../../model/im/im_call_message_content'
import { ImMessageIdentifier } from '../../model/im/im_identifiers'
import type { ImSessionManager } from '../im/im_session_manager'

type Im = Pick<
  ImSessionManager,
  'ensureConnected' | 'hasConfig' | 'isConnected' | 'statusText' | 'sendNativeCustomMessage'
>

/** What the two apps of a call tell each other, over the connection of their chats. */
export class CallSignals {
  constructor(
    private readonly im: Im,
    private readonly selfUserId: () => string,
  ) {}

  /** Fails with a text for the user. */
  async ensureReady(): Promise<void> {
    const { im } = this
    await im.ensureConnected()
    if (!im.hasConfig) throw new Error('聊天信令配置缺失，请稍后重试')
    if (im.isConnected) return logger.info('call im ready: connected')
    logger.warning(`call im not ready: message=${im.statusText}`)
    throw new Error(im.statusText.trim() || '聊天服务暂未连接，暂时无法发起通话')
  }

  /** True when the service has taken it. */
  async send(signal: CallSignalContent): Promise<boolean> {
    const target = signal.peerUserId(this.selfUserId())
    if (target === '') return false
    const fields = signal.toJson()
    const code = await this.im.sendNativeCustomMessage(
      privateWith(target),
      ImMessageIdentifier.callSignal,
      fields,
    )
    if (code !== 0)
      logger.warning(`call signal send failed: type=${signal.type} code=${code} target=${target}`)
    return code === 0
  }

  /** Leaves in the chat what came of the call: shown at once, then sent. */
  async sendSummary(content: ImCallMessageContent): Promise<void> {
    const { callId, peerUserId } = content
    const localKey = `call_summary_${peerUserId}_${callId}`
    try {
      const { callSummary } = ImMessageIdentifier
      await this.im.sendNativeCustomMessage(privateWith(peerUserId), callSummary, content.toJson(), localKey)
    } catch (error) {
      logger.error(`call summary send failed: peerUserId=${peerUserId}, callKey=${callId}`, { error })
    }
  }

  /** A last word, which never fails. */
  async tell(signal: CallSignalContent): Promise<void> {
    await this.send(signal).catch((error) =>
      logger.error(`call signal ignored: type=${signal.type}`, { error }),
    )
  }
}

const privateWith = (targetId: string) => ({ conversationType: 'private', targetId }) as const
