import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { openPage } from '../../lib_base/routers/open_page'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import type { CompanionSpaceProfileResp } from '../../model/companion_space/companion_space_profile_resp'
import type { CompanionSpaceSkill } from '../../model/companion_space/companion_space_skill'
import { ImChatSkillCardVm } from '../../model/im/im_view_models'
import { OrderConfirmCompanionSnapshot } from '../../model/order/order_confirm_route_args'
import { orderOptionsOf } from '../../model/order/order_options'
import {
  AppCompanionSpaceGateway,
  type CompanionSpaceGateway,
} from '../../service/companion_space/companion_space_gateway'
import type { ChatScope, ChatSkills } from './chat_detail'

type Space = Pick<CompanionSpaceGateway, 'fetchSpaceSkills'>
type Peer = Pick<ChatScope, 'isAlive' | 'isPeerCompanion' | 'peerProfile' | 'targetUserId'>

/** What can be ordered from the companion whom the user talks to. */
export class ChatCompanionSkills implements ChatSkills {
  @reactive accessor isCardExpanded = true
  @reactive private accessor space: CompanionSpaceProfileResp | undefined
  readonly #loads = new SingleFlight<void>()

  constructor(
    private readonly chat: Peer,
    private readonly gateway: Space = new AppCompanionSpaceGateway(),
  ) {}

  get isKnown(): boolean {
    return this.space !== undefined
  }

  get options(): readonly ImChatSkillCardVm[] {
    const { space } = this
    return space?.sortedSkills.flatMap((skill) => cardOf(space, skill) ?? []) ?? []
  }

  get card(): ImChatSkillCardVm | undefined {
    return this.options[0]
  }

  get shouldShowCard(): boolean {
    return this.chat.isPeerCompanion && this.card !== undefined
  }

  toggleExpanded(): void {
    if (this.shouldShowCard) this.isCardExpanded = !this.isCardExpanded
  }

  /** Once. What failed is tried again when the chat itself loads again, as after a lost connection. */
  async loadIfNeeded(): Promise<void> {
    const { isAlive, isPeerCompanion, targetUserId } = this.chat
    if (isAlive && isPeerCompanion && targetUserId !== '' && !this.space) await this.#loads.run(this.#load)
  }

  #load = async (): Promise<void> => {
    const { chat } = this
    const about = `targetUserId=${chat.targetUserId}`
    logger.info(`聊天详情技能加载开始: ${about}`)
    try {
      const space = await this.gateway.fetchSpaceSkills(chat.targetUserId)
      if (!chat.isAlive) return
      this.space = space
      const counts = `skillCount=${space.skills.length}, serviceItemCount=${space.serviceItems.length}`
      logger.info(`聊天详情技能加载成功: ${about}, ${counts}, showSkillCard=${this.shouldShowCard}`)
    } catch (error) {
      logger.warning(`聊天详情技能加载失败: ${about} error=${error}`)
    }
  }

  async openOrderConfirm(): Promise<void> {
    const { card, space } = this
    const { isPeerCompanion, peerProfile, targetUserId } = this.chat
    if (!card || !space) return AppToast.show('该技能暂不可用')
    if (!isPeerCompanion) return AppToast.show('该陪玩师当前不可接单')
    await openPage('/orders/confirm', {
      companionUserId: targetUserId,
      companionSkillId: card.companionSkillId,
      serviceItemId: card.serviceItemId,
      quantity: 1,
      companionSnapshot: new OrderConfirmCompanionSnapshot({
        userId: targetUserId,
        nickname: peerProfile?.displayName ?? '',
        avatarUrl: peerProfile?.avatar ?? '',
      }),
      serviceOptions: orderOptionsOf(space),
    })
    // What was offered for a first order may be gone.
    if (this.chat.isAlive) await this.#loads.run(this.#load)
  }
}

/** None for a skill of which nothing can be ordered. */
function cardOf(
  space: CompanionSpaceProfileResp,
  { id, skillName, iconUrl }: CompanionSpaceSkill,
): ImChatSkillCardVm | undefined {
  const item = space.defaultServiceItemForSkill(id)
  if (!item) return undefined
  const { priceText, promotionText, orderCountText, bonusText } = item
  return new ImChatSkillCardVm({
    companionSkillId: id,
    serviceItemId: item.id,
    skillName,
    skillIconUrl: iconUrl,
    priceText,
    promotionText,
    orderCountText,
    bonusText,
    canOrder: item.canOrder,
  })
}
