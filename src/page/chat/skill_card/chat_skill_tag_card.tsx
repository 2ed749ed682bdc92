import type { ImChatSkillCardVm } from '../../../model/im/im_view_models'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import css from './chat_skill_tag_card.module.css'

export interface ChatSkillTagCardProps {
  readonly card: ImChatSkillCardVm
  readonly onOrder: () => void
  /** Leads to another of the companion's skills. */
  readonly onSwitch: () => void
}

/** A companion's skill, what it costs, and the way to order it. */
export const ChatSkillTagCard = ({ card, onOrder, onSwitch }: ChatSkillTagCardProps) => (
  <section class={css.card} data-key="chat_skill_card">
    <HomeNetworkImage
      url={card.normalizedSkillIconUrl}
      width={80}
      height={80}
      borderRadius={16}
      placeholderStyle="post"
      placeholderLabel={card.displaySkillName}
      placeholderForBlank
      errorKeySuffix={`chat_skill_card_${card.companionSkillId.trim()}`}
      dataKey="chat_skill_card_icon"
    />
    <div class={css.info}>
      <b data-key="chat_skill_card_name">{card.displaySkillName}</b>
      <span class={css.price} data-key="chat_skill_card_price">
        {card.normalizedPriceText}
      </span>
      <Tags card={card} />
    </div>
    <div class={css.actions}>
      <button
        type="button"
        class={css.switch}
        data-ink=""
        data-key="chat_skill_card_switch_button"
        onClick={() => onSwitch()}
      >
        切换
      </button>
      <button
        type="button"
        class={css.order}
        data-ink=""
        data-key="chat_skill_card_order_button"
        onClick={() => onOrder()}
      >
        下单
      </button>
    </div>
  </section>
)

function Tags({ card }: Pick<ChatSkillTagCardProps, 'card'>) {
  const tags = [
    ['neutral', card.orderCountText.trim()],
    ['warning', card.bonusText.trim()],
    ['success', card.promotionText.trim()],
  ].filter(([, text]) => text)
  if (tags.length === 0) return null
  return (
    <div class={css.tags}>
      {tags.map(([kind, text]) => (
        <span key={kind} class={css.tag} data-kind={kind}>
          {text}
        </span>
      ))}
    </div>
  )
}
