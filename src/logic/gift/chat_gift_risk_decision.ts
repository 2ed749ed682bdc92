import type { GiftRewardLimitConfig } from '../../config/gift_reward_limit_config'
import type { ChatGiftItem, ChatGiftRiskAction } from '../../model/gift/chat_gift_models'

/** What is said about the price of a gift before it is sent, or whether it is sent at all. */
export class ChatGiftRiskDecision {
  constructor(
    readonly action: ChatGiftRiskAction,
    readonly totalDiamond: number,
    private readonly config: GiftRewardLimitConfig,
  ) {}

  static resolve(
    receiverCount: number,
    gift: Pick<ChatGiftItem, 'priceDiamond'>,
    config: GiftRewardLimitConfig,
    quantity: number,
  ): ChatGiftRiskDecision {
    const total = Math.max(0, gift.priceDiamond) * Math.max(1, quantity) * Math.max(1, receiverCount)
    return new ChatGiftRiskDecision(actionFor(total, config), total, config)
  }

  /** '' when there is nothing to say. */
  get tip(): string {
    const { singleWarnTip, singleConfirmTip, singleLimitTip } = this.config
    return { none: '', warn: singleWarnTip, confirm: singleConfirmTip, block: singleLimitTip }[
      this.action
    ].trim()
  }

  get confirmMessage(): string {
    return `${this.config.singleConfirmTip}\n本次将消耗${this.totalDiamond}钻`
  }
}

function actionFor(total: number, config: GiftRewardLimitConfig): ChatGiftRiskAction {
  if (!config.enabled) return 'none'
  if (total > config.singleLimitDiamond) return 'block'
  if (total >= config.singleConfirmDiamond) return 'confirm'
  return total >= config.singleWarnDiamond ? 'warn' : 'none'
}
