import { logger } from '../../lib_base/log/x_log'
import type { CallSignalContent } from '../../model/call/call_signal_content'
import type { ImCallMessageContent } from '../../model/im/im_call_message_content'
import { ImMessageIdentifier } from '../../model/im/im_identifiers'
import type { Clock } from '../../platform/clock/clock'
import type { ImSessionManager } from '../im/im_session_manager'

type Im = Pick<
  ImSessionManager,
  'ensureConnected' | 'hasConfig' | 'isConnected' | 'statusText' | 'sendNativeCustomMessage'
>

/** A call that ended so long ago rings nowhere any more, even if its invitation took minutes to arrive. */
const lastWordLimitMs = 10 * 60_000

/** What the two apps of a call tell each other, over the connection of their chats. */
export class CallSignals {
  /** The last words that the line has lost, with whose they are. */
  #unheard: readonly { readonly signal: CallSignalContent; readonly userId: string }[] = []

  constructor(
    private readonly im: Im,
    private readonly selfUserId: () => string,
    private readonly clock: Clock,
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

  /**
   * A last word, which never fails. What the line loses is kept for `tellLate`, but for who notices the end anyway: some
   * apps take any late word for one about the call they are in by then.
   */
  async tell(signal: CallSignalContent, isNoticed = false): Promise<void> {
    const userId = this.selfUserId()
    try {
      if (await this.send(signal)) return
    } catch (error) {
      logger.error(`call signal ignored: type=${signal.type}`, { error })
    }
    if (!isNoticed) this.#unheard = [...this.#unheard, { signal, userId }]
  }

  /** There is a connection again. Until the other one hears that the call is over, their phone may ring for nobody. */
  tellLate(): void {
    const unheard = this.#unheard
    this.#unheard = []
    for (const { signal, userId } of unheard) {
      const isOutdated = this.clock.now() - signal.sentAtMillis > lastWordLimitMs
      if (userId === this.selfUserId() && !isOutdated) void this.tell(signal)
    }
  }
}

const privateWith = (targetId: string) => ({ conversationType: 'private', targetId }) as const
