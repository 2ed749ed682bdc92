import { BaseLogic } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { openPage } from '../../lib_base/routers/open_page'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { showGiftSheet } from '../../manager/gift/gift_sheet'
import { UserManager } from '../../manager/user/user_manager'
import type { CompanionSpaceProfileResp } from '../../model/companion_space/companion_space_profile_resp'
import type { CompanionSpaceRouteArgs } from '../../model/companion_space/companion_space_route_args'
import { ImChatProfile } from '../../model/im/im_chat_profile'
import { ImChatRouteArgs } from '../../model/im/im_chat_route_args'
import { OrderConfirmCompanionSnapshot } from '../../model/order/order_confirm_route_args'
import { orderOptionsOf } from '../../model/order/order_options'
import {
  AppCompanionSpaceGateway,
  type CompanionSpaceGateway,
} from '../../service/companion_space/companion_space_gateway'
import { followPostChanges } from '../../service/dynamic/post_changes'
import { blockChanges } from '../../service/social/block_changes'
import { VoiceClipPlayer, type VoiceClipPlayerParts } from '../common/voice/voice_clip_player'
import type { SpaceChoice } from './space_choice'
import { SpacePosts } from './space_posts'
import { SpaceRelation } from './space_relation'
import type { SpaceScope } from './space_scope'
import { SpaceSkills } from './space_skills'

export interface CompanionSpaceLogicOptions {
  readonly gateway?: CompanionSpaceGateway
  readonly users?: Pick<UserManager, 'userId'>
  readonly createMedia?: VoiceClipPlayerParts['createMedia']
}

/** A person's space, with all that a visitor can do there. Pages that show the same one share it. */
export class CompanionSpaceLogic extends BaseLogic implements SpaceScope {
  @reactive accessor space: CompanionSpaceProfileResp | undefined
  /** Whose space it is; '' when the page was opened without anybody. */
  readonly userId: string
  readonly gateway: CompanionSpaceGateway
  readonly skills = new SpaceSkills(this)
  readonly posts: SpacePosts
  readonly relation = new SpaceRelation(this)
  /** Its clips are known by their addresses. */
  readonly voice: VoiceClipPlayer
  readonly #users: Pick<UserManager, 'userId'>

  constructor(
    private readonly args: Pick<CompanionSpaceRouteArgs, 'selfView' | 'userId'>,
    {
      gateway = new AppCompanionSpaceGateway(),
      users = registry.find(UserManager),
      createMedia,
    }: CompanionSpaceLogicOptions = {},
  ) {
    super()
    this.userId = args.userId.trim()
    this.gateway = gateway
    this.posts = new SpacePosts(this)
    this.#users = users
    this.voice = this.own(
      new VoiceClipPlayer({ name: '语音介绍', failure: '语音播放失败，请稍后重试' }, { createMedia }),
    )
  }

  protected override onInit(): void {
    super.onInit()
    followPostChanges(this, this.posts.list)
    this.listen(blockChanges, ({ userId, isBlocked }) => {
      if (userId === this.userId) this.relation.take(isBlocked)
    })
    void this.loadSpace()
  }

  get isSelfView(): boolean {
    return this.args.selfView === true || (this.userId !== '' && this.userId === this.#users.userId)
  }

  loadSpace = async (): Promise<void> => {
    const { userId } = this
    if (userId === '') {
      logger.warning('陪玩空间加载已拦截: userId 为空')
      this.setError(9999, '空间参数无效')
      return
    }
    this.setBusy()
    logger.info(`陪玩空间加载开始: userId=${userId} selfView=${this.args.selfView ?? false}`)
    try {
      const space = await this.gateway.fetchSpace(userId)
      if (!this.isAlive) return
      this.#take(space)
      this.setIdle()
      logger.info(`陪玩空间加载成功: userId=${userId} hasOrderableService=${space.hasOrderableService}`)
    } catch (error) {
      if (!this.isAlive) return
      logger.error(`陪玩空间加载失败: userId=${userId}`, { error })
      this.setFailed(error, '加载空间失败，请稍后重试')
    }
  }

  openChat = async (): Promise<void> => {
    const user = this.space?.user
    const profile =
      user &&
      new ImChatProfile({
        userId: this.userId,
        nickname: user.displayName,
        avatar: user.avatarUrl,
        avatarFrame: '',
        gender: user.gender,
        roles: user.roles,
        isCompanion: user.roles.has('companion'),
        available: true,
      })
    await openPage('/chat/detail', new ImChatRouteArgs({ targetUserId: this.userId, profile }))
    await this.#comeBack()
  }

  openOrderConfirm = async ({ selectedSkill, selectedServiceItem }: SpaceChoice): Promise<void> => {
    const { space, userId } = this
    if (!space || !selectedSkill || !selectedServiceItem) {
      AppToast.show('暂无可下单服务')
      return
    }
    const { displayName: nickname, avatarUrl } = space.user
    await openPage('/orders/confirm', {
      companionUserId: userId,
      companionSkillId: selectedSkill.id,
      serviceItemId: selectedServiceItem.id,
      quantity: 1,
      companionSnapshot: new OrderConfirmCompanionSnapshot({ userId, nickname, avatarUrl }),
      serviceOptions: orderOptionsOf(space),
    })
    await this.#comeBack()
  }

  openGifts = async (): Promise<void> => {
    await showGiftSheet(this.userId)
    await this.#comeBack()
  }

  openReport = () =>
    openPage('/report', { targetType: 'userSpace', targetId: this.userId, scene: 'userSpace' })

  openProfileEdit = async (): Promise<void> => {
    if (!this.isSelfView || (await openPage('/auth/profile-edit')) !== true) return
    await this.#refresh().catch((error) => this.toastError(error, '资料刷新失败，请稍后重试'))
  }

  /** Stops it when it plays already. */
  playVoiceIntro = async (url: string): Promise<void> => {
    if (url.trim() === '') AppToast.show('语音暂不可播放')
    else await this.voice.toggle({ key: url, source: url })
  }

  /** What was given stands on the gift wall now, and an offer for a first order is gone once there is one. */
  async #comeBack(): Promise<void> {
    if (this.isAlive) await this.#refresh().catch(() => {})
  }

  /** An answer from before something changed here is of no use. */
  async #refresh(): Promise<void> {
    const before = this.space
    const space = await this.gateway.fetchSpace(this.userId)
    if (!this.isAlive) return
    if (this.space === before) this.#take(space)
    else await this.#refresh()
  }

  /** What the answer leaves out stays as it was loaded on its own. */
  #take(space: CompanionSpaceProfileResp): void {
    this.posts.take(space.dynamics)
    this.space = this.skills.complete(space)
  }
}
