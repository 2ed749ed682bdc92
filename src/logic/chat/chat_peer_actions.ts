import { registry } from '../../lib_base/controller/registry'
import { UserAction } from '../../lib_base/controller/user_action'
import { logger } from '../../lib_base/log/x_log'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../lib_base/widgets/basic/toast_error'
import { CallSessionManager } from '../../manager/call/call_session_manager'
import { UserManager } from '../../manager/user/user_manager'
import type { CallMediaMode } from '../../model/call/call_mini_overlay_data'
import { ImApiGateway } from '../../service/im/im_api_gateway'
import { blockChanges } from '../../service/social/block_changes'
import type { ChatActions, ChatScope } from './chat_detail'

type Blacklist = Pick<ImApiGateway, 'blockUser' | 'unblockUser'>
type Calls = Pick<CallSessionManager, 'startOutgoingCall'>

/** What the user can do with whom they talk to: call, visit, block and report them. */
export class ChatPeerActions implements ChatActions {
  readonly #blocking: UserAction

  constructor(
    private readonly chat: ChatScope,
    private readonly blacklist: () => Blacklist = () => registry.find(ImApiGateway),
    private readonly calls: () => Calls = () => registry.find(CallSessionManager),
  ) {
    this.#blocking = new UserAction(chat, { afterClose: 'tell' })
  }

  startAudioCall = () => this.#call('audio')
  startVideoCall = () => this.#call('video')

  callAgain: ChatActions['callAgain'] = async ({ callContent }) => {
    if (callContent) await this.#call(callContent.mediaMode)
  }

  openCompanionSpace: ChatActions['openCompanionSpace'] = async (initialTab, skill) => {
    const texts = ['系统通知暂不支持查看主页', '缺少聊天对象，暂时无法打开主页'] as const
    if (!this.#hasPeer('聊天主页打开', texts)) return
    const initialCompanionSkillId = skill?.companionSkillId
    const initialServiceItemId = skill?.serviceItemId
    const userId = this.chat.targetUserId
    await openPage('/companion/space', { userId, initialTab, initialCompanionSkillId, initialServiceItemId })
  }

  openMySpace = async (): Promise<void> => {
    const { userId } = registry.find(UserManager)
    if (userId === '') logger.warning('聊天我的主页打开已拦截: 缺少当前用户 userId')
    else await openPage('/companion/space', { userId, initialTab: 'profile', selfView: true })
  }

  setBlocked = async (isBlocked: boolean): Promise<void> => {
    if (!this.#hasPeer('聊天拉黑', ['系统通知暂不支持拉黑', '缺少操作对象'])) return
    const { chat } = this
    const { targetUserId } = chat
    const about = `targetUserId=${targetUserId} nextBlocked=${isBlocked}`
    const fallback = `${isBlocked ? '拉黑' : '解除拉黑'}失败，请稍后重试`
    await this.#blocking.runWith({ fallback, log: `聊天拉黑状态切换失败: ${about}` }, async () => {
      logger.info(`聊天拉黑状态切换开始: ${about}`)
      const blacklist = this.blacklist()
      await (isBlocked ? blacklist.blockUser(targetUserId) : blacklist.unblockUser(targetUserId))
      blockChanges.emit({ userId: targetUserId, isBlocked })
      if (!chat.isAlive) return
      logger.info(`聊天拉黑状态切换成功: targetUserId=${targetUserId} isBlocked=${isBlocked}`)
      AppToast.show(isBlocked ? '已拉黑' : '已解除拉黑')
    })
  }

  openReport = async (): Promise<void> => {
    if (!this.#hasPeer('聊天举报', ['系统通知暂不支持举报', '缺少举报对象'])) return
    await openPage('/report', { targetType: 'user', targetId: this.chat.targetUserId, scene: 'userSpace' })
  }

  async #call(mediaMode: CallMediaMode): Promise<void> {
    const texts = ['系统通知暂不支持发起通话', '缺少聊天对象，暂时无法发起通话'] as const
    if (!this.#hasPeer('聊天发起通话', texts, `mediaMode=${mediaMode}`)) return
    const { peerProfile: profile, targetUserId } = this.chat
    const about = `targetUserId=${targetUserId} mediaMode=${mediaMode}`
    logger.info(`聊天发起通话开始: ${about}`)
    try {
      const isPlaced = await this.calls().startOutgoingCall({ mediaMode, targetUserId, profile })
      if (isPlaced) logger.info(`聊天发起通话成功: ${about}`)
      else logger.warning(`聊天发起通话未完成: ${about}`)
    } catch (error) {
      logger.error(`聊天发起通话失败: ${about}`, { error })
      toastError(error, '通话服务初始化失败，请稍后重试')
    }
  }

  /** Nobody is at the other end of the system's messages. */
  #hasPeer(name: string, [isSystem, isMissing]: readonly [string, string], detail = ''): boolean {
    const { isSystemConversation, targetUserId } = this.chat
    if (!isSystemConversation && targetUserId !== '') return true
    if (isSystemConversation) {
      logger.info(
        [`${name}已拦截: 系统会话`, detail, `targetUserId=${targetUserId}`].filter(Boolean).join(' '),
      )
    } else logger.warning(`${name}已拦截: 缺少 targetUserId ${detail}`.trim())
    AppToast.show(isSystemConversation ? isSystem : isMissing)
    return false
  }
}
