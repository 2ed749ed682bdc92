import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { ImChatInfoVm } from '../../model/im/im_chat_info_vm'
import { ImChatProfile } from '../../model/im/im_chat_profile'
import type { ImApiGateway } from '../../service/im/im_api_gateway'
import type { ImProfileStore } from '../../service/im/im_profile_store'
import type { ChatScope } from './chat_detail'

type ChatPeerScope = Pick<ChatScope, 'isAlive' | 'isSystemConversation' | 'targetUserId'>

export interface ChatPeerParts {
  readonly chat: ChatPeerScope
  readonly imApi: Pick<ImApiGateway, 'fetchChatInfo'>
  readonly profiles: Pick<ImProfileStore, 'getCachedProfile' | 'getSingleProfile'>
  /** As whoever opens the chat knows them. */
  readonly profile: ImChatProfile | undefined
  /** Something more is known of them. */
  readonly onChange: () => void
}

/** The other one in a chat: who they are, and what the user may do there. */
export class ChatPeer {
  @reactive accessor profile: ImChatProfile | undefined
  @reactive private accessor storedInfo: ImChatInfoVm
  /** What the user may do is from the back end, not assumed. */
  isInfoKnown = false
  readonly #parts: ChatPeerParts

  constructor(parts: ChatPeerParts) {
    const { chat, profiles } = parts
    this.#parts = parts
    this.profile = parts.profile ?? profiles.getCachedProfile(chat.targetUserId)
    this.storedInfo = new ImChatInfoVm({ banSendMsg: false, showInput: true, roles: new Set() })
  }

  /** Nobody answers the system account, whatever the back end says. */
  get info(): ImChatInfoVm {
    const { storedInfo } = this
    const isReadOnly = this.#parts.chat.isSystemConversation && storedInfo.showInput
    return isReadOnly ? storedInfo.copyWith({ showInput: false }) : storedInfo
  }

  get title(): string {
    return this.profile?.displayName ?? (this.#parts.chat.targetUserId || '聊天')
  }

  get isCompanion(): boolean {
    if (this.#parts.chat.isSystemConversation) return false
    const { info, profile } = this
    return profile?.isCompanion || profile?.roles.has('companion') || info.roles.has('companion')
  }

  applyBlocked(isBlocked: boolean): void {
    this.storedInfo = this.storedInfo.copyWith({ isBlocked })
  }

  /** Never fails: of who can't be asked after, the id is known. */
  async loadProfile(): Promise<void> {
    const { chat, onChange, profiles } = this.#parts
    const { targetUserId } = chat
    const about = `targetUserId=${targetUserId}`
    this.profile ??= profiles.getCachedProfile(targetUserId)
    logger.info(`聊天详情资料加载开始: ${about}, hasCachedProfile=${this.profile !== undefined}`)
    try {
      const profile = await profiles.getSingleProfile(targetUserId, { forceRefresh: true })
      if (!chat.isAlive) return
      this.profile = profile
      logger.info(`聊天详情资料加载成功: ${about}, nickname=${profile?.nickname ?? ''}`)
    } catch (error) {
      logger.warning(`聊天详情资料刷新失败: ${about} error=${error}`)
      if (!chat.isAlive) return
    }
    this.profile ??= ImChatProfile.standIn(targetUserId)
    onChange()
  }

  /** Never fails: what was known stays. */
  async loadInfo(): Promise<void> {
    const { chat, imApi, onChange } = this.#parts
    if (!chat.isAlive) return
    const about = `targetUserId=${chat.targetUserId}`
    const { isBlocked } = this.storedInfo
    logger.info(`聊天详情会话信息加载开始: ${about}`)
    try {
      const info = await imApi.fetchChatInfo(chat.targetUserId)
      if (!chat.isAlive) return
      // The user has blocked them or taken that back meanwhile: the answer may be from before.
      if (this.storedInfo.isBlocked !== isBlocked) return await this.loadInfo()
      if (chat.isSystemConversation && info.showInput) {
        logger.warning(
          `ChatDetailLogic: 系统会话 ${chat.targetUserId} 返回 showInput=true，前端继续按只读处理`,
        )
      }
      this.storedInfo = info
      this.isInfoKnown = true
      const { banSendMsg, showInput } = this.info
      logger.info(`聊天详情会话信息加载成功: ${about}, banSendMsg=${banSendMsg}, showInput=${showInput}`)
      onChange()
    } catch (error) {
      logger.warning(`聊天详情会话信息加载失败: ${about} error=${error}`)
    }
  }
}
