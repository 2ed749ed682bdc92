import { buildImLocalMessageExtra } from '../../model/im/im_custom_messages'
import type { Clock } from '../../platform/clock/clock'
import type { ImConversationId } from '../../platform/im/im_conversation'
import type { ImMessage, ImSentStatus, ImUserInfo } from '../../platform/im/im_message'
import { readCachedServerNowUtc } from '../../service/system/server_time'
import type { UserManager } from '../user/user_manager'
import type { ImUserEngine } from './im_user_engine'

/** Messages of the app's own kinds, such as the signals of a call. */
export class ImOwnMessages {
  constructor(
    private readonly engine: ImUserEngine,
    private readonly users: UserManager,
    private readonly clock: Clock,
    /** Shows a message that is on its way. */
    private readonly publish: (message: ImMessage) => void,
  ) {}

  /**
   * Makes a message of the app's own kind and sends it; gives the code of the outcome. With a local key it is shown at
   * once, and followed. It goes out although its sender signs out meanwhile, as the last word of a call does.
   */
  async send(
    conversation: ImConversationId,
    identifier: string,
    fields: Readonly<Record<string, unknown>>,
    localKey?: string,
  ): Promise<number> {
    const { gateway } = this.engine
    const { session } = this.users
    const userInfo = this.#currentUserInfo()
    const made = await gateway.createNativeCustomMessage(conversation, fields, identifier)
    if (!made) throw new Error('通话信令创建失败')
    const { userId: senderUserId } = userInfo
    const localExtra = localKey && buildImLocalMessageExtra(localKey)
    let code = -1
    const sentTime = readCachedServerNowUtc() ?? this.clock.now()
    let newest: ImMessage = { userInfo, ...made, senderUserId, sentTime, localExtra }
    const follow = (message: ImMessage, sentStatus: ImSentStatus) => {
      newest = { ...message, localExtra, sentStatus }
      if (localKey && session.isCurrent) this.publish(newest)
    }
    follow(newest, 'sending')
    try {
      await gateway.sendMessage(
        newest,
        (saved) => saved && follow(saved, 'sending'),
        (result = -1, sent = newest) => {
          code = result
          follow(sent, code === 0 ? 'sent' : 'failed')
        },
      )
    } catch (error) {
      follow(newest, 'failed')
      throw error
    }
    return code
  }

  #currentUserInfo(): ImUserInfo {
    const { nickname, avatar } = this.users.user
    const userId = this.users.userId.trim()
    return { userId, name: nickname.trim() || userId || '用户', portrait: avatar.trim() }
  }
}
